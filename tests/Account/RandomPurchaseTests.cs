using Newtonsoft.Json.Linq;
using Tests.ShopTests;
using Tests.StartupTests;

namespace Tests.AccountTests;

/// <summary>
/// A player with two devices makes random purchases. Some are paid at once, some much later, and some fail; some payments are reported
/// twice. Meanwhile the game closes, crashes or continues on the other device, products leave the catalogue, and the clock is wrong.
/// </summary>
public sealed class RandomPurchaseTests : IDisposable
{
    private const string Address = "https://backend.example";
    private const int StepsPerRun = 40;
    private const double Day = 24 * 3600;

    private static readonly string[] Products =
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

    private static readonly PurchaseFailureReason[] FailureReasons =
    [
        PurchaseFailureReason.UserCancelled,
        PurchaseFailureReason.Unknown,
        PurchaseFailureReason.NotPaidYet,
    ];

    private static readonly string[] SeasonPasses = ["season_gold_pass", "season_super_pass"];

    private readonly InMemoryServerFiles _files = new();
    private readonly EngineTests.ContentCopy _content = new();
    private readonly string _catalogue = Assets.ReadText(CatalogueReader.FileName);
    private readonly List<Order> _orders = [];
    private readonly List<string> _log = [];
    private Random _random = null!;
    private ShopGame _game = null!;
    private ScriptedStore _store = null!;
    private string _otherDevice = "";
    private int _device;

    public void Dispose()
    {
        _game.Dispose();
        _content.Dispose();
    }

    /// <summary>The environment variable ORDER_LIVES sets the number of runs. Each run has another random seed.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    [TakesLong]
    public void EachPaidPurchaseGivesOnceWhatWasPromisedAtItsStart(bool buysPasses)
    {
        int runs = int.Parse(Environment.GetEnvironmentVariable("ORDER_LIVES") ?? "2"),
            paid = 0;
        for (var run = 1; run <= runs; run++)
        {
            _random = new(run);
            StartRun(buysPasses);
            var before = CountOwned(buysPasses);
            for (var step = 0; step < StepsPerRun; step++)
                PlayRandomStep(buysPasses ? SeasonPasses : Products);
            JoinSavesAndClaimEverything();
            var bought = _orders.FindAll(order => order.IsPaid);
            var promised = buysPasses ? new(bought.Count) : bought.Aggregate(before, (sum, order) => sum + order.Promised);
            var owned = CountOwned(buysPasses);
            Assert.True(promised == owned, $"Run {run}: {promised} were promised, and {owned} are there\n{string.Join('\n', _log)}");
            paid += bought.Count;
        }
        Assert.True(paid > 5 * runs);
    }

    private void StartRun(bool buysPasses)
    {
        _files.TextsByFileName.Clear();
        _orders.Clear();
        _log.Clear();
        _game?.Dispose();
        _store = new();
        _game = new(developer: true);
        HeadlessEngine.EnableFeatures(buysPasses ? ["SeasonPass"] : ["EndlessTreasure", "Safe", "SpecialOffers"]);
        Settings.Overrides["BackendAddressDev"] = Address;
        Settings.Overrides[AccountController.DeveloperIdSetting] = "mae";
        _game.StartAtLevel(14);
        _game.User.Energy = 5000;
        RestartGame();
        Assert.True(_game.RunUntilCompleted(_game.Master.AccountController.Login(AuthType.FACEBOOK)));
        RestartGame();
        _game.Close();
        _otherDevice = DataFiles.ReadText(Store.FileName)!;
        RestartGame();
    }

    private void PlayRandomStep(string[] products)
    {
        var unpaid = _orders.Where(order => !order.IsPaid).ToList();
        switch (_random.Next(12))
        {
            case < 5:
                StartPurchaseOf(products[_random.Next(products.Length)]);
                break;
            case < 8 when unpaid.Count > 0:
                PayFor(unpaid[_random.Next(unpaid.Count)]);
                break;
            case 8 when _orders.Find(order => order.IsPaid && order.Device == _device) is { } paid:
                WriteToLog($"reports again {paid.Slip.Number[..4]}");
                ReportPayment(paid);
                break;
            case 9:
                TakeOtherDevice();
                break;
            case 10:
                _game.User.Level++;
                WriteToLog("reaches the next level");
                RestartGame();
                break;
            case 11:
                var (isCrash, days) = (_random.Next(2) == 0, _random.Next(3) == 0 ? _random.Next(-4, 9) : 0);
                WriteToLog($"{(isCrash ? "crash" : "closed")}, {days} days");
                RestartGame(isCrash, days * Day);
                return;
        }
        _game.RunFor(_random.Next(3) == 0 ? 0.1f : 2);
    }

    private void StartPurchaseOf(string product)
    {
        _game.ClosePopupsUntil(() => false);
        var package = product switch
        {
            "safe" => FillSafe(),
            "trail" => OpenPaidStepOfTrail(),
            _ => ShopGame.Catalogue.FindPackageByProductId(product),
        };
        if (package == null)
            return;
        // The cheat starts an offer again, which would lose a gift that can still be claimed.
        var offers = _game.Master.BoardEntity.GetOffers();
        if (product.EndsWith("treat") && _random.Next(2) == 0 && !offers.Offers.Exists(offer => offer.HasClaimableGift()))
            _game.CallCheat("ShowOffer", $"offer={product}");
        // The player has seen each offer before the purchase.
        offers.Offers.ForEach(offer => offer.SaveFirstSeenTime(offer.CalculatedEndTimeMillis));
        var before = _store.PendingPurchaseNumber;
        PurchaseButton.StartPurchase(package);
        _game.RunUntil(() => _store.PendingPurchaseNumber != before);
        var order = new Order(offers.OrderSlips[^1], _device);
        _orders.Add(order);
        WriteToLog($"starts {order.Slip.ProductID} {order.Slip.Number[..4]}: {default(Contents) + order.Promised}");
        // The payment store does not respond, reports the payment at once, or reports a failure. A failed purchase may still be paid later.
        var response = _random.Next(5);
        if (response == 0)
            _game.RunFor(12);
        else if (response == 1)
            PayFor(order);
        else
            _store.Fail(order.Slip.ProductID, FailureReasons[response - 2]);
    }

    /// <summary>Reports the payment. Some products have left the catalogue by then.</summary>
    private void PayFor(Order order)
    {
        order.IsPaid = true;
        var isRemoved = _random.Next(6) == 0 && !order.Slip.AllContents.IsEmpty && !order.Slip.ProductID.StartsWith("season");
        WriteToLog($"pays {order.Slip.ProductID} {order.Slip.Number[..4]}{(isRemoved ? ", no longer sold" : "")}");
        if (isRemoved)
            ShopGame.Catalogue.Packages.RemoveAll(package => package.ID == order.Slip.PackageID);
        if (order.Device == _device)
            ReportPayment(order);
    }

    private void ReportPayment(Order order) => _store.Report(order.Slip.ProductID, order.Slip.Number, order.Slip.Number);

    private ShopBasePackage? FillSafe()
    {
        SafeCheats.FillSafe(_random.Next(20, 90));
        return SafeHandler.CurrentPackage;
    }

    private static ShopBasePackage? OpenPaidStepOfTrail()
    {
        if (EndlessTreasureHandler.Current is not { IsActive: true } trail)
            return null;
        // The first three steps are free. Gifts that were bought on another trail come before them.
        var user = CurrentGame.Player!.User;
        if (trail.OpenStepIndex < 3)
            (trail.IsFashionTrail ? ref user.EndlessTreasureFashionIndex : ref user.EndlessTreasureIndex) =
                3 - user.EndlessTreasureGifts!.Count;
        while (trail.IsOpenStepFree())
            trail.ClaimFreeStep().FlyToCounters();
        return ShopGame.Catalogue.GetEndlessPackages().Find(package => $"{package.ID}" == trail.GetStep(0)!.ProductId);
    }

    /// <summary>
    /// The first device gets the higher level, so its save also replaces that of the other one. Two months later, all rewards are claimed.
    /// </summary>
    private void JoinSavesAndClaimEverything()
    {
        RestartGame();
        _game.User.Level++;
        RestartGame();
        TakeOtherDevice();
        for (var month = 0; month < 2; month++)
        {
            RestartGame(secondsLater: 30 * Day);
            _game.ClosePopupsUntil(() => false);
            _game.GoHomeAndClosePopupsUntil(() => false);
        }
    }

    /// <summary>Continues on the other device, with the save and the payments of that device.</summary>
    private void TakeOtherDevice()
    {
        WriteToLog("takes the other device");
        _game.Close();
        var left = DataFiles.ReadText(Store.FileName)!;
        DataFiles.WriteText(Store.FileName, _otherDevice);
        (_otherDevice, _device) = (left, 1 - _device);
        RestartGame(isCrash: true);
    }

    private void RestartGame(bool isCrash = false, double secondsLater = 0)
    {
        if (isCrash)
            _game.SimulateCrash();
        else
            _game.Close();
        _game.ShiftClock(secondsLater);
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
        StartServerAndStore();
        RemoveRandomProductFromCatalogue();
        _game.Start();
        _game.RunFor(3);
    }

    /// <summary>Sometimes removes a product that the player has tried to buy. The next start may bring it back.</summary>
    private void RemoveRandomProductFromCatalogue()
    {
        var catalogue = JObject.Parse(_catalogue);
        var slip = _orders.Count > 0 && _random.Next(3) == 0 ? _orders[_random.Next(_orders.Count)].Slip : null;
        if (slip is { AllContents.IsEmpty: false } && !slip.ProductID.StartsWith("season"))
        {
            _log.Add($"The next start has no {slip.ProductID} in its catalogue");
            catalogue.SelectToken($"Packages[?(@.ID == {slip.PackageID})]")!.Remove();
        }
        _content.Write(CatalogueReader.FileName, $"{catalogue}");
    }

    private void StartServerAndStore()
    {
        IAPController.PlatformStoreFactory = () => _store;
        var server = _files.CreateServer();
        Http.AddLocalServer(Address, request => server.ProcessRequest(request with { Url = request.Url[Address.Length..] }));
    }

    private void WriteToLog(string line) => _log.Add($"{Device.UtcNow:d} level {_game.User.Level}: {line}");

    /// <summary>Counts how much the player owns of everything that can be bought.</summary>
    /// <param name="passes">
    /// Whether to count only season passes. They are bought in runs of their own, because each gives rewards of its season.
    /// </param>
    private Contents CountOwned(bool passes) =>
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
                    .Sum(item => _game.CountWonItems(new(item.SetID, item.LevelID)))
            );

    private readonly record struct Contents(int GemsOrPasses, int Energy = 0, int Boosters = 0, int Slots = 0, int Items = 0)
    {
        public static Contents operator +(Contents purse, PackageContents more) =>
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
        public bool IsPaid { get; set; }

        /// <summary>The contents when the purchase was started.</summary>
        public PackageContents Promised { get; } = Slip.AllContents;
    }
}
