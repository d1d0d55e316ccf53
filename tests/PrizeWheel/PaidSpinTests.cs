/*
 * Plays the prize wheel in a headless game from payment to reward: by ad or purchase, across
 * midnight, restarts, crashes, a corrected clock and a changed config. A typical test calls
 * OpenWheelForSpin, which saves a prepared player, restarts and opens the wheel, then PayForSpin,
 * which returns once the wheel turns, and then taps the stop button. The checks look mainly at the
 * player's PaidSpins and DailyJackpotSpinLevel and at GetNextSpin, which gives null if no spin is
 * left. xUnit makes a new object for each test, so tests do not share _game.
 */
using Tests.SdkTests;

namespace Tests.PrizeWheelTests;

/// <summary>Spins that cost an ad or a purchase. On the desktop only developers have these.</summary>
public sealed class PaidSpinTests : IDisposable
{
    private const int SecondsPerDay = 24 * 3600;

    /// <summary>The golden spin costs money.</summary>
    private const int FirstSpinIndex = 0,
        SecondSpinIndex = 1,
        GoldenSpinIndex = 2;

    private const string AdButtonName = "WatchAdToSpinButton",
        PurchaseButtonPath = "PrizeWheelPopup/PurchaseButton";
    private const string WheelIconButtonPath = "PrizeWheelIcon/Button";

    private readonly HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    /// <summary>
    /// Looked up at each use, because a reference kept across a restart would point to a popup of
    /// the previous session.
    /// </summary>
    private static PrizeWheelPopup WheelPopup => PopupManager.FindActivePopup<PrizeWheelPopup>()!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AfterAnAdTheWheelCannotBeClosedUntilItsRewardIsGranted()
    {
        OpenWheelForSpin(SecondSpinIndex);
        const int SliceWithGems = 1;
        // Fixes the outcome before the spin is paid for, so that the gems won can be compared
        // exactly.
        _game.CallCheat("SetDailyJackpotRewards", $"SpinLevel={SecondSpinIndex}", $"RewardIndex={SliceWithGems}");
        var reward = PrizeWheelHandler.Current!.WheelConfig.SpinDataList[SecondSpinIndex].ItemDataList[SliceWithGems];
        var gems = _game.User.Gem;
        Assert.False(WheelPopup.IsSpinning);
        _game.Tap(AdButtonName);
        _game.RunUntil(() => WheelPopup.IsSpinning);
        _game.RunFor(1);
        Assert.Null(HeadlessEngine.FindVisibleNode("PrizeWheelPopup/CloseButton"));
        _game.Tap("StopButton");
        Assert.Equal(gems + reward.GemAmount, _game.User.Gem);
        AssertSpinIsUsedUp();

        static void AssertSpinIsUsedUp() =>
            Assert.Equal(new(GoldenSpinIndex, SpinPaymentKind.Purchase, IsGolden: true), PrizeWheelHandler.Current!.GetNextSpin());
    }

    [Fact]
    public void ASpinWhoseAdBeganBeforeMidnightDoesNotCountForTheNewDay()
    {
        OpenWheelForSpin(SecondSpinIndex);
        _game.Tap(AdButtonName);
        _game.RunUntil(() => _game.GameRoot.IsAdOpen);
        // The day changes while the ad is on screen. The spin still turns and can be stopped, but
        // the new day must stay at level 0 with no paid spin left over.
        _game.ShiftClock(SecondsPerDay);
        _game.RunUntil(() => WheelPopup.IsSpinning);
        _game.RunFor(1);
        _game.Tap("StopButton");
        Assert.Equal(FirstSpinIndex, _game.User.DailyJackpotSpinLevel);
        Assert.Empty(_game.User.PaidSpins);
    }

    [Fact]
    public void WithoutAdsTheFirstSpinIsFreeAndTheGoldenSpinFollowsAtOnce()
    {
        OpenWheelForSpin(FirstSpinIndex);
        PrizeWheelSpin freeSpin = new(FirstSpinIndex, SpinPaymentKind.Nothing, IsGolden: false),
            spinForAd = new(FirstSpinIndex, SpinPaymentKind.Ad, IsGolden: false),
            goldenSpin = new(GoldenSpinIndex, SpinPaymentKind.Purchase, IsGolden: true);
        Assert.Equal(spinForAd, GetNextSpinAfter(spins: 0));

        RestartWithoutAds();
        Assert.Equal(freeSpin, GetNextSpinAfter(spins: 0));
        // After one spin the second wheel would be next, but it costs an ad, so without ads it is
        // passed over and index 2 follows.
        Assert.Equal(goldenSpin, GetNextSpinAfter(spins: 1));
        Assert.Equal(goldenSpin, GetNextSpinAfter(spins: 2));
        // The golden spin is the last of the day.
        Assert.Null(GetNextSpinAfter(spins: 3));
        Assert.Equal(goldenSpin, GetNextSpinAfter(spins: 0, isFirstSpinFreeWithoutAds: false));

        void RestartWithoutAds()
        {
            _game.Close();
            PlatformServices.Current.AdNetworkFactory = () => new FakeAdNetwork { HasAdClips = false };
            _game.Start();
        }
    }

    [Fact]
    public void TheGoldenSpinIsOfferedOnlyIfPurchasesArePossible()
    {
        OpenWheelForSpin(FirstSpinIndex);
        Assert.True(GetNextSpinAfter(spins: 2)!.Value.IsGolden);
        HeadlessGame.SetPaymentStoreEnabled(false);
        _game.Restart();
        Assert.Null(GetNextSpinAfter(spins: 2));
    }

    /// <summary>
    /// Asks the handler directly, without turning a wheel: sets the number of spins used today and
    /// a config that keeps the wheels and takes the flag. The other settings of that config are
    /// left at their defaults.
    /// </summary>
    private PrizeWheelSpin? GetNextSpinAfter(int spins, bool isFirstSpinFreeWithoutAds = true)
    {
        _game.User.DailyJackpotSpinLevel = spins;
        PrizeWheelHandler.Current!.WheelConfig = new()
        {
            SpinDataList = PrizeWheelHandler.Current.WheelConfig.SpinDataList,
            FreeSpinWithoutAds = isFirstSpinFreeWithoutAds,
        };
        return PrizeWheelHandler.Current.GetNextSpin();
    }

    /// <summary>Older saves do not contain whether a paid spin is golden.</summary>
    [Fact]
    public void APaidSpinOfAnOlderSaveIsGoldenIfItIsForTheGoldenWheel()
    {
        OpenWheelForSpin(FirstSpinIndex);
        // A spin already paid for has the payment kind Nothing and comes before the one the level
        // would give, which is index 0 here.
        _game.User.PaidSpins = [new(SecondSpinIndex, DateUtils.GetCurrentUnixMilliseconds())];
        Assert.Equal(new(SecondSpinIndex, SpinPaymentKind.Nothing, IsGolden: false), PrizeWheelHandler.Current!.GetNextSpin());
        _game.User.PaidSpins = [new(GoldenSpinIndex, DateUtils.GetCurrentUnixMilliseconds())];
        Assert.Equal(new(GoldenSpinIndex, SpinPaymentKind.Nothing, IsGolden: true), PrizeWheelHandler.Current!.GetNextSpin());
    }

    [Theory]
    [InlineData(SecondSpinIndex)]
    [InlineData(GoldenSpinIndex)]
    public void APaidSpinCanBeFinishedOnTheNextDayInAdditionToTheSpinsOfThatDay(int spin)
    {
        OpenWheelForSpin(spin);
        PayForSpin(spin);
        _game.RunFor(0.5f);
        // The restart falls on the next day, whose own spins start at 0. The paid one goes first,
        // and stopping it must neither raise the level of the new day nor complete that day.
        _game.Restart(SecondsPerDay);
        OpenWheel();
        Assert.Equal(spin, PrizeWheelHandler.Current!.GetNextSpin()!.Value.SpinIndex);
        _game.Tap("StopButton");
        Assert.Empty(_game.User.PaidSpins);
        Assert.Equal(FirstSpinIndex, _game.User.DailyJackpotSpinLevel);
        Assert.False(_game.User.AllDailyJackpotCompleted);
    }

    [Fact]
    public void APaidSpinCanBeFinishedAfterACrash()
    {
        PayForSpinAndStopWheelAfterCrash(SecondSpinIndex);
        // The golden spin is still to come.
        Assert.False(_game.User.AllDailyJackpotCompleted);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(WheelIconButtonPath));
    }

    [Fact]
    public void TheGoldenSpinCanBeFinishedAfterACrashAndIsTheLastOfTheDay()
    {
        PayForSpinAndStopWheelAfterCrash(GoldenSpinIndex);
        Assert.True(_game.User.AllDailyJackpotCompleted);
        Assert.Null(HeadlessEngine.FindVisibleNode(WheelIconButtonPath));
    }

    /// <summary>
    /// Pays, crashes the game while the wheel turns and finishes the spin after the new start. The
    /// paid spin has to be in the save by then, and stopping it counts as usual: index 1 leaves the
    /// level at 2, index 2 leaves it at 3.
    /// </summary>
    private void PayForSpinAndStopWheelAfterCrash(int spinIndex)
    {
        OpenWheelForSpin(spinIndex);
        Assert.Null(HeadlessEngine.FindVisibleNode("StopButton"));
        PayForSpin(spinIndex);
        _game.RunFor(2);
        AssertPopupCannotBeClosed();

        _game.SimulateCrash();
        _game.Start();
        Assert.Single(_game.User.PaidSpins);
        OpenWheel();
        _game.Tap("StopButton");
        Assert.Equal(spinIndex + 1, _game.User.DailyJackpotSpinLevel);
        _game.RunFor(0.3f);

        void AssertPopupCannotBeClosed()
        {
            PopupManager.PopupStack.OnEscapePressed();
            _game.RunFor(1);
            Assert.Equal(nameof(PrizeWheelPopup), _game.PopupName);
            Assert.Null(HeadlessEngine.FindVisibleNode("PrizeWheelPopup/CloseButton"));
        }
    }

    [Fact]
    public void ThePurchaseOfAnotherPackageDoesNotStartTheWheel()
    {
        OpenWheelForSpin(GoldenSpinIndex);
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("gems_1")!);
        _game.ConfirmPurchase();
        ClosePurchaseCompletePopup();
        _game.RunFor(1);
        Assert.False(WheelPopup.IsSpinning);
    }

    /// <summary>
    /// The clock is five days ahead when the player buys the golden spin, and is then corrected. This gives no second golden spin, neither
    /// at once nor on the date of the purchase.
    /// </summary>
    [Fact]
    public void TheGoldenSpinCanBeBoughtOnceADayEvenIfAWrongClockIsCorrected()
    {
        OpenWheelForSpin(GoldenSpinIndex);
        PayForSpin(GoldenSpinIndex);
        ClosePurchaseCompletePopup();
        _game.Tap("StopButton");

        // Say the purchase was on day 10. The clock now shows day 5, where nothing is offered.
        // Four days on, day 9 has an offer, day 10 has none, and day 11 has one again.
        _game.ShiftClock(-5 * SecondsPerDay);
        Assert.False(IsSpinOfferedAfterRestart(), "The golden spin is offered right after the clock was set back by five days");
        Device.AdvanceVirtualTime(4 * SecondsPerDay);
        Assert.True(IsSpinOfferedAfterRestart(), "No spin is offered four days later, on the day before the date of the purchase");
        Device.AdvanceVirtualTime(SecondsPerDay);
        Assert.False(IsSpinOfferedAfterRestart(), "The golden spin is offered again on the date of the purchase");
        Device.AdvanceVirtualTime(SecondsPerDay);
        Assert.True(IsSpinOfferedAfterRestart(), "No spin is offered on the day after the purchase");

        // Restarts first, so that the answer rests on the saved data and the current date, not on
        // what the handler held in memory.
        bool IsSpinOfferedAfterRestart()
        {
            _game.Restart();
            _game.RunFor(1);
            return PrizeWheelHandler.Current!.GetNextSpin() != null;
        }
    }

    private void ClosePurchaseCompletePopup()
    {
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup) && _game.AcceptsInput);
        _game.RunFor(1);
        _game.Tap("PurchaseCompletePopup/ContinueButton");
        _game.RunFor(1);
    }

    [Fact]
    public void ABoughtSpinUsesTheGoldenWheelOfTheConfig() =>
        AssertBoughtSpinUsesWheel(
            expectedWheelIndex: GoldenSpinIndex,
            wheelCountAfterPurchase: 3,
            goldenWheelIndexAfterPurchase: GoldenSpinIndex
        );

    /// <summary>The golden wheel had index 2 at the time of the purchase.</summary>
    [Fact]
    public void ABoughtSpinUsesTheNewGoldenWheelIfTheConfigHasChangedIt() =>
        AssertBoughtSpinUsesWheel(expectedWheelIndex: 1, wheelCountAfterPurchase: 3, goldenWheelIndexAfterPurchase: 1);

    /// <summary>There were three wheels at the time of the purchase. Now the last one has index 1.</summary>
    [Fact]
    public void ABoughtSpinUsesTheLastWheelIfTheConfigHasFewerWheelsNow() =>
        AssertBoughtSpinUsesWheel(expectedWheelIndex: 1, wheelCountAfterPurchase: 2, goldenWheelIndexAfterPurchase: GoldenSpinIndex);

    /// <summary>
    /// Buys the golden spin under the original config, then restarts and puts in a changed one
    /// before the wheel opens. The wheel must show the slices that expectedWheelIndex has in the
    /// original list, and stopping it must use up the purchase and complete the day.
    /// </summary>
    private void AssertBoughtSpinUsesWheel(int expectedWheelIndex, int wheelCountAfterPurchase, int goldenWheelIndexAfterPurchase)
    {
        OpenWheelForSpin(GoldenSpinIndex);
        PayForSpin(GoldenSpinIndex);
        _game.RunFor(0.5f);
        _game.Restart();
        // The golden wheel follows the wheels for ads.
        var wheelsForAds = goldenWheelIndexAfterPurchase;
        // The ad cap sets the index of the golden wheel: a cap of 1 puts it at index 1. A cap of 2
        // with just two wheels points past the end of the list, and the last wheel, index 1, is
        // used.
        CurrentGame.Balance.RewardedAdsConfig = new()
        {
            ConfigItemList = [new() { NthDayIntervalEnd = 9999, JackpotSpinAdCap = wheelsForAds }],
        };
        var originalConfig = PrizeWheelHandler.Current!.WheelConfig;
        PrizeWheelHandler.Current.WheelConfig = new()
        {
            Level = 99,
            SpinDataList = originalConfig.SpinDataList[..wheelCountAfterPurchase],
            JackpotHitLevels = originalConfig.JackpotHitLevels,
        };
        OpenWheel();
        Assert.Equal(originalConfig.SpinDataList[expectedWheelIndex].ItemDataList, WheelPopup.WheelSlices);
        _game.Tap("StopButton");
        Assert.True(_game.User.AllDailyJackpotCompleted);
        Assert.Empty(_game.User.PaidSpins);
    }

    /// <summary>
    /// After a purchase a PurchaseCompletePopup comes up as well. A test that goes on to the stop
    /// button without a restart closes it with ClosePurchaseCompletePopup.
    /// </summary>
    private void PayForSpin(int spinIndex)
    {
        if (spinIndex == GoldenSpinIndex)
        {
            _game.Tap(PurchaseButtonPath);
            _game.ConfirmPurchase();
        }
        else
            _game.Tap(AdButtonName);
        _game.RunUntil(() => WheelPopup.IsSpinning);
    }

    /// <summary>
    /// The player is saved before the restart, which would otherwise load the old values. The index
    /// equals the number of spins used today, so 2 leaves the golden one. With
    /// SeenDailyJackpotBefore set, spin 0 costs an ad instead of being free.
    /// </summary>
    private void OpenWheelForSpin(int spinIndex)
    {
        (_game.User.Level, _game.User.DailyJackpotSpinLevel, _game.User.SeenDailyJackpotBefore) = (6, spinIndex, true);
        _game.SkipIntroductionPopups();
        _game.User.SavePlayerData();
        _game.Restart();
        OpenWheel();
    }

    private void OpenWheel()
    {
        _game.RunFor(2);
        if (_game.ScreenName != "home")
            _game.Tap("HomeButton");
        // Popups may come one after another, so each round waits five seconds before it tries to
        // close one. The loop ends when such a wait leaves nothing to close, and the icon can be
        // tapped.
        do _game.RunFor(5);
        while (PopupManager.Close<BasePopup>());
        _game.Tap(WheelIconButtonPath);
        _game.RunFor(1);
    }
}
