/*
 * Simulates random purchases on two devices, using a headless game, a scripted payment store and
 * an in-memory server, and checks that paid purchases are delivered exactly once. A run consists
 * of StartSimulation, forty calls of PlayRandomStep and MergeSavesAndClaimAllRewards, with the
 * owned amounts read before and after the steps. The two tests differ in the products they buy and
 * in how they calculate the expected amounts. _simulatedPurchases is the test's own record, from
 * which RestartGame tells the next payment store which payments the game hasn't confirmed yet.
 */
using Newtonsoft.Json.Linq;
using Tests.ShopTests;
using Tests.StartupTests;

namespace Tests.AccountTests;

/// <summary>
/// A player with two devices makes random purchases, while games crash, products leave the catalogue and the clock is wrong.
/// </summary>
public sealed class RandomPurchaseTests : IDisposable
{
    private const string BackendUrl = "https://backend.example";
    /// <summary>
    /// On average 5 of 12 steps try to start a purchase, which makes about 17 attempts per run. Far
    /// fewer steps could miss the minimum number of paid orders.
    /// </summary>
    private const int StepsPerSimulation = 40;
    private const double SecondsPerDay = 24 * 3600;

    private static readonly string[] ProductIds =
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

    /// <summary>
    /// PayForPurchase and RemoveRandomProductFromCatalogue recognize these by the prefix "season"
    /// and keep them in the catalogue, so a new pass ID needs the same prefix.
    /// </summary>
    private static readonly string[] SeasonPassProductIds = ["season_gold_pass", "season_super_pass"];

    /// <summary>
    /// Keeps the server's data between restarts, because StartServerAndPaymentStore creates a new
    /// server from it every time.
    /// </summary>
    private readonly InMemoryServerFiles _serverFiles = new();
    private readonly ContentFolderCopy _content = new();
    /// <summary>
    /// Parsed again at every restart and not modified, so a product that is missing after one start
    /// can be back after the next.
    /// </summary>
    private readonly string _originalCatalogueText = Assets.ReadText(ShopCatalogueReader.FileName);
    private readonly List<SimulatedPurchase> _simulatedPurchases = [];
    private readonly List<string> _simulationLog = [];
    private Random _random = null!;
    private ShopTestGame _game = null!;
    private ScriptedPaymentStore _paymentStore = null!;
    private string _saveOfOtherDevice = "";
    /// <summary>
    /// Either 0 or 1. It tells which device a purchase belongs to, because a payment is reported on
    /// the device that started it.
    /// </summary>
    private int _currentDeviceNumber;

    public void Dispose()
    {
        _game.Dispose();
        _content.Dispose();
    }

    [Fact]
    [SlowTest]
    public void EachPaidPurchaseGivesItsPromisedContentsOnce()
    {
        AssertOwnedAmountsAfterRandomPurchases(buysSeasonPasses: false, AddPromisedContents);

        // Adds the contents of the paid purchases one by one to the starting amounts. For example,
        // 5000 energy and two paid packs of 100 give 5200.
        static OwnedAmounts AddPromisedContents(OwnedAmounts amountsBefore, List<SimulatedPurchase> paidPurchases) =>
            paidPurchases.Aggregate(amountsBefore, (amounts, purchase) => amounts + purchase.ExpectedContents);
    }

    /// <summary>
    /// Ignores the starting amounts and expects one pass per paid purchase, so the player must
    /// start without any pass. The other amounts stay 0 on both sides of the comparison.
    /// </summary>
    [Fact]
    [SlowTest]
    public void EachPaidSeasonPassIsGivenOnce() =>
        AssertOwnedAmountsAfterRandomPurchases(buysSeasonPasses: true, calculateExpectedAmounts: (_, paidPurchases) =>
            new(SeasonPassCount: paidPurchases.Count)
        );

    /// <summary>The environment variable ORDER_LIVES sets the number of runs.</summary>
    private void AssertOwnedAmountsAfterRandomPurchases(
        bool buysSeasonPasses,
        Func<OwnedAmounts, List<SimulatedPurchase>, OwnedAmounts> calculateExpectedAmounts
    )
    {
        const int MinPaidOrdersPerRun = 5;
        int runs = int.Parse(Environment.GetEnvironmentVariable("ORDER_LIVES") ?? "2"),
            paidOrderCount = 0;
        for (var run = 1; run <= runs; run++)
        {
            // The run number is the seed, so a failed run can be repeated with the same random
            // choices.
            _random = new(run);
            StartSimulation(buysSeasonPasses);
            // No purchases exist yet, so ItemCount is 0 here. At the end, an item that several
            // purchases contain is counted once, because otherwise two purchases of the same item
            // would double the number found.
            var amountsBefore = GetOwnedAmounts(buysSeasonPasses);
            for (var step = 0; step < StepsPerSimulation; step++)
                PlayRandomStep(buysSeasonPasses ? SeasonPassProductIds : ProductIds);
            MergeSavesAndClaimAllRewards();
            var paidOrders = _simulatedPurchases.FindAll(order => order.IsPaid);
            var expected = calculateExpectedAmounts(amountsBefore, paidOrders);
            var owned = GetOwnedAmounts(buysSeasonPasses);
            Assert.True(
                expected == owned,
                $"Run {run}: {expected} were promised, and {owned} are there\n{string.Join('\n', _simulationLog)}"
            );
            paidOrderCount += paidOrders.Count;
        }
        // The default of two runs needs at least 11 paid orders in total.
        Assert.True(paidOrderCount > MinPaidOrdersPerRun * runs, "Too few purchases were paid to check anything");
    }

    private void StartSimulation(bool buysSeasonPasses)
    {
        _serverFiles.TextsByFileName.Clear();
        _simulatedPurchases.Clear();
        _simulationLog.Clear();
        _game?.Dispose();
        // Must exist before the first RestartGame, which reads the confirmed orders of the
        // previous store.
        _paymentStore = new();
        _game = new(developer: true);
        HeadlessGame.EnableGameFeatures(buysSeasonPasses ? ["SeasonPass"] : ["EndlessTreasure", "Safe", "SpecialOffers"]);
        AppSettings.SettingOverridesByName["BackendAddressDev"] = BackendUrl;
        AppSettings.SettingOverridesByName[AccountLinkController.DeveloperLoginIdSettingName] = "mae";
        _game.StartAtLevel(14);
        _game.User.Energy = 5000;
        // Registers the local server through RestartGame, so that the login below can reach it.
        RestartGame();
        Assert.True(_game.RunUntilCompleted(_game.GameRoot.AccountLinkController.LogInAndLinkAccount(AuthType.FACEBOOK)));
        RestartGame();
        // The save is read while the game is closed. Both devices start from this copy, which was
        // made after the login.
        _game.Close();
        _saveOfOtherDevice = PlayerDataFiles.ReadText(KeyValueStore.FileName)!;
        RestartGame();
    }

    private void PlayRandomStep(string[] productIds)
    {
        var unpaid = _simulatedPurchases.Where(order => !order.IsPaid).ToList();
        // Values 5 to 7 do nothing if no purchase is unpaid, and 8 does nothing if this device has
        // no paid one. The game then just runs on.
        switch (_random.Next(12))
        {
            case < 5:
                StartPurchaseOf(productIds[_random.Next(productIds.Length)]);
                break;
            case < 8 when unpaid.Count > 0:
                PayForPurchase(unpaid[_random.Next(unpaid.Count)]);
                break;
            // Find returns the earliest paid purchase of this device, even if the game has already
            // confirmed it. Its contents must not be given a second time.
            case 8 when _simulatedPurchases.Find(order => order.IsPaid && order.DeviceNumber == _currentDeviceNumber) is { } paid:
                AddLogLine($"reports again {paid.PendingPurchase.Number[..4]}");
                ReportPaymentToGame(paid);
                break;
            case 9:
                SwitchToOtherDevice();
                break;
            case 10:
                _game.User.Level++;
                AddLogLine("reaches the next level");
                RestartGame();
                break;
            case 11:
                // Next excludes its upper bound, so the shift is between -4 and 8 days. Negative
                // values turn the clock back.
                var (isCrash, days) = (_random.Next(2) == 0, _random.Next(3) == 0 ? _random.Next(-4, 9) : 0);
                AddLogLine($"{(isCrash ? "crash" : "closed")}, {days} days");
                RestartGame(isCrash, days * SecondsPerDay);
                return;
        }
        // The short time of 0.1 lets the next step begin while the game may still be handling this
        // one.
        _game.RunFor(_random.Next(3) == 0 ? 0.1f : 2);
    }

    private void StartPurchaseOf(string productId)
    {
        _game.ClosePopupsUntil(() => false);
        var package = productId switch
        {
            "safe" => FillGemSafeAndGetItsPackage(),
            "trail" => SkipToPaidTreasureStepAndGetPackage(),
            _ => ShopTestGame.PackageCatalogue.FindPackageByProductId(productId),
        };
        // There may be no active trail or safe package, and the product may have been removed from
        // the catalogue. The step then buys nothing.
        if (package == null)
            return;
        // The cheat "ShowOffer" would remove a gift of the offer that can still be claimed.
        var offers = _game.GameRoot.PlayerSave.GetPopupOffersEntity();
        if (productId.EndsWith("treat") && _random.Next(2) == 0 && !offers.Offers.Exists(offer => offer.HasClaimableGift()))
            _game.CallCheat("ShowOffer", $"offer={productId}");
        offers.Offers.ForEach(offer => offer.StartOfferCountdown(offer.CalculatedEndTimeMillis));
        // The number changes when the purchase reaches the store. Without this wait, the last
        // pending purchase below could still be the previous one.
        var before = _paymentStore.LastPendingPurchaseNumber;
        PurchaseButton.StartPurchase(package);
        _game.RunUntil(() => _paymentStore.LastPendingPurchaseNumber != before);
        var order = new SimulatedPurchase(offers.PendingPurchases[^1], _currentDeviceNumber);
        _simulatedPurchases.Add(order);
        AddLogLine(
            $"starts {order.PendingPurchase.ProductID} {order.PendingPurchase.Number[..4]}: {default(OwnedAmounts) + order.ExpectedContents}"
        );
        // A failed purchase may still be paid later.
        var response = _random.Next(5);
        if (response == 0)
            _game.RunFor(12);
        else if (response == 1)
            PayForPurchase(order);
        else
            _paymentStore.ReportFailure(order.PendingPurchase.ProductID, FailureReasons[response - 2]);
    }

    /// <summary>Sometimes the product leaves the catalogue before the game learns of the payment.</summary>
    private void PayForPurchase(SimulatedPurchase purchase)
    {
        purchase.IsPaid = true;
        // Applies to about one in six payments whose pending purchase lists its contents. The
        // package is removed before the report, so the game has to deliver without finding it in
        // the catalogue.
        var isRemoved =
            _random.Next(6) == 0
            && !purchase.PendingPurchase.ContentsAndFreeGifts.IsEmpty
            && !purchase.PendingPurchase.ProductID.StartsWith("season");
        AddLogLine(
            $"pays {purchase.PendingPurchase.ProductID} {purchase.PendingPurchase.Number[..4]}{(isRemoved ? ", no longer sold" : "")}"
        );
        if (isRemoved)
            ShopTestGame.PackageCatalogue.Packages.RemoveAll(package => package.ID == purchase.PendingPurchase.PackageID);
        // A payment for the other device isn't reported now. RestartGame adds it to
        // PurchasesReportedOnConnect once that device is in use.
        if (purchase.DeviceNumber == _currentDeviceNumber)
            ReportPaymentToGame(purchase);
    }

    /// <summary>
    /// Uses the same three values as the StoreOrder in RestartGame, so both ways of reporting
    /// describe the same order.
    /// </summary>
    private void ReportPaymentToGame(SimulatedPurchase purchase) =>
        _paymentStore.ReportPurchase(purchase.PendingPurchase.ProductID, purchase.PendingPurchase.Number, purchase.PendingPurchase.Number);

    private ShopPackage? FillGemSafeAndGetItsPackage()
    {
        GemSafeCheats.FillSafe(_random.Next(20, 90));
        return GemSafeHandler.CurrentPackage;
    }

    private static ShopPackage? SkipToPaidTreasureStepAndGetPackage()
    {
        if (EndlessTreasureHandler.Current is not { IsActive: true } trail)
            return null;
        // Skips the three free steps of the trail. Gifts bought on another trail come before these steps, so their number is subtracted.
        var user = CurrentGame.Player!.User;
        // With two bought gifts the index becomes 1, because the gifts already account for two of
        // the three steps to skip.
        if (trail.CurrentStepIndex < 3)
            (trail.IsFashionTrail ? ref user.EndlessTreasureFashionIndex : ref user.EndlessTreasureIndex) =
                3 - user.EndlessTreasureGifts!.Count;
        while (trail.IsCurrentStepFree())
            trail.ClaimRewardsOfFreeStep().FlyToCounters();
        // A step stores the package ID as text, so the ID is converted before the comparison.
        return ShopTestGame
            .PackageCatalogue.GetEndlessTreasurePackages()
            .Find(package => $"{package.ID}" == trail.GetUpcomingStep(0)!.ProductId);
    }

    /// <summary>The first device gets the higher player level, so its save replaces the other.</summary>
    private void MergeSavesAndClaimAllRewards()
    {
        // Reports the payments of this device that are still unconfirmed, before its level is
        // raised. The switch below does the same for the other device.
        RestartGame();
        _game.User.Level++;
        RestartGame();
        SwitchToOtherDevice();
        // Nothing is bought from here on. The two restarts, a month apart, give the game time to
        // hand out what is still waiting in popups.
        for (var month = 0; month < 2; month++)
        {
            RestartGame(secondsLater: 30 * SecondsPerDay);
            _game.ClosePopupsUntil(() => false);
            _game.GoHomeAndClosePopupsUntil(() => false);
        }
    }

    private void SwitchToOtherDevice()
    {
        AddLogLine("takes the other device");
        // Closing comes first, so that the file read next belongs to a game that has stopped.
        _game.Close();
        var left = PlayerDataFiles.ReadText(KeyValueStore.FileName)!;
        PlayerDataFiles.WriteText(KeyValueStore.FileName, _saveOfOtherDevice);
        (_saveOfOtherDevice, _currentDeviceNumber) = (left, 1 - _currentDeviceNumber);
        // Treated as a crash because the game is already closed. Another Close could overwrite the
        // save that was just put in place.
        RestartGame(isCrash: true);
    }

    private void RestartGame(bool isCrash = false, double secondsLater = 0)
    {
        if (isCrash)
            _game.SimulateCrash();
        else
            _game.Close();
        _game.ShiftClock(secondsLater);
        // Read before _paymentStore is replaced and then copied to the new store. Otherwise the
        // next restart would report orders that were confirmed earlier.
        var confirmed = _paymentStore.ConfirmedOrders;
        _paymentStore = new()
        {
            PurchasesReportedOnConnect =
            [
                .. _simulatedPurchases
                    .Where(order => order.IsPaid && order.DeviceNumber == _currentDeviceNumber)
                    .Select(order => new StoreOrder(
                        order.PendingPurchase.ProductID,
                        order.PendingPurchase.Number,
                        order.PendingPurchase.Number
                    ))
                    .Except(confirmed),
            ],
        };
        _paymentStore.ConfirmedOrders.AddRange(confirmed);
        // The server, the store and the catalogue file must be ready before Start, because the
        // game uses them from then on.
        StartServerAndPaymentStore();
        RemoveRandomProductFromCatalogue();
        _game.Start();
        _game.RunFor(3);
    }

    private void RemoveRandomProductFromCatalogue()
    {
        var catalogue = JObject.Parse(_originalCatalogueText);
        // The count is checked first, because an empty list has no element to pick.
        var purchase =
            _simulatedPurchases.Count > 0 && _random.Next(3) == 0
                ? _simulatedPurchases[_random.Next(_simulatedPurchases.Count)].PendingPurchase
                : null;
        if (purchase is { ContentsAndFreeGifts.IsEmpty: false } && !purchase.ProductID.StartsWith("season"))
        {
            // Added directly, because AddLogLine reads the player's level and the game is stopped
            // here.
            _simulationLog.Add($"The next start has no {purchase.ProductID} in its catalogue");
            catalogue.SelectToken($"Packages[?(@.ID == {purchase.PackageID})]")!.Remove();
        }
        // Written even if nothing was removed, to replace the file from the previous restart.
        _content.WriteFile(ShopCatalogueReader.FileName, $"{catalogue}");
    }

    private void StartServerAndPaymentStore()
    {
        // The lambda reads the field when it is called, so the game gets the latest store.
        PlatformServices.Current.PaymentStoreFactory = () => _paymentStore;
        var server = _serverFiles.CreateServer();
        // The server expects the path alone, so the base address is cut off the front of the URL.
        Http.AddLocalServer(BackendUrl, request => server.RespondToRequest(request with { Url = request.Url[BackendUrl.Length..] }));
    }

    private void AddLogLine(string line) => _simulationLog.Add($"{Device.UtcNow:d} level {_game.User.Level}: {line}");

    /// <param name="countsOnlySeasonPasses">
    /// Whether to count only season passes. Separate simulations buy them, because each pass gives rewards of its season.
    /// </param>
    private OwnedAmounts GetOwnedAmounts(bool countsOnlySeasonPasses) =>
        countsOnlySeasonPasses
            ? new(
                SeasonPassCount: _game.User.SeasonPassEntity.Seasons.Count(season => season.IsPaid)
                    + _game.User.SeasonPassEntity.OwedPasses.Count
            )
            : new(
                _game.User.Gem,
                _game.User.Energy,
                _game.User.Boosters.Sum(booster => booster.BoosterCount),
                _game.GameRoot.PlayerSave.Inventory.InventorySize,
                _simulatedPurchases
                    .SelectMany(order => order.PendingPurchase.ContentsAndFreeGifts.Items)
                    .DistinctBy(item => (item.SetID, item.LevelID))
                    .Sum(item => _game.CountItemsInRewardsArea(new(item.SetID, item.LevelID)))
            );

    private readonly record struct OwnedAmounts(
        int GemCount = 0,
        int Energy = 0,
        int BoosterCount = 0,
        int InventorySlotCount = 0,
        int ItemCount = 0,
        int SeasonPassCount = 0
    )
    {
        /// <summary>
        /// Leaves SeasonPassCount at 0, which matches GetOwnedAmounts when it counts everything
        /// except passes.
        /// </summary>
        public static OwnedAmounts operator +(OwnedAmounts owned, PackageContents added) =>
            new(
                owned.GemCount + added.Gems,
                owned.Energy + added.Energy,
                owned.BoosterCount + added.Boosters.Sum(booster => booster.Amount),
                owned.InventorySlotCount + added.Slots,
                owned.ItemCount + added.Items.Sum(item => item.Amount)
            );
    }

    private sealed record SimulatedPurchase(PendingPurchase PendingPurchase, int DeviceNumber)
    {
        public bool IsPaid { get; set; }

        /// <summary>
        /// Read once, when the purchase is recorded, so the expected amounts don't depend on what
        /// the catalogue contains later.
        /// </summary>
        public PackageContents ExpectedContents { get; } = PendingPurchase.ContentsAndFreeGifts;
    }
}
