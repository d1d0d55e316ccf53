using Tests.ShopTests;

namespace Tests.SafeTests;

/// <summary>The safe at player level 14, where it is unlocked. A safe of the first size is full with 180 gems.</summary>
public sealed class GemSafeTests : IDisposable
{
    private const double SecondsPerDay = 86_400,
        SecondsPerMinute = 60;

    private const int SafeUnlockLevel = 14,
        GemsInFullSafe = 180,
        GemsOfPlayer = 10;

    private readonly HeadlessGame _game = new(isDeveloper: true);

    public GemSafeTests()
    {
        HeadlessEngine.EnableFeatures("Safe");
        _game.StartAtLevel(SafeUnlockLevel);
    }

    private static PiggyBankEntity Safe => SafeHandler.SavedSafe;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ABoughtSafeIsGrantedOnceEvenIfItExpiresAndTheGameCrashes()
    {
        SafeCheats.FillSafe(GemsInFullSafe);
        int gemsBefore = _game.User.Gem;
        GoHomeAndWaitForSafePopup();
        _game.Tap("SafePopup/PurchaseButton");
        LetSafeExpire();
        // The payment dialog is still open, so the safe keeps its gems.
        Assert.Equal(GemsInFullSafe, Safe.PiggyBankTotalGemCount);
        _game.ConfirmPurchase();
        _game.RunFor(0.2f);

        CrashAndRestart();
        AssertSafeWasGrantedOnce();
        CrashAndRestart();
        AssertSafeWasGrantedOnce();

        void LetSafeExpire()
        {
            Device.AdvanceVirtualTime(SecondsPerDay + SecondsPerMinute);
            _game.RunFor(1);
        }

        void CrashAndRestart()
        {
            _game.SimulateCrash();
            _game.Start().RunFor(2);
        }

        void AssertSafeWasGrantedOnce()
        {
            Assert.Equal(gemsBefore + GemsInFullSafe, _game.User.Gem);
            Assert.Equal(0, Safe.PiggyBankTotalGemCount);
            Assert.Equal(1, Safe.PiggyBankMainLevel);
        }
    }

    [Fact]
    public void TheBadgeOfAFullSafeStaysAfterThePlayerHasSeenTheSafe()
    {
        GoHomeAndWaitForSafePopup();
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        SafeCheats.FillSafe(GemsInFullSafe);
        MarkGemsInSafeAsSeen();
        _game.RunFor(1);
        var badge = Node.Root.GetComponentInChildren<SafeIcon>()!.NotificationBadge!;
        Assert.True(badge.IsBadgeShown());
        PopupManager.Open<SafePopup>(popup => popup.Initialize());
        _game.RunFor(2);
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.True(badge.IsBadgeShown());
    }

    [Fact]
    public void BuyingTheSafeReportsItsGemsAndItsSize()
    {
        SafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        var (gains, opened) = (new RecordedBusEvents<AnalyticsEvents.GemsReceived>(), new RecordedBusEvents<AnalyticsEvents.SafeOpened>());
        _game.Tap("SafePopup/PurchaseButton");
        _game.ConfirmPurchase();
        _game.RunFor(2);
        var gain = Assert.Single(gains);
        Assert.Equal(("orlan_safe_t0", GemsInFullSafe), (gain.Reason, gain.Amount));
        Assert.Equal(GemsInFullSafe, Assert.Single(opened).GemAmount);
    }

    [Fact]
    public void AFullSafeExpiresAfterADayAndLeavesOnlyItsOverflow()
    {
        SafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        MarkGemsInSafeAsSeen();
        int[] overflow = [7, 5];
        foreach (var gems in overflow)
            SafeCheats.FillSafe(gems);
        _game.RunFor(2);
        Store.Flush();
        _game.SimulateCrash();
        _game.ShiftClock(SecondsPerDay + SecondsPerMinute);

        // The player may have paid for the safe, so it stays full until the payment store has answered.
        var answer = new TaskCompletionSource<bool>();
        IAPController.PlatformPaymentStoreFactory = () => new ScriptedPaymentStore { ConnectResponse = answer.Task };
        _game.Start().RunFor(3);
        Assert.Equal(GemsInFullSafe, Safe.PiggyBankTotalGemCount);
        answer.SetResult(true);
        _game.RunFor(2);
        Assert.Equal(overflow.Sum(), Safe.PiggyBankTotalGemCount);
        Assert.Equal(0, Safe.NextLevelPiggyBankGems);
        Assert.Equal(0, Safe.PiggyBankMainLevel);
    }

    [Fact]
    public void ASafeFilledByTheOverflowOfAnExpiredSafeHasNoCountdownYet()
    {
        SafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        Assert.NotNull(HeadlessEngine.FindVisibleNode("SafePopup/Countdown"));
        SaveOverflow(GemsInFullSafe);

        // The safe expires while its popup is open, and the next safe takes the overflow.
        Device.AdvanceVirtualTime(SecondsPerDay + SecondsPerMinute);
        _game.RunFor(1);
        Assert.Equal(nameof(SafePopup), _game.PopupName);
        Assert.Equal(GemsInFullSafe, Safe.PiggyBankTotalGemCount);
        Assert.Equal(0, Safe.NextLevelPiggyBankGems);
        Assert.Null(HeadlessEngine.FindVisibleNode("SafePopup/Countdown"));

        // A full safe keeps further gems for the next safe only if the player has seen all gems in it.
        static void SaveOverflow(int gems)
        {
            MarkGemsInSafeAsSeen();
            SafeCheats.FillSafe(gems);
        }
    }

    [Fact]
    public void WithoutACountdownInTheConfigAFullSafeNeverExpires()
    {
        const int VersionWithoutCountdown = 0;
        _game.StartFakeServices().PublishFeature(SafeFeature.Version.Key, VersionWithoutCountdown);
        _game.Restart();
        FillSafeBeyondItsCapacity();
        Assert.Equal(GemsInFullSafe, Safe.PiggyBankTotalGemCount);
        // A safe that never expires saves no overflow for the next safe.
        Assert.Equal(0, Safe.NextLevelPiggyBankGems);

        GoHomeAndWaitForSafePopup();
        Assert.Null(HeadlessEngine.FindVisibleNode("SafePopup/Countdown"));
        AssertInfoPopupDoesNotMentionCountdown();
        _game.ClosePopupsUntil(() => false);
        Device.AdvanceVirtualTime(2 * SecondsPerDay);
        _game.RunFor(2);
        Assert.Equal(GemsInFullSafe, Safe.PiggyBankTotalGemCount);
        Assert.Equal(Localizer.GetText("key_orlanssafe_full"), Node.Root.GetComponentInChildren<SafeIcon>()!.StateText.Text);

        static void FillSafeBeyondItsCapacity()
        {
            const int Overflow = 12;
            foreach (var gems in new[] { GemsInFullSafe, Overflow })
            {
                SafeCheats.FillSafe(gems);
                MarkGemsInSafeAsSeen();
            }
        }

        void AssertInfoPopupDoesNotMentionCountdown()
        {
            _game.Tap("SafePopup/InfoButton");
            _game.RunFor(2);
            Assert.Equal(
                Localizer.GetText("key_feature_orlanssafe_tutorial2_version0"),
                PopupManager.FindActivePopup<SafeInfoPopup>()!.SecondStepText.Text
            );
        }
    }

    /// <summary>A safe can be full without a countdown if it was filled while the config had none.</summary>
    [Fact]
    public void AFullSafeOpensAutomaticallyAndStartsItsCountdown()
    {
        SafeCheats.FillSafe(GemsInFullSafe);
        (Safe.SeenPiggyBankInfoPopupBefore, Safe.ShowPiggyOnStart) = (true, false);
        _game.User.SavePlayerData();
        _game.Restart();
        GoHomeAndWaitForSafePopup();
        Assert.True(Safe.IsOfferCountdownStarted());
        _game.ClosePopupsUntil(() => false);
        var countdown = Icon().StateText.Text;
        Device.AdvanceVirtualTime(SecondsPerDay / 4);
        _game.RunFor(2);
        Assert.NotEqual(countdown, Icon().StateText.Text);

        static SafeIcon Icon() => Node.Root.GetComponentInChildren<SafeIcon>()!;
    }

    [Theory]
    [InlineData(GemsInFullSafe, 0)]
    [InlineData(GemsInFullSafe + 10, 10)]
    // The store took days, and the safe expired meanwhile.
    [InlineData(12, 12)]
    public void GemsAddedAfterThePurchaseStartedStayForTheNextSafe(int gemsAtDelivery, int gemsInNextSafe)
    {
        Safe.PiggyBankTotalGemCount = gemsAtDelivery;
        PackageContents orderedGems = new(GemsInFullSafe);
        SafeHandler.CurrentPackage!.OnPurchaseGranted(_game.Master.BoardEntity, new(), orderedGems);
        Assert.Equal(gemsInNextSafe, Safe.PiggyBankTotalGemCount);
        Assert.Equal(1, Safe.PiggyBankMainLevel);
    }

    [Fact]
    public void LeavingTheShopAtHomeOffersAFullSafeThatHasTheMissingGems()
    {
        const int Overflow = 7;
        OpenHomeWithoutPopups();
        LeaveShopWithMissingGems(gemsInSafe: GemsInFullSafe, price: GemsOfPlayer + GemsInFullSafe, Overflow);
        Assert.Equal(nameof(SafePopup), _game.PopupName);
        // The popup shows the gems that waited to be shown, and the overflow is kept.
        Assert.Equal(0, Safe.WaitingPiggyBankGems);
        Assert.Equal(Overflow, Safe.NextLevelPiggyBankGems);
    }

    [Fact]
    public void LeavingTheShopDoesNotOfferASafeWithTooFewGems()
    {
        OpenHomeWithoutPopups();
        LeaveShopWithMissingGems(gemsInSafe: GemsInFullSafe, price: GemsOfPlayer + GemsInFullSafe + 1);
        Assert.NotEqual(nameof(SafePopup), _game.PopupName);
    }

    [Fact]
    public void LeavingTheShopDoesNotOfferASafeThatIsNotFull()
    {
        OpenHomeWithoutPopups();
        LeaveShopWithMissingGems(gemsInSafe: GemsInFullSafe - 1, price: 20);
        Assert.NotEqual(nameof(SafePopup), _game.PopupName);
    }

    [Fact]
    public void LeavingTheShopOnTheBoardOffersNoSafe()
    {
        OpenHomeWithoutPopups();
        _game.Tap("PlayButton");
        _game.RunUntil(() => _game.ScreenName == "board" && _game.AcceptsInput);
        LeaveShopWithMissingGems(gemsInSafe: GemsInFullSafe, price: GemsOfPlayer + GemsInFullSafe);
        Assert.NotEqual(nameof(SafePopup), _game.PopupName);
    }

    /// <summary>
    /// Does what opening the safe's popup does. A full safe keeps further gems for the next safe only if the player has seen all gems in
    /// it.
    /// </summary>
    private static void MarkGemsInSafeAsSeen() => Safe.WaitingPiggyBankGems = 0;

    private void OpenHomeWithoutPopups()
    {
        SafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        _game.PressKey(Key.Escape);
        _game.ClosePopupsUntil(() => false);
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
    }

    private void LeaveShopWithMissingGems(int gemsInSafe, int price, int overflow = 7)
    {
        (Safe.PiggyBankTotalGemCount, _game.User.Gem) = (gemsInSafe, GemsOfPlayer);
        (Safe.WaitingPiggyBankGems, Safe.NextLevelPiggyBankGems) = (5, overflow);
        ShopPopup.Open(new(IsOpenedByPlayer: false, MissingGemAmount: price));
        _game.RunFor(2);
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
    }

    [Fact]
    public void ASafeCanBeBoughtOnlyWhenItHasItsMinimumOfGems()
    {
        int minimum = SafeHandler.SafeData.GetMinGemsBeforePurchase(Safe);
        SafeCheats.FillSafe(minimum - 1);
        GoHomeAndWaitForSafePopup();
        AssertBarEndsRightBeforeMarkOfMinimum();
        _game.Tap("SafePopup/PurchaseButton");
        _game.RunFor(2);
        Assert.Equal(nameof(SafePopup), _game.PopupName);
        Assert.Equal(minimum - 1, Safe.PiggyBankTotalGemCount);

        // One more gem reaches the minimum.
        SafeCheats.FillSafe(1);
        _game.RunFor(0.5f);
        _game.Tap("SafePopup/PurchaseButton");
        _game.ConfirmPurchase();
        _game.RunUntil(() => Safe.PiggyBankMainLevel == 1);

        void AssertBarEndsRightBeforeMarkOfMinimum()
        {
            var popup = PopupManager.FindActivePopup<SafePopup>()!;
            _game.RunUntil(() => !popup.GemSlider.IsAnimating());
            var mark = VisibleElement.GetScreenArea(popup.MinGemsText.Node).Center.X;
            var endOfBar = VisibleElement.GetScreenArea(popup.GemSlider.FillImage.Node).Max.X;
            Assert.InRange(mark - endOfBar, 0, 20);
        }
    }

    /// <summary>The animation plays after a character's last makeover.</summary>
    [Theory]
    [InlineData(SafeUnlockLevel, true)]
    [InlineData(SafeUnlockLevel - 1, false)]
    public void TheSafeReminderPlaysOnlyIfTheSafeIsUnlocked(int playerLevel, bool isPlayed)
    {
        _game.GoHomeAndClosePopupsUntil(() => false);
        _game.User.Level = playerLevel;
        Safe.SeenPiggyBankInfoPopupBefore = false;
        SafeHandler.Current!.ShowReminderAnimation();
        Assert.Equal(isPlayed, Node.Root.GetComponentInChildren<SafeReminderAnimation>() != null);
    }

    /// <summary>The safe's popup is one of those that open automatically on the home screen.</summary>
    private void GoHomeAndWaitForSafePopup()
    {
        Assert.True(_game.GoHomeAndClosePopupsUntil<SafePopup>());
        _game.RunFor(2);
    }
}
