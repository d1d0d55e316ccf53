/*
 * Plays random lives with a headless game, a scripted store and a server in memory, and compares
 * what the player owns in the end with what her paid orders promised. A life is Begin, a first
 * Count, forty calls of Act, Finish and a last Count. Act presses, pays, reports again, changes
 * device or restarts, and restarts go through Return, which sets up store, server and catalogue
 * before the game starts. _orders is the test's own record of what was ordered on which device,
 * and from it Return tells a new store what was paid meanwhile.
 */
using Newtonsoft.Json.Linq;
using Tests.ShopTests;
using Tests.StartupTests;

namespace Tests.AccountTests;

/// <summary>
/// A player with two devices presses prices. Some are paid, at once or much later, some refused, reported twice or forgotten, and meanwhile
/// the game closes, dies, or goes on elsewhere, an update drops what she has ordered, and the clock goes wrong. In the end each order has brought
/// what its slip says, once.
/// </summary>
public sealed class OrdersByChanceTests : IDisposable
{
    private const string Address = "https://backend.example";
    private const int Steps = 40;
    private const double Day = 24 * 3600;

    private static readonly string[] Goods =
    [
        "gems_1",
        "energy_pack",
        "inventory_slots",
        "daily_v1_t3_2",
        "triple_treat",
        "double_treat",
        "weekend_all",
        "safe",
        "trail",
    ];

    private static readonly PurchaseFailureReason[] Refusals =
    [
        PurchaseFailureReason.UserCancelled,
        PurchaseFailureReason.Unknown,
        PurchaseFailureReason.NotPaidYet,
    ];

    private static readonly string[] Passes = ["season_gold_pass", "season_super_pass"];

    /// <summary>
    /// Outlives the servers that Serve makes, so a restarted game finds its earlier saves. Begin
    /// empties it for the next life.
    /// </summary>
    private readonly InMemoryServerFiles _files = new();
    private readonly EngineTests.ContentCopy _content = new();
    private readonly string _catalogue = Assets.ReadText(CatalogueReader.FileName);
    private readonly List<Order> _orders = [];
    private readonly List<string> _diary = [];
    private Random _chance = null!;
    private ShopGame _game = null!;
    private ScriptedStore _store = null!;
    /// <summary>
    /// The saved game of the device that isn't in use, as text. TakeOtherDevice swaps it with the
    /// file of the running one.
    /// </summary>
    private string _otherDevice = "";
    /// <summary>
    /// Either 0 or 1. It has to match Order.Device and nothing else, and Begin clears the orders,
    /// so it needn't be reset between lives.
    /// </summary>
    private int _device;

    public void Dispose()
    {
        _game.Dispose();
        _content.Dispose();
    }

    /// <summary>With ORDER_LIVES she lives more often than these two times.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    [TakesLong]
    public void EachPaidOrderBringsWhatItsSlipSaysOnce(bool buysPasses)
    {
        int lives = int.Parse(Environment.GetEnvironmentVariable("ORDER_LIVES") ?? "2"),
            paid = 0;
        for (var life = 1; life <= lives; life++)
        {
            // The number of the life is the seed, so a life that failed can be played again with
            // the same choices.
            _chance = new(life);
            Begin(buysPasses);
            // No orders exist yet, so Items is 0 here. In the end Count takes a kind of item once,
            // however many orders hold it, or two orders for one kind would count what was won
            // twice.
            var before = Count(buysPasses);
            for (var step = 0; step < Steps; step++)
                Act(buysPasses ? Passes : Goods);
            Finish();
            var bought = _orders.FindAll(order => order.IsPaid);
            // Passes are counted from zero, so she must begin with none. Other goods are added to
            // what she had: from 5000 energy, two paid orders of 100 each promise 5200.
            var promised = buysPasses ? new(bought.Count) : bought.Aggregate(before, (sum, order) => sum + order.Promised);
            var owned = Count(buysPasses);
            Assert.True(promised == owned, $"Life {life}: {promised} promised, {owned} there\n{string.Join('\n', _diary)}");
            paid += bought.Count;
        }
        // With the usual two lives at least 11 orders must be paid, or the comparisons above would
        // prove little.
        Assert.True(paid > 5 * lives);
    }

    private void Begin(bool buysPasses)
    {
        _files.TextsByFileName.Clear();
        _orders.Clear();
        _diary.Clear();
        _game?.Dispose();
        _store = new();
        _game = new(developer: true);
        HeadlessEngine.EnableFeatures(buysPasses ? ["SeasonPass"] : ["EndlessTreasure", "Safe", "SpecialOffers"]);
        Settings.Overrides["BackendAddressDev"] = Address;
        Settings.Overrides[AccountController.DeveloperIdSetting] = "mae";
        _game.At(14);
        _game.User.Energy = 5000;
        // This restart calls Serve, so the login below finds a server at Address.
        Return();
        Assert.True(_game.RunUntilCompleted(_game.Master.AccountController.Login(AuthType.FACEBOOK)));
        Return();
        // The save is read with the game closed. Both devices begin with this same text, taken
        // after the login.
        _game.Close();
        _otherDevice = DataFiles.ReadText(Store.FileName)!;
        Return();
    }

    private void Act(string[] shelf)
    {
        var open = _orders.Where(order => !order.IsPaid).ToList();
        // If no order is open, 5 to 7 match no case, and the step merely lets the game run. The
        // same holds for 8 when nothing paid belongs to this device.
        switch (_chance.Next(12))
        {
            case < 5:
                Press(shelf[_chance.Next(shelf.Length)]);
                break;
            case < 8 when open.Count > 0:
                Pay(open[_chance.Next(open.Count)]);
                break;
            case 8 when _orders.Find(order => order.IsPaid && order.Device == _device) is { } paid:
                Note($"again {paid.Slip.Number[..4]}");
                Report(paid);
                break;
            case 9:
                TakeOtherDevice();
                break;
            case 10:
                _game.User.Level++;
                Note("a further level");
                Return();
                break;
            case 11:
                // Half of these restarts are crashes. One in three draws a shift of -4 to 8 days,
                // as Next leaves out its upper bound, so the clock can also go back.
                var (kills, days) = (_chance.Next(2) == 0, _chance.Next(3) == 0 ? _chance.Next(-4, 9) : 0);
                Note($"{(kills ? "killed" : "closed")}, {days} days");
                Return(kills, days * Day);
                return;
        }
        _game.RunFor(_chance.Next(3) == 0 ? 0.1f : 2);
    }

    private void Press(string product)
    {
        _game.ListenFor(() => false);
        var package = product switch
        {
            "safe" => FillSafe(),
            "trail" => WalkTrail(),
            _ => ShopGame.Catalogue.FindPackageByProductId(product),
        };
        if (package == null)
            return;
        // What begins out of turn would forget a gift that waits.
        var offers = _game.Master.BoardEntity.GetOffers();
        if (product.EndsWith("treat") && _chance.Next(2) == 0 && !offers.Offers.Exists(offer => offer.HasClaimableGift()))
            _game.CallCheat("ShowOffer", $"offer={product}");
        // No price is pressed unseen.
        offers.Offers.ForEach(offer => offer.SaveFirstSeenTime(offer.CalculatedEndTimeMillis));
        // The store's slip changes when the purchase reaches it. The last of OrderSlips is read
        // after that, so that it is this order and not the one before.
        var before = _store.Slip;
        PurchaseButton.StartPurchase(package);
        _game.RunUntil(() => _store.Slip != before);
        var order = new Order(offers.OrderSlips[^1], _device);
        _orders.Add(order);
        Note($"pressed {order.Slip.ProductID} {order.Slip.Number[..4]}: {default(Purse) + order.Promised}");
        // No answer, a payment at once, or one that the store has no hope for.
        var answer = _chance.Next(5);
        if (answer == 0)
            _game.RunFor(12);
        else if (answer == 1)
            Pay(order);
        else
            _store.Fail(order.Slip.ProductID, Refusals[answer - 2]);
    }

    /// <summary>Some goods have left the catalogue by then.</summary>
    private void Pay(Order order)
    {
        order.IsPaid = true;
        // About one in six, if the slip lists its contents and isn't for a pass. The package goes
        // before Report is called, so the game hears of the payment when it can't find the package
        // any more.
        var isGone = _chance.Next(6) == 0 && !order.Slip.AllContents.IsEmpty && !order.Slip.ProductID.StartsWith("season");
        Note($"paid {order.Slip.ProductID} {order.Slip.Number[..4]}{(isGone ? ", no longer sold" : "")}");
        if (isGone)
            ShopGame.Catalogue.Packages.RemoveAll(package => package.ID == order.Slip.PackageID);
        // An order of the other device isn't reported here. Return puts it in PaidEarlier when
        // that device is next started.
        if (order.Device == _device)
            Report(order);
    }

    private void Report(Order order) => _store.Report(order.Slip.ProductID, order.Slip.Number, order.Slip.Number);

    private ShopBasePackage? FillSafe()
    {
        SafeCheats.FillSafe(_chance.Next(20, 90));
        return SafeHandler.CurrentPackage;
    }

    private static ShopBasePackage? WalkTrail()
    {
        if (EndlessTreasureHandler.Current is not { IsActive: true } trail)
            return null;
        // The first gifts are nobody's purchase. Those that she has bought on another trail lie before them.
        var user = CurrentGame.Player!.User;
        if (trail.OpenStepIndex < 3)
            (trail.IsFashionTrail ? ref user.EndlessTreasureFashionIndex : ref user.EndlessTreasureIndex) =
                3 - user.EndlessTreasureGifts!.Count;
        while (trail.IsOpenStepFree())
            trail.ClaimFreeStep().FlyToCounters();
        return ShopGame.Catalogue.GetEndlessPackages().Find(package => $"{package.ID}" == trail.GetStep(0)!.ProductId);
    }

    /// <summary>One device goes on with all, and what is left to be taken is sent after her.</summary>
    private void Finish()
    {
        // The first restart tells of what was paid here and not yet confirmed. The further level
        // then lets this save win over that of the other device.
        Return();
        _game.User.Level++;
        Return();
        TakeOtherDevice();
        for (var month = 0; month < 2; month++)
        {
            Return(secondsLater: 30 * Day);
            _game.ListenFor(() => false);
            _game.ComeHomeTo(() => false);
        }
    }

    /// <summary>Its game is the one that was left there, and its store tells of what was ordered there.</summary>
    private void TakeOtherDevice()
    {
        Note("takes the other device");
        _game.Close();
        var left = DataFiles.ReadText(Store.FileName)!;
        DataFiles.WriteText(Store.FileName, _otherDevice);
        (_otherDevice, _device) = (left, 1 - _device);
        // The game is closed already. With kills, Return skips its own Close, which could save the
        // game just left over the text written here.
        Return(kills: true);
    }

    private void Return(bool kills = false, double secondsLater = 0)
    {
        if (kills)
            _game.SimulateCrash();
        else
            _game.Close();
        _game.ShiftClock(secondsLater);
        // Taken from the old store before _store is replaced. A paid order of this device that
        // isn't among them is told again at every start until the game confirms it.
        var confirmed = _store.Confirmed;
        _store = new()
        {
            PaidEarlier =
            [
                .. _orders
                    .Where(order => order.IsPaid && order.Device == _device)
                    .Select(order => new StoreOrder(order.Slip.ProductID, order.Slip.Number, order.Slip.Number))
                    .Except(confirmed),
            ],
        };
        _store.Confirmed.AddRange(confirmed);
        Serve();
        Update();
        _game.Start();
        _game.RunFor(3);
    }

    /// <summary>What she has ordered may be sold no longer, and come back with the next one.</summary>
    private void Update()
    {
        var catalogue = JObject.Parse(_catalogue);
        var slip = _orders.Count > 0 && _chance.Next(3) == 0 ? _orders[_chance.Next(_orders.Count)].Slip : null;
        if (slip is { AllContents.IsEmpty: false } && !slip.ProductID.StartsWith("season"))
        {
            // Added directly, since Note would ask a stopped game for its level.
            _diary.Add($"The next game doesn't sell {slip.ProductID}");
            catalogue.SelectToken($"Packages[?(@.ID == {slip.PackageID})]")!.Remove();
        }
        _content.Write(CatalogueReader.FileName, $"{catalogue}");
    }

    private void Serve()
    {
        // The factory reads the field when it is called, so it gives the newest store.
        IAPController.PlatformStoreFactory = () => _store;
        var town = _files.CreateServer();
        Http.AddLocalServer(Address, request => town.ProcessRequest(request with { Url = request.Url[Address.Length..] }));
    }

    private void Note(string line) => _diary.Add($"{Device.UtcNow:d} level {_game.User.Level}: {line}");

    /// <param name="passes">These alone, as each brings prizes of its season.</param>
    private Purse Count(bool passes) =>
        passes
            ? new(_game.User.SeasonPassEntity.Seasons.Count(season => season.IsPaid) + _game.User.SeasonPassEntity.OwedPasses.Count)
            : new(
                _game.User.Gem,
                _game.User.Energy,
                _game.User.Boosters.Sum(booster => booster.BoosterCount),
                _game.Master.BoardEntity.Inventory.InventorySize,
                _orders
                    .SelectMany(order => order.Slip.AllContents.Items)
                    .DistinctBy(item => (item.SetID, item.LevelID))
                    .Sum(item => _game.Won(new(item.SetID, item.LevelID)))
            );

    /// <summary>
    /// Compared by value as a whole, so one wrong amount fails the test. In lives with passes the
    /// first number counts these and the others stay 0.
    /// </summary>
    private readonly record struct Purse(int GemsOrPasses, int Energy = 0, int Boosters = 0, int Slots = 0, int Items = 0)
    {
        public static Purse operator +(Purse purse, PackageContents more) =>
            new(
                purse.GemsOrPasses + more.Gems,
                purse.Energy + more.Energy,
                purse.Boosters + more.Boosters.Sum(booster => booster.Amount),
                purse.Slots + more.Slots,
                purse.Items + more.Items.Sum(item => item.Amount)
            );
    }

    private sealed record Order(PendingPurchase Slip, int Device)
    {
        /// <summary>
        /// Set by Pay alone and not undone, so a refusal leaves it as it was.
        /// </summary>
        public bool IsPaid { get; set; }

        /// <summary>As it was when the price was pressed.</summary>
        public PackageContents Promised { get; } = Slip.AllContents;
    }
}
