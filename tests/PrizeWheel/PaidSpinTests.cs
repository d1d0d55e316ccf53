using Tests.SdkTests;

namespace Tests.PrizeWheelTests;

/// <summary>The spins that cost something, played as a developer: only they have ads and a store.</summary>
public sealed class PaidSpinTests : IDisposable
{
    private const string Icon = "PrizeWheelIcon/Button";

    private readonly HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    private static PrizeWheelPopup Wheel => PopupManager.FindActivePopup<PrizeWheelPopup>()!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AWatchedAdStartsASpinThatCannotBeLeft()
    {
        OpenAt(spinLevel: 1);
        // A tester may decide what it stops at.
        _game.CallCheat("SetDailyJackpotRewards", "SpinLevel=1", "RewardIndex=1");
        var gems = _game.User.Gem;
        Assert.False(Wheel.IsSpinning);
        _game.Tap("SpinAdButton");
        _game.RunUntil(() => Wheel.IsSpinning);
        _game.RunFor(1);
        Assert.Null(HeadlessEngine.FindVisibleNode("PrizeWheelPopup/CloseButton"));
        _game.Tap("StopButton");
        Assert.Equal(new(2, SpinPaymentKind.Purchase, IsGolden: true), PrizeWheelHandler.Current!.GetNextSpin());
        Assert.Equal(gems + PrizeWheelHandler.Current.WheelConfig.SpinDataList[1].ItemDataList[1].GemAmount, _game.User.Gem);
    }

    [Fact]
    public void MidnightDuringTheClipTakesTheSpinFromNobody()
    {
        OpenAt(spinLevel: 1);
        _game.Tap("SpinAdButton");
        _game.RunUntil(() => _game.Master.IsAdOpen);
        _game.ShiftClock(24 * 3600);
        _game.RunUntil(() => Wheel.IsSpinning);
        _game.RunFor(1);
        _game.Tap("StopButton");
        Assert.Equal((0, 0), (_game.User.DailyJackpotSpinLevel, _game.User.PaidSpins.Count));
    }

    /// <summary>Who can have no clip is led past the spins that ask for one, and who can pay nothing past the golden one.</summary>
    [Fact]
    public void OnlyWhatCanBeHadIsOffered()
    {
        OpenAt(spinLevel: 0);
        var wheels = PrizeWheelHandler.Current!.WheelConfig;
        NextSpin free = new(0, SpinPaymentKind.Nothing, IsGolden: false),
            golden = new(2, SpinPaymentKind.Purchase, IsGolden: true);
        Assert.Equal(new(0, SpinPaymentKind.Ad, IsGolden: false), After(0));
        _game.Close();
        AdController.PlatformAdsFactory = () => new TestNetwork { HasClips = false };
        _game.Start();
        Assert.Equal([free, golden, golden, null], [After(0), After(1), After(2), After(3)]);
        Assert.Equal(golden, After(0, isFreeWithoutClips: false));
        HeadlessEngine.SetPaymentStoreOpen(false);
        _game.Restart();
        Assert.Null(After(2));
        // Older records don't say which spin was the golden one.
        foreach (var wheel in new[] { 1, 2 })
        {
            _game.User.PaidSpins = [new(wheel, DateUtils.GetCurrentMilliseconds())];
            Assert.Equal(new(wheel, SpinPaymentKind.Nothing, IsGolden: wheel == 2), After(0));
        }

        NextSpin? After(int spins, bool isFreeWithoutClips = true)
        {
            _game.User.DailyJackpotSpinLevel = spins;
            PrizeWheelHandler.Current!.WheelConfig = new() { SpinDataList = wheels.SpinDataList, FreeSpinWithoutAds = isFreeWithoutClips };
            return PrizeWheelHandler.Current.GetNextSpin();
        }
    }

    [Theory]
    [InlineData("SpinAdButton")]
    [InlineData("PrizeWheelPopup/PurchaseButton")]
    public void ASpinThatWasPaidForIsStillThereTomorrowAndTakesNothingFromThatDay(string button)
    {
        OpenAt(spinLevel: button == "SpinAdButton" ? 1 : 2);
        _game.Tap(button);
        if (button != "SpinAdButton")
            _game.ConfirmPurchase();
        _game.RunUntil(() => Wheel.IsSpinning);
        int level = PrizeWheelHandler.Current!.GetNextSpin()!.Value.SpinIndex;
        _game.RunFor(0.5f);
        _game.Restart(24 * 3600);
        OpenWheel();
        Assert.Equal(level, PrizeWheelHandler.Current!.GetNextSpin()!.Value.SpinIndex);
        _game.Tap("StopButton");
        Assert.Equal((0, false), (_game.User.DailyJackpotSpinLevel, _game.User.AllDailyJackpotCompleted));
        Assert.Empty(_game.User.PaidSpins);
    }

    [Theory]
    [InlineData("SpinAdButton", 1)]
    [InlineData("PrizeWheelPopup/PurchaseButton", 2)]
    public void ASpinThatWasPaidForSurvivesAKillAndOnlyTheBoughtOneEndsTheDay(string button, int level)
    {
        var isBought = level == 2;
        OpenAt(level);
        Assert.Null(HeadlessEngine.FindVisibleNode("StopButton"));
        _game.Tap(button);
        if (isBought)
            _game.ConfirmPurchase();
        _game.RunUntil(() => Wheel.IsSpinning);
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
        Assert.Equal((level + 1, isBought), (_game.User.DailyJackpotSpinLevel, _game.User.AllDailyJackpotCompleted));
        _game.RunFor(0.3f);
        Assert.Equal(isBought, HeadlessEngine.FindVisibleNode(Icon) == null);
    }

    /// <summary>A clock that ran ahead brings no second golden spin when its day really comes.</summary>
    [Fact]
    public void ADaysGoldenSpinIsBoughtOnce()
    {
        OpenAt(spinLevel: 2);
        // Another order that comes in meanwhile sets nothing in motion.
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("gems_1")!);
        _game.ConfirmPurchase();
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup) && _game.AcceptsInput);
        _game.RunFor(1);
        _game.Tap("PurchaseCompletePopup/ContinueButton");
        _game.RunFor(2);
        Assert.False(Wheel.IsSpinning);
        _game.Tap("PrizeWheelPopup/PurchaseButton");
        _game.ConfirmPurchase();
        _game.RunUntil(() => Wheel.IsSpinning);
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup) && _game.AcceptsInput);
        _game.RunFor(1);
        _game.Tap("PurchaseCompletePopup/ContinueButton");
        _game.RunFor(1);
        _game.Tap("StopButton");
        foreach (var (days, isOffered) in new[] { (-5, false), (4, true), (1, false), (1, true) })
        {
            if (days < 0)
                _game.ShiftClock(days * 24 * 3600);
            else
                Device.AdvanceVirtualTime(days * 24 * 3600);
            _game.Restart();
            _game.RunFor(1);
            Assert.Equal((days, isOffered), (days, PrizeWheelHandler.Current!.GetNextSpin() != null));
        }
    }

    /// <summary>The balance has another set of wheels, or opens them later, by the time the player comes back.</summary>
    [Theory]
    [InlineData(2, 2, 1)]
    [InlineData(3, 1, 1)]
    [InlineData(3, 2, 2)]
    public void ABoughtSpinTurnsTheGoldenWheelOfWhateverWheelsThereAre(int wheels, int golden, int turned)
    {
        OpenAt(spinLevel: 2);
        _game.Tap("PrizeWheelPopup/PurchaseButton");
        _game.ConfirmPurchase();
        _game.RunUntil(() => Wheel.IsSpinning);
        _game.RunFor(0.5f);
        _game.Restart();
        CurrentGame.Balance.BalanceRewardedAdConfig = new()
        {
            ConfigItemList = [new() { NthDayIntervalEnd = 9999, JackpotSpinAdCap = golden }],
        };
        var balance = PrizeWheelHandler.Current!.WheelConfig;
        PrizeWheelHandler.Current.WheelConfig = new()
        {
            Level = 99,
            SpinDataList = balance.SpinDataList[..wheels],
            JackpotHitLevels = balance.JackpotHitLevels,
        };
        OpenWheel();
        Assert.Equal(balance.SpinDataList[turned].ItemDataList, Wheel.WheelSlices);
        _game.Tap("StopButton");
        Assert.True(_game.User.AllDailyJackpotCompleted);
        Assert.Empty(_game.User.PaidSpins);
    }

    private void OpenAt(int spinLevel)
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
        _game.Tap(Icon);
        _game.RunFor(1);
    }
}
