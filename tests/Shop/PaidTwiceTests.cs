/*
 * Plays payments that come late, several times or after their product is gone, and checks that
 * each brings what its press recorded. Most tests call Open, then Press, which returns the new
 * order slip, and let the ScriptedStore fail the order or report it under the slip's number.
 * Return closes the game, moves the clock and starts it again with the same store object, so
 * confirmations add up across restarts. Count, Add and GiftsAhead turn the state into values that
 * can be compared. The season test plays in a game of its own but shares the store.
 */
namespace Tests.ShopTests;

/// <summary>"Please try again later": she does, and in the end every payment arrives.</summary>
public sealed class PaidTwiceTests : IDisposable
{
    private const double Month = 30 * 24 * 3600;

    private readonly ShopGame _game = new();
    private readonly ScriptedStore _store = new();

    public void Dispose() => _game.Dispose();

    /// <summary>What has its price comes with each, and so do the gifts: the first order's she takes or is sent, the others' come along.</summary>
    [Theory]
    [InlineData("triple_treat")]
    [InlineData("double_treat")]
    [InlineData("endless_1")]
    [InlineData("safe_1")]
    public void WhatWasPressedThreeTimesComesWholeThreeTimes(string product)
    {
        Open("EndlessTreasure", "Safe", "SpecialOffers");
        SafeCheats.FillSafe(70);
        // Index 3 is the place at which these tests press endless_1.
        _game.User.EndlessTreasureIndex = _game.User.EndlessTreasureFashionIndex = 3;
        if (product.EndsWith("treat"))
            _game.CallCheat("ShowOffer", $"offer={product}");
        _game.ListenFor(() => false);
        var slips = new List<PendingPurchase>();
        var before = Count(new());
        for (int press = 0; press < 3; press++)
        {
            slips.Add(Press(product));
            // After this failure the payment can still arrive, so the slip has to outlive it and
            // the later presses.
            _store.Fail(product, PurchaseFailureReason.Unknown);
            _game.ListenFor(() => false);
        }
        for (int paid = 0; paid < 3; paid++)
        {
            // The first two payments come in the same session, the third a month and a restart
            // later, so its slip must also have been saved.
            if (paid == 2)
                Return(Month);
            _store.Report(product, $"t{paid}", slips[paid].Number);
            _game.RunFor(3);
            _game.ListenFor(() => false);
        }
        _game.ComeHomeTo(() => false);
        // Distinct allows an order to be confirmed repeatedly; what matters is that all three
        // orders are.
        Assert.Equal(3, _store.Confirmed.Distinct().Count());
        // The starting totals were counted with an empty PackageContents, so their Items is 0.
        // Adding the three slips' contents therefore expects just the items that they list, and
        // the final count looks for the same kinds.
        Assert.Equal(slips.Select(slip => slip.AllContents).Aggregate(before, Add), Count(slips[0].AllContents));
    }

    /// <param name="isUpdated">Records of older versions don't tell with which package she walked on.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AStepThatIsPaidLateLeavesTheGiftsOfALaterOneAsTheyAre(bool isUpdated)
    {
        Open("EndlessTreasure");
        _game.User.EndlessTreasureIndex = 3;
        var late = Press("endless_1");
        _store.Fail("endless_1", PurchaseFailureReason.Unknown);
        // The player is now past the step of endless_1, whose payment is still open and arrives
        // only after that of endless_2.
        _game.User.EndlessTreasureIndex = 6;
        _store.Report("endless_2", "t1", Press("endless_2").Number);
        _game.ListenFor(() => false);
        // Noted once endless_2 is paid, because these are the gifts that the late payment must not
        // replace or skip.
        var gifts = GiftsAhead();
        if (isUpdated)
        {
            _game.User.EndlessTreasureBought = 0;
            Return(0);
        }
        _store.Report("endless_1", "t2", late.Number);
        _game.ListenFor(() => false);
        Return(0);
        Assert.Equal((2, gifts), (_store.Confirmed.Count, GiftsAhead()));
    }

    /// <summary>She has yet to take them as an update drops the step that was paid for.</summary>
    /// <param name="isUpdated">Records of older versions know only her place.</param>
    [Theory]
    [InlineData("endless_2", 6, false)]
    [InlineData("endless_3", 9, false)]
    [InlineData("endless_3", 9, true)]
    public void TheGiftsBehindABoughtStepOutliveIt(string product, int place, bool isUpdated)
    {
        Open("EndlessTreasure");
        foreach (var (step, sold) in new[] { (3, "endless_1"), (place, product) })
        {
            // Free steps are claimed before the index jumps to the next sold step; gifts left from
            // endless_1 could otherwise mix with those of the product under test.
            while (EndlessTreasureHandler.Current!.IsOpenStepFree())
                EndlessTreasureHandler.Current.ClaimFreeStep();
            _game.User.EndlessTreasureIndex = step;
            _store.Report(sold, sold, Press(sold).Number);
            _game.RunFor(3);
            _game.ListenFor(() => false);
        }
        var gifts = GiftsAhead();
        if (isUpdated)
            _game.User.EndlessTreasureGifts = null;
        using var content = new EngineTests.ContentCopy();
        var catalogue = Newtonsoft.Json.Linq.JObject.Parse(Assets.ReadText(CatalogueReader.FileName));
        // The restart below then reads a catalogue without this product. ToList finishes the
        // search first, since removing entries while SelectTokens still walks the array would
        // disturb it.
        catalogue.SelectTokens($"Packages[?(@.Product == '{product}')]").ToList().ForEach(line => line.Remove());
        content.Write(CatalogueReader.FileName, $"{catalogue}");
        Return(0);
        // Shows that the product is really gone; otherwise unchanged gifts would prove nothing.
        Assert.Null(ShopGame.Catalogue.FindPackageByProductId(product));
        Assert.Equal(gifts, GiftsAhead());
    }

    /// <summary>The device's clock is set back to a time before the trail, and is right again only after its end.</summary>
    [Fact]
    public void TheGiftsBehindABoughtStepComeAlsoIfTheClockMissesTheTrailsEnd()
    {
        Open("EndlessTreasure");
        // Moves to an hour past the end of the current cycle. The difference is in milliseconds,
        // Return takes seconds.
        Return((EndlessTreasureHandler.Current!.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 3600);
        _game.User.EndlessTreasureFashionIndex = 3;
        var slip = Press("endless_1");
        var before = Count(slip.AllContents);
        _store.Report("endless_1", "t1", slip.Number);
        _game.RunFor(3);
        _game.ListenFor(() => false);
        // The shifts add up: the clock stands one day before the purchase, then 8 days after it,
        // then 18.
        foreach (var days in new[] { -1, 9, 10 })
            Return(days * 86400);
        _game.ComeHomeTo(() => false);
        Assert.Equal(Add(before, slip.AllContents), Count(slip.AllContents));
    }

    /// <summary>The payment took so long that an update has dropped the product, or switched off what sold it.</summary>
    [Theory]
    [InlineData("starter_pack")]
    [InlineData("endless_1")]
    public void WhatIsNoLongerSoldComesAllTheSame(string product)
    {
        Open("EndlessTreasure");
        _game.User.EndlessTreasureIndex = _game.User.EndlessTreasureFashionIndex = 3;
        // Tuple elements are evaluated from left to right, so the press comes before the count.
        // That is harmless to the totals, as nothing has been paid yet.
        var (slip, before) = (Press(product), Count(new()));
        _store.Fail(product, PurchaseFailureReason.NotPaidYet);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "Safe";
        Return(0);
        // For starter_pack this removal drops the product; for endless_1 the setting above has
        // switched off what sells it. It follows the restart because it changes the catalogue in
        // memory.
        ShopGame.Catalogue.Packages.RemoveAll(package => package.SerializedAndroidPackageID == "starter_pack");
        _store.Report(product, "t1", slip.Number);
        _game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal((Add(before, slip.AllContents), 1), (Count(slip.AllContents), _store.Confirmed.Count));
        // The price has to come from the slip, as the catalogue may no longer hold the package.
        Assert.Equal(slip.PriceCent, _game.Master.BoardEntity.Meta.FindLatestPurchase()!.PriceCent);
    }

    /// <summary>The second pass is the next season's, and waits in the record: the store needn't.</summary>
    [Theory]
    [InlineData("season_gold_pass")]
    [InlineData("season_super_pass")]
    public void OfTwoPassesTheSecondOpensTheNextSeason(string product)
    {
        using var season = new SeasonPassTests.SeasonGame();
        season.Return(0, _store);
        for (int paid = 1; paid <= 2; paid++)
        {
            _store.Report(product, $"t{paid}");
            season.Game.RunUntil(() => _store.Confirmed.Count == paid);
            season.Settle();
            // The second order is confirmed to the store as well, although the player sees
            // PurchaseFailPopup: its pass is held back for the next season.
            Assert.Equal(paid == 1 ? nameof(SeasonPassPurchaseSuccessPopup) : nameof(PurchaseFailPopup), season.Game.PopupName);
            season.Game.ListenFor(() => false);
        }
        season.Return(SeasonPassTests.SeasonGame.UntilTheEnd + 100, _store);
        season.Game.ListenFor(() => false);
        season.Return(86400, _store);
        Assert.Equal(nameof(SeasonPassPurchaseSuccessPopup), season.Game.PopupName);
        var next = season.User.SeasonPassEntity.GetSeason(16)!;
        // Both products must mark season 16 as paid, but only season_super_pass as paid super.
        Assert.Equal((true, product == "season_super_pass"), (next.IsPaid, next.IsPaidSuper));
    }

    /// <summary>
    /// Joins the ids of the current step and the one after it, so a changed place shows as well as
    /// a changed gift. Both steps must exist, or reading Id throws.
    /// </summary>
    private static string GiftsAhead() =>
        string.Join(' ', Enumerable.Range(0, 2).Select(ahead => EndlessTreasureHandler.Current!.GetStep(ahead)!.Id));

    /// <summary>
    /// Has the shape that Aggregate needs, with the running totals first. Slots are not part of
    /// these totals.
    /// </summary>
    private static (int, int, int, int) Add((int Gems, int Energy, int Boosters, int Items) sum, PackageContents paid) =>
        (
            sum.Gems + paid.Gems,
            sum.Energy + paid.Energy,
            sum.Boosters + paid.Boosters.Sum(booster => booster.Amount),
            sum.Items + paid.Items.Sum(item => item.Amount)
        );

    /// <param name="sold">Of the things that she has won, only those which are among these.</param>
    private (int Gems, int Energy, int Boosters, int Items) Count(PackageContents sold) =>
        (
            _game.User.Gem,
            _game.User.Energy,
            _game.User.Boosters.Sum(booster => booster.BoosterCount),
            sold.Items.Sum(item => _game.Won(new(item.SetID, item.LevelID)))
        );

    private void Open(params string[] features)
    {
        HeadlessEngine.EnableFeatures(features);
        _game.At(14);
        _game.User.Energy = 1000;
        // Only Return installs the scripted store, so without this restart the presses would not
        // reach it.
        Return(0);
    }

    private void Return(double secondsLater)
    {
        _game.Close();
        _game.ShiftClock(secondsLater);
        // Set while the game is closed, so that the next start picks it up. The factory hands out
        // the same object each time.
        IAPController.PlatformStoreFactory = () => _store;
        _game.Start();
        _game.ListenFor(() => false);
    }

    private PendingPurchase Press(string product)
    {
        // An earlier press may have left its slip in the store, so waiting for any slip at all
        // would end too soon. Once the value has changed, the new slip is the last in OrderSlips.
        var before = _store.Slip;
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId(product)!);
        _game.RunUntil(() => _store.Slip != before);
        return _game.Master.BoardEntity.GetOffers().OrderSlips[^1];
    }
}
