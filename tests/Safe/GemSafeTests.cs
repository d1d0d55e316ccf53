/*
 * Tests the safe in a running headless game: its popup, home icon, purchase, expiry, overflow and
 * offers after the shop. Most tests fill the safe through GemSafeCheats, go home until its popup
 * opens, and then move the clock, pay or crash the game. Opening the popup of a full safe starts
 * its countdown of a day, so tests of expiry must reach the popup before they move the clock. The
 * static properties read and write the saved safe directly, which lets a test set up a state
 * without playing to it. A sale raises the size of the next safe, while an expiry leaves it alone,
 * so the size index tells the two apart.
 */
using Tests.ShopTests;
using Tests.StartupTests;

namespace Tests.SafeTests;

/// <summary>The safe at player level 14, where it is unlocked.</summary>
public sealed class GemSafeTests : IDisposable
{
    private const double SecondsPerDay = 86_400,
        SecondsPerMinute = 60;

    private const int MinPlayerLevelForSafe = 14,
        GemsInFullSafe = 180,
        PlayerGems = 10;

    /// <summary>Each purchase makes the next safe larger.</summary>
    private const int FirstSafeSizeIndex = 0,
        SecondSafeSizeIndex = 1;

    /// <summary>
    /// The test framework creates a new instance of this class for each test case, so each case
    /// gets its own game and Dispose ends it.
    /// </summary>
    private readonly HeadlessGame _game = new(isDeveloper: true);

    public GemSafeTests()
    {
        // The feature must be on before the game starts at the level that unlocks the safe.
        HeadlessGame.EnableGameFeatures("Safe");
        _game.StartAtLevel(MinPlayerLevelForSafe);
    }

    /// <summary>
    /// The safe is looked up on each access, so a test that restarts the game reads the current one
    /// and not an object from before.
    /// </summary>
    private static PiggyBankEntity Safe => GemSafeHandler.SavedGemSafe;

    private static int GemsInSafe
    {
        get => Safe.PiggyBankTotalGemCount;
        set => Safe.PiggyBankTotalGemCount = value;
    }

    /// <summary>The gems in the safe that have not flown to its icon yet.</summary>
    private static int UnseenGemsInSafe
    {
        get => Safe.WaitingPiggyBankGems;
        set => Safe.WaitingPiggyBankGems = value;
    }

    private static int GemsForNextSafe
    {
        get => Safe.NextLevelPiggyBankGems;
        set => Safe.NextLevelPiggyBankGems = value;
    }

    private static int SafeSizeIndex => Safe.PiggyBankMainLevel;

    /// <summary>
    /// The cheat adds to what the safe already holds: after a full safe has been seen, 7 and then 5
    /// gems leave 12 for the next one.
    /// </summary>
    private static void AddGemsToSafe(int gems) => GemSafeCheats.FillSafe(gems);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ABoughtSafeIsGrantedOnceEvenIfItExpiresAndTheGameCrashes()
    {
        GemSafeCheats.FillSafe(GemsInFullSafe);
        // The balance before the purchase is the base for both later checks, so a second grant
        // would show as 180 gems too many.
        int gemsBefore = _game.User.Gem;
        GoHomeAndWaitForSafePopup();
        _game.Tap("GemSafePopup/PurchaseButton");
        // The day passes between the order and the payment, when an expiry would take away gems
        // that the player is about to pay for.
        LetSafeExpire();
        // The safe does not expire while the payment dialog is open.
        Assert.Equal(GemsInFullSafe, GemsInSafe);
        _game.ConfirmPurchase();

        // The crash comes shortly after the payment. The first restart must still end with the
        // gems granted, and the second must not grant them again.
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
            // The balance, the emptied safe and the larger size are checked together, because a
            // crash could otherwise leave only a part of the purchase saved.
            Assert.Equal(gemsBefore + GemsInFullSafe, _game.User.Gem);
            Assert.Equal(0, GemsInSafe);
            Assert.Equal(SecondSafeSizeIndex, SafeSizeIndex);
        }
    }

    [Fact]
    public void TheBadgeOfAFullSafeStaysAfterThePlayerHasOpenedItsPopup()
    {
        // Prevents the automatic popup from opening later.
        GoHomeAndWaitForSafePopup();
        CloseSafePopup();
        GemSafeCheats.FillSafe(GemsInFullSafe);
        // The icon counts only the gems that have already flown into the safe.
        MarkGemsInSafeAsSeen();
        _game.RunFor(1);
        var badge = Node.Root.GetComponentInChildren<GemSafeHomeIcon>()!.NotificationBadge!;
        Assert.True(badge.IsBadgeShown());

        // The popup is opened by hand here, since the automatic one has already been used up
        // above.
        PopupManager.Open<GemSafePopup>(popup => popup.Initialize());
        _game.RunFor(2);
        CloseSafePopup();
        Assert.True(badge.IsBadgeShown());

        void CloseSafePopup()
        {
            _game.PressKey(Key.Escape);
            _game.RunFor(2);
        }
    }

    [Fact]
    public void BuyingTheSafeReportsItsGemsAndItsSize()
    {
        GemSafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        // The recorders must exist before the purchase, or they would miss its events.
        var gemReports = new RecordedBusEvents<AnalyticsEvents.GemsReceived>();
        var safeReports = new RecordedBusEvents<AnalyticsEvents.GemSafeOpened>();
        _game.Tap("GemSafePopup/PurchaseButton");
        _game.ConfirmPurchase();
        _game.RunFor(2);

        // The reason names the size that was sold, not the larger one that the player has after
        // the purchase.
        const string ReasonWithSmallestSize = "orlan_safe_t0";
        var gemReport = Assert.Single(gemReports);
        Assert.Equal(ReasonWithSmallestSize, gemReport.Reason);
        Assert.Equal(GemsInFullSafe, gemReport.Amount);
        Assert.Equal(GemsInFullSafe, Assert.Single(safeReports).GemAmount);
    }

    [Fact]
    public void AFullSafeExpiresAfterADayAndTheNextSafeContainsOnlyTheOverflow()
    {
        const int FirstOverflow = 7,
            SecondOverflow = 5;
        GemSafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        // The countdown has started with the popup. Marking the gems as seen is still needed,
        // because a full safe with unseen gems would drop the overflow.
        MarkGemsInSafeAsSeen();
        AddGemsToSafe(FirstOverflow);
        AddGemsToSafe(SecondOverflow);
        CrashAndStayAwayForADay();

        _game.Start().RunFor(5);
        // The 180 gems of the expired safe are gone, and 7 + 5 = 12 have moved from the overflow
        // into the new safe.
        Assert.Equal(FirstOverflow + SecondOverflow, GemsInSafe);
        Assert.Equal(0, GemsForNextSafe);
        // An expired safe was not bought, so the next one keeps the first size.
        Assert.Equal(FirstSafeSizeIndex, SafeSizeIndex);
    }

    /// <summary>After a crash, only the payment store knows whether the player has paid for the safe.</summary>
    [Fact]
    public void AFullSafeDoesNotExpireBeforeThePaymentStoreAnswers()
    {
        GemSafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        CrashAndStayAwayForADay();

        var answerOfStore = new TaskCompletionSource<bool>();
        // The store must be replaced before the start. Its connection stays open until the test
        // sets the result, so the game runs with the answer still missing.
        PlatformServices.Current.PaymentStoreFactory = () => new ScriptedPaymentStore { ConnectResponse = answerOfStore.Task };
        _game.Start().RunFor(3);
        // The countdown is over by now, but the gems must stay as long as a payment could still
        // turn up.
        Assert.Equal(GemsInFullSafe, GemsInSafe);

        answerOfStore.SetResult(true);
        _game.RunFor(2);
        Assert.Equal(0, GemsInSafe);
    }

    private void CrashAndStayAwayForADay()
    {
        _game.RunFor(2);
        // The stored values are written before the crash, so that the next start finds the full
        // safe and its countdown.
        KeyValueStore.Flush();
        _game.SimulateCrash();
        // The extra minute puts the clock clearly past the end of the countdown.
        _game.ShiftClock(SecondsPerDay + SecondsPerMinute);
    }

    [Fact]
    public void ASafeFilledByTheOverflowOfAnExpiredSafeHasNoCountdownYet()
    {
        GemSafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        Assert.NotNull(HeadlessEngine.FindVisibleNode("GemSafePopup/Countdown"));
        // The overflow is as large as a full safe, so the next safe is full at once. Only then
        // does the missing countdown say something, because a safe that is not full would have
        // none anyway.
        SaveOverflow(GemsInFullSafe);

        // The safe expires while its popup is open.
        Device.AdvanceVirtualTime(SecondsPerDay + SecondsPerMinute);
        _game.RunFor(1);
        Assert.Equal(nameof(GemSafePopup), _game.PopupName);
        Assert.Equal(GemsInFullSafe, GemsInSafe);
        Assert.Equal(0, GemsForNextSafe);
        // The next countdown starts only when the popup opens again.
        Assert.Null(HeadlessEngine.FindVisibleNode("GemSafePopup/Countdown"));

        static void SaveOverflow(int gems)
        {
            // The gems must be seen first, or the full safe would not keep the overflow.
            MarkGemsInSafeAsSeen();
            AddGemsToSafe(gems);
        }
    }

    [Fact]
    public void AFullSafeNeverExpiresWithoutACountdownInTheConfig()
    {
        RestartWithSafesThatNeverExpire();
        GemSafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        _game.CloseAllPopups();
        // Two days are twice the usual countdown, so a safe that still expired would be empty by
        // now.
        Device.AdvanceVirtualTime(2 * SecondsPerDay);
        _game.RunFor(2);
        Assert.Equal(GemsInFullSafe, GemsInSafe);
        // The icon shows the text for a full safe where it would otherwise show the remaining
        // time.
        Assert.Equal(
            Localizer.GetText("key_orlanssafe_full"),
            Node.Root.GetComponentInChildren<GemSafeHomeIcon>()!.GemCountOrCountdownText.Text
        );
    }

    [Fact]
    public void WithoutACountdownInTheConfigGemsForAFullSafeAreLost()
    {
        const int Overflow = 12;
        RestartWithSafesThatNeverExpire();
        GemSafeCheats.FillSafe(GemsInFullSafe);
        // The gems are marked as seen, which would save the overflow in a safe with a countdown.
        // The missing countdown is thus the only reason for the loss.
        MarkGemsInSafeAsSeen();
        AddGemsToSafe(Overflow);
        Assert.Equal(GemsInFullSafe, GemsInSafe);
        Assert.Equal(0, GemsForNextSafe);
    }

    [Fact]
    public void ThePopupsOfAFullSafeMentionNoCountdownIfTheConfigHasNone()
    {
        RestartWithSafesThatNeverExpire();
        GemSafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        Assert.Null(HeadlessEngine.FindVisibleNode("GemSafePopup/Countdown"));

        _game.Tap("GemSafePopup/InfoButton");
        _game.RunFor(2);
        const string TextWithoutCountdown = "key_feature_orlanssafe_tutorial2_version0";
        // The info popup has a separate text for this config, so hiding the countdown in the main
        // popup is not enough.
        Assert.Equal(Localizer.GetText(TextWithoutCountdown), PopupManager.FindActivePopup<GemSafeInfoPopup>()!.SecondExplanationText.Text);
    }

    private void RestartWithSafesThatNeverExpire()
    {
        const int VersionWithoutCountdown = 0;
        // The setting is published before the restart, and the restarted game then runs with it.
        // Tests call this before they fill the safe.
        _game.StartFakeOnlineServices().PublishRemoteFeature(GemSafeFeature.FullSafeExpiryMode.Key, VersionWithoutCountdown);
        _game.Restart();
    }

    /// <summary>The safe became full while the config had no countdown.</summary>
    [Fact]
    public void AfterARestartThePopupOfAFullSafeOpensAndStartsItsCountdown()
    {
        FillSafeWithoutOpeningPopup();
        _game.Restart();
        GoHomeAndWaitForSafePopup();
        // Nothing has opened the popup before the restart, so the countdown can only have started
        // with this opening.
        Assert.True(Safe.IsOfferCountdownStarted());

        _game.CloseAllPopups();
        var countdownBefore = GetTextOfSafeIcon();
        // Six hours change the remaining time but stay well within the day, so the text changes
        // because of the countdown and not because of an expiry.
        Device.AdvanceVirtualTime(SecondsPerDay / 4);
        _game.RunFor(2);
        Assert.NotEqual(countdownBefore, GetTextOfSafeIcon());

        void FillSafeWithoutOpeningPopup()
        {
            GemSafeCheats.FillSafe(GemsInFullSafe);
            // Only the restart makes the popup due.
            Safe.SeenPiggyBankInfoPopupBefore = true;
            Safe.ShowPiggyOnStart = false;
            // The changed flags are saved, as the restart would otherwise not see them.
            _game.User.SavePlayerData();
        }

        static string GetTextOfSafeIcon() => Node.Root.GetComponentInChildren<GemSafeHomeIcon>()!.GemCountOrCountdownText.Text;
    }

    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    public void GemsAddedBetweenTheOrderAndThePaymentStayForTheNextSafe(int addedGems)
    {
        // With 10 added gems the safe holds 190. The delivery takes out the 180 that were ordered,
        // and 10 stay.
        GemsInSafe = GemsInFullSafe + addedGems;
        DeliverOrderedSafe(orderedGems: GemsInFullSafe);
        Assert.Equal(addedGems, GemsInSafe);
        Assert.Equal(SecondSafeSizeIndex, SafeSizeIndex);
    }

    [Fact]
    public void IfASafeExpiresBeforeItsPaymentTheNextSafeLosesNoGems()
    {
        // The safe holds 12 gems, fewer than the 180 ordered. Subtracting the order would take
        // gems that belong to the next safe, so they must stay as they are.
        const int GemsInNextSafe = 12;
        // The ordered safe has expired, and the next safe already contains gems.
        GemsInSafe = GemsInNextSafe;
        DeliverOrderedSafe(orderedGems: GemsInFullSafe);
        Assert.Equal(GemsInNextSafe, GemsInSafe);
        // The player has paid, so the next size is due even though the ordered safe was gone.
        Assert.Equal(SecondSafeSizeIndex, SafeSizeIndex);
    }

    /// <summary>
    /// Calls the grant directly with the ordered number of gems, without the payment dialog, so the
    /// contents of the safe can differ from the order.
    /// </summary>
    private void DeliverOrderedSafe(int orderedGems) =>
        GemSafeHandler.CurrentPackage!.OnPurchaseGranted(_game.GameRoot.PlayerSave, new(), new PackageContents(orderedGems));

    [Fact]
    public void LeavingTheShopAtHomeOffersAFullSafeThatHasTheMissingGems()
    {
        const int Overflow = 7;
        GoHomeWithFullSafeAndClosePopups();
        // The player has 10 gems and needs 190, so the 180 in the safe are exactly enough.
        OpenAndCloseShopForMissingGems(gemsInSafe: GemsInFullSafe, neededGems: PlayerGems + GemsInFullSafe, gemsForNextSafe: Overflow);
        Assert.Equal(nameof(GemSafePopup), _game.PopupName);
        // The popup shows all gems, so none fly into the safe any more.
        Assert.Equal(0, UnseenGemsInSafe);
        Assert.Equal(Overflow, GemsForNextSafe);
    }

    [Fact]
    public void LeavingTheShopDoesNotOfferASafeWithTooFewGems()
    {
        GoHomeWithFullSafeAndClosePopups();
        // One gem more is needed than the player and the safe have together, 191 against 190.
        OpenAndCloseShopForMissingGems(gemsInSafe: GemsInFullSafe, neededGems: PlayerGems + GemsInFullSafe + 1);
        Assert.NotEqual(nameof(GemSafePopup), _game.PopupName);
    }

    [Fact]
    public void LeavingTheShopDoesNotOfferASafeThatIsNotFull()
    {
        GoHomeWithFullSafeAndClosePopups();
        // The 179 gems would easily cover the 10 that are missing, so only the safe not being full
        // prevents the offer.
        OpenAndCloseShopForMissingGems(gemsInSafe: GemsInFullSafe - 1, neededGems: PlayerGems + 10);
        Assert.NotEqual(nameof(GemSafePopup), _game.PopupName);
    }

    [Fact]
    public void LeavingTheShopOnTheBoardOffersNoSafe()
    {
        GoHomeWithFullSafeAndClosePopups();
        _game.Tap("PlayButton");
        _game.RunUntil(() => _game.ScreenName == "board" && _game.AcceptsInput);
        // The numbers are those of the successful offer at home, so the board is what makes the
        // difference.
        OpenAndCloseShopForMissingGems(gemsInSafe: GemsInFullSafe, neededGems: PlayerGems + GemsInFullSafe);
        Assert.NotEqual(nameof(GemSafePopup), _game.PopupName);
    }

    /// <summary>A full safe keeps further gems only if the player has seen all gems in it.</summary>
    private static void MarkGemsInSafeAsSeen() => UnseenGemsInSafe = 0;

    /// <summary>
    /// Uses up the automatic popup first. A safe popup that a test sees later must then come from
    /// leaving the shop.
    /// </summary>
    private void GoHomeWithFullSafeAndClosePopups()
    {
        GemSafeCheats.FillSafe(GemsInFullSafe);
        GoHomeAndWaitForSafePopup();
        _game.PressKey(Key.Escape);
        _game.CloseAllPopups();
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
    }

    /// <summary>
    /// Sets the balance and the safe to known values just before the shop opens, then leaves the
    /// shop with Escape. The 5 unseen gems let a test check that the offer clears them.
    /// </summary>
    private void OpenAndCloseShopForMissingGems(int gemsInSafe, int neededGems, int gemsForNextSafe = 7)
    {
        (GemsInSafe, _game.User.Gem) = (gemsInSafe, PlayerGems);
        (UnseenGemsInSafe, GemsForNextSafe) = (5, gemsForNextSafe);
        ShopPopup.Open(new(IsOpenedByPlayer: false, RequiredGems: neededGems));
        _game.RunFor(2);
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
    }

    [Fact]
    public void ASafeCanBeBoughtOnlyWhenItHasItsMinimumOfGems()
    {
        // The minimum is taken from the rules of the game, so the test follows a change of the
        // config.
        int minimum = GemSafeHandler.GemSafeRules.GetMinGemsToSellSafe(Safe);
        AddGemsToSafe(minimum - 1);
        GoHomeAndWaitForSafePopup();
        _game.Tap("GemSafePopup/PurchaseButton");
        _game.RunFor(2);
        // Below the minimum, the button must start no purchase: the popup stays open and the gems
        // are unchanged.
        Assert.Equal(nameof(GemSafePopup), _game.PopupName);
        Assert.Equal(minimum - 1, GemsInSafe);

        // The last gem arrives while the popup is open. The short run gives the popup time to
        // react before the second tap.
        AddGemsToSafe(1);
        _game.RunFor(0.5f);
        _game.Tap("GemSafePopup/PurchaseButton");
        _game.ConfirmPurchase();
        // The size index rises only when the purchase has been granted, so this wait is the final
        // check.
        _game.RunUntil(() => SafeSizeIndex == SecondSafeSizeIndex);
    }

    [Fact]
    public void TheProgressBarEndsRightBeforeTheMinimumIfOneGemIsMissingToBuyTheSafe()
    {
        AddGemsToSafe(GemSafeHandler.GemSafeRules.GetMinGemsToSellSafe(Safe) - 1);
        GoHomeAndWaitForSafePopup();
        var popup = PopupManager.FindActivePopup<GemSafePopup>()!;
        // The bar moves to its value, and measuring it earlier would give a position on the way.
        _game.RunUntil(() => !popup.GemSlider.IsAnimating());
        var mark = VisibleElement.GetScreenArea(popup.MinGemsText.Node).Center.X;
        var endOfBar = VisibleElement.GetScreenArea(popup.GemSlider.FillImage.Node).Max.X;
        const int MaxPixelsBetween = 20;
        // A negative distance would mean that the bar has passed the mark although a gem is
        // missing. More than 20 pixels would look like a larger gap than one gem.
        Assert.InRange(mark - endOfBar, 0, MaxPixelsBetween);
    }

    /// <summary>This animation usually follows a makeover.</summary>
    [Theory]
    [InlineData(MinPlayerLevelForSafe, true)]
    [InlineData(MinPlayerLevelForSafe - 1, false)]
    public void TheSafeReminderPlaysOnlyIfTheSafeIsUnlocked(int playerLevel, bool isPlayed)
    {
        // Popups are closed and the level is set only afterwards, so both cases start from the
        // same home screen.
        _game.GoHomeAndCloseAllPopups();
        _game.User.Level = playerLevel;
        // Players who have seen the safe before have it at any level.
        Safe.SeenPiggyBankInfoPopupBefore = false;
        GemSafeHandler.Current!.RemindPlayerOfSafe();
        Assert.Equal(isPlayed, Node.Root.GetComponentInChildren<GemSafeReminderAnimation>() != null);
    }

    private void GoHomeAndWaitForSafePopup()
    {
        // The assertion stops a test here if the popup does not come, before later steps fail for
        // a less clear reason.
        Assert.True(_game.GoHomeAndClosePopupsUntil<GemSafePopup>());
        _game.RunFor(2);
    }
}
