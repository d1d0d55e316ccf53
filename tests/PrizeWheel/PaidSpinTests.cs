using Tests.SdkTests;

namespace Tests.PrizeWheelTests;

/// <summary>
/// Spins that cost an ad or a purchase. On the desktop only developers have ads and purchases, so the tests start the game as a developer.
/// </summary>
public sealed class PaidSpinTests : IDisposable
{
    private const int SecondsPerDay = 24 * 3600;

    /// <summary>The spins of a day, by their index. The golden one costs money.</summary>
    private const int FirstSpinIndex = 0,
        SecondSpinIndex = 1,
        GoldenSpinIndex = 2;

    private const string AdButtonName = "SpinAdButton",
        PurchaseButtonPath = "PrizeWheelPopup/PurchaseButton";
    private const string IconButtonPath = "PrizeWheelIcon/Button";

    private readonly HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    private static PrizeWheelPopup WheelPopup => PopupManager.FindActivePopup<PrizeWheelPopup>()!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AWatchedAdStartsASpinThatCannotBeClosed()
    {
        OpenWheelAtSpin(SecondSpinIndex);
        const int RewardIndex = 1;
        // This cheat decides where the wheel stops.
        _game.CallCheat("SetDailyJackpotRewards", $"SpinLevel={SecondSpinIndex}", $"RewardIndex={RewardIndex}");
        var gems = _game.User.Gem;
        Assert.False(WheelPopup.IsSpinning);
        _game.Tap(AdButtonName);
        _game.RunUntil(() => WheelPopup.IsSpinning);
        _game.RunFor(1);
        Assert.Null(HeadlessEngine.FindVisibleNode("PrizeWheelPopup/CloseButton"));
        _game.Tap("StopButton");
        Assert.Equal(new(GoldenSpinIndex, SpinPaymentKind.Purchase, IsGolden: true), PrizeWheelHandler.Current!.GetNextSpin());
        Assert.Equal(
            gems + PrizeWheelHandler.Current.WheelConfig.SpinDataList[SecondSpinIndex].ItemDataList[RewardIndex].GemAmount,
            _game.User.Gem
        );
    }

    [Fact]
    public void ASpinWhoseAdRunsOverMidnightDoesNotCountForTheNewDay()
    {
        OpenWheelAtSpin(SecondSpinIndex);
        _game.Tap(AdButtonName);
        _game.RunUntil(() => _game.Master.IsAdOpen);
        _game.ShiftClock(SecondsPerDay);
        _game.RunUntil(() => WheelPopup.IsSpinning);
        _game.RunFor(1);
        _game.Tap("StopButton");
        Assert.Equal((0, 0), (_game.User.DailyJackpotSpinLevel, _game.User.PaidSpins.Count));
    }

    /// <summary>Without ads, the spins for an ad are skipped. Without purchases, the golden spin is skipped.</summary>
    [Fact]
    public void OnlySpinsThatThePlayerCanPayForAreOffered()
    {
        OpenWheelAtSpin(FirstSpinIndex);
        var wheels = PrizeWheelHandler.Current!.WheelConfig;
        NextSpin free = new(FirstSpinIndex, SpinPaymentKind.Nothing, IsGolden: false),
            golden = new(GoldenSpinIndex, SpinPaymentKind.Purchase, IsGolden: true);
        Assert.Equal(new(FirstSpinIndex, SpinPaymentKind.Ad, IsGolden: false), GetNextSpinAfter(0));
        _game.Close();
        AdController.PlatformAdsFactory = () => new TestAdNetwork { HasAdClips = false };
        _game.Start();
        Assert.Equal([free, golden, golden, null], [GetNextSpinAfter(0), GetNextSpinAfter(1), GetNextSpinAfter(2), GetNextSpinAfter(3)]);
        Assert.Equal(golden, GetNextSpinAfter(0, isFreeWithoutClips: false));
        HeadlessEngine.SetPaymentStoreOpen(false);
        _game.Restart();
        Assert.Null(GetNextSpinAfter(2));

        NextSpin? GetNextSpinAfter(int spins, bool isFreeWithoutClips = true)
        {
            _game.User.DailyJackpotSpinLevel = spins;
            PrizeWheelHandler.Current!.WheelConfig = new() { SpinDataList = wheels.SpinDataList, FreeSpinWithoutAds = isFreeWithoutClips };
            return PrizeWheelHandler.Current.GetNextSpin();
        }
    }

    [Fact]
    public void TheSecondPaidWheelOfAnOlderSaveIsTheGoldenOne()
    {
        OpenWheelAtSpin(FirstSpinIndex);
        foreach (var wheel in new[] { SecondSpinIndex, GoldenSpinIndex })
        {
            _game.User.PaidSpins = [new(wheel, DateUtils.GetCurrentUnixMilliseconds())];
            Assert.Equal(new(wheel, SpinPaymentKind.Nothing, IsGolden: wheel == GoldenSpinIndex), PrizeWheelHandler.Current!.GetNextSpin());
        }
    }

    [Theory]
    [InlineData(SecondSpinIndex)]
    [InlineData(GoldenSpinIndex)]
    public void APaidSpinThatWasNotStoppedIsStillAvailableTheNextDayAndDoesNotCountAsASpinOfThatDay(int spin)
    {
        OpenWheelAtSpin(spin);
        PayForSpin(spin);
        int level = PrizeWheelHandler.Current!.GetNextSpin()!.Value.SpinIndex;
        _game.RunFor(0.5f);
        _game.Restart(SecondsPerDay);
        OpenWheel();
        Assert.Equal(level, PrizeWheelHandler.Current!.GetNextSpin()!.Value.SpinIndex);
        _game.Tap("StopButton");
        Assert.Equal(0, _game.User.DailyJackpotSpinLevel);
        Assert.False(_game.User.AllDailyJackpotCompleted);
        Assert.Empty(_game.User.PaidSpins);
    }

    [Theory]
    [InlineData(SecondSpinIndex, false)]
    [InlineData(GoldenSpinIndex, true)]
    public void APaidSpinSurvivesACrashAndOnlyTheGoldenSpinIsTheLastOfTheDay(int spin, bool isLastOfDay)
    {
        OpenWheelAtSpin(spin);
        Assert.Null(HeadlessEngine.FindVisibleNode("StopButton"));
        PayForSpin(spin);
        _game.RunFor(2);
        PopupManager.PopupService.OnEscapePressed();
        _game.RunFor(1);
        Assert.Equal(nameof(PrizeWheelPopup), _game.PopupName);
        Assert.Null(HeadlessEngine.FindVisibleNode("PrizeWheelPopup/CloseButton"));

        _game.SimulateCrash();
        _game.Start();
        Assert.Single(_game.User.PaidSpins);
        OpenWheel();
        _game.Tap("StopButton");
        Assert.Equal(spin + 1, _game.User.DailyJackpotSpinLevel);
        Assert.Equal(isLastOfDay, _game.User.AllDailyJackpotCompleted);
        _game.RunFor(0.3f);
        var isIconHidden = HeadlessEngine.FindVisibleNode(IconButtonPath) == null;
        Assert.Equal(isLastOfDay, isIconHidden);
    }

    /// <summary>The golden spin must be offered again on the next day, even if the clock was ahead when the player bought it.</summary>
    [Fact]
    public void TheGoldenSpinCanBeBoughtOnceADay()
    {
        OpenWheelAtSpin(GoldenSpinIndex);
        // The purchase of another package must not start the wheel.
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("gems_1")!);
        _game.ConfirmPurchase();
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup) && _game.AcceptsInput);
        _game.RunFor(1);
        _game.Tap("PurchaseCompletePopup/ContinueButton");
        _game.RunFor(2);
        Assert.False(WheelPopup.IsSpinning);
        PayForSpin(GoldenSpinIndex);
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup) && _game.AcceptsInput);
        _game.RunFor(1);
        _game.Tap("PurchaseCompletePopup/ContinueButton");
        _game.RunFor(1);
        _game.Tap("StopButton");
        // The clock goes five days back, and then forward to the day before the purchase, the day of the purchase and the day after it.
        foreach (var (days, isOffered) in new[] { (-5, false), (4, true), (1, false), (1, true) })
        {
            if (days < 0)
                _game.ShiftClock(days * SecondsPerDay);
            else
                Device.AdvanceVirtualTime(days * SecondsPerDay);
            _game.Restart();
            _game.RunFor(1);
            Assert.True(isOffered == (PrizeWheelHandler.Current!.GetNextSpin() != null), $"After a step of {days} days");
        }
    }

    /// <summary>When the player comes back, the config may have fewer wheels, or offer the golden wheel earlier.</summary>
    [Theory]
    [InlineData(2, 2, 1)]
    [InlineData(3, 1, 1)]
    [InlineData(3, 2, 2)]
    public void ABoughtSpinUsesTheGoldenWheelOfTheCurrentConfig(int wheelCount, int goldenWheel, int usedWheel)
    {
        OpenWheelAtSpin(GoldenSpinIndex);
        PayForSpin(GoldenSpinIndex);
        _game.RunFor(0.5f);
        _game.Restart();
        CurrentGame.Balance.BalanceRewardedAdConfig = new()
        {
            ConfigItemList = [new() { NthDayIntervalEnd = 9999, JackpotSpinAdCap = goldenWheel }],
        };
        var balance = PrizeWheelHandler.Current!.WheelConfig;
        PrizeWheelHandler.Current.WheelConfig = new()
        {
            Level = 99,
            SpinDataList = balance.SpinDataList[..wheelCount],
            JackpotHitLevels = balance.JackpotHitLevels,
        };
        OpenWheel();
        Assert.Equal(balance.SpinDataList[usedWheel].ItemDataList, WheelPopup.WheelSlices);
        _game.Tap("StopButton");
        Assert.True(_game.User.AllDailyJackpotCompleted);
        Assert.Empty(_game.User.PaidSpins);
    }

    /// <summary>Watches an ad, or buys the golden spin, and waits until the wheel turns.</summary>
    private void PayForSpin(int spin)
    {
        if (spin == GoldenSpinIndex)
        {
            _game.Tap(PurchaseButtonPath);
            _game.ConfirmPurchase();
        }
        else
            _game.Tap(AdButtonName);
        _game.RunUntil(() => WheelPopup.IsSpinning);
    }

    private void OpenWheelAtSpin(int spinLevel)
    {
        (_game.User.Level, _game.User.DailyJackpotSpinLevel, _game.User.SeenDailyJackpotBefore) = (6, spinLevel, true);
        _game.SkipIntroductions();
        _game.User.SaveBoard();
        _game.Restart();
        OpenWheel();
    }

    private void OpenWheel()
    {
        _game.RunFor(2);
        if (_game.ScreenName != "home")
            _game.Tap("HomeButton");
        do _game.RunFor(5);
        while (PopupManager.Close<BasePopup>());
        _game.Tap(IconButtonPath);
        _game.RunFor(1);
    }
}
