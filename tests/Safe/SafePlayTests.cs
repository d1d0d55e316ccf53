/*
 * Plays the safe in a headless game of a player who returns at level 14. A test mostly puts gems
 * in with SafeCheats, comes home with MeetSafe, where the popup opens and a full safe's countdown
 * starts, and then buys, waits or crashes. xUnit makes a new instance for each case, so the
 * constructor and Dispose frame one game per case. Clock jumps of a day and a minute put the game
 * just past the deadline.
 */
using Tests.ShopTests;

namespace Tests.SafeTests;

/// <summary>The safe as a player of level 14 meets it.</summary>
public sealed class SafePlayTests : IDisposable
{
    private const double Day = 86_400;

    private readonly HeadlessGame _game = new(isDeveloper: true);

    public SafePlayTests()
    {
        HeadlessEngine.EnableFeatures("Safe");
        _game.ReturnAt(14);
    }

    /// <summary>
    /// Asks the handler at each use, since a restart may bring another entity; one kept in a local
    /// across it could show the old state.
    /// </summary>
    private static PiggyBankEntity Safe => SafeHandler.PlayerSafe;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_full_safe_is_bought_once_with_all_that_is_in_it()
    {
        SafeCheats.FillSafe(180);
        int gems = _game.User.Gem;
        MeetSafe();
        _game.Tap("SafePopup/PurchaseButton");
        // Its day ends while the store still asks her.
        Device.AdvanceVirtualTime(Day + 60);
        _game.RunFor(1);
        Assert.Equal(180, Safe.PiggyBankTotalGemCount);
        _game.ConfirmPurchase();
        _game.RunFor(0.2f);
        // The first start must find the purchase saved, although the crash came only 0.2 seconds
        // after it. The second must not grant it again, which would show as gems + 360 or as main
        // level 2.
        for (int crash = 0; crash < 2; crash++)
        {
            _game.SimulateCrash();
            _game.Start().RunFor(2);
            Assert.Equal((gems + 180, 0, 1), (_game.User.Gem, Safe.PiggyBankTotalGemCount, Safe.PiggyBankMainLevel));
        }
    }

    [Fact]
    public void A_full_safe_keeps_its_mark_when_it_has_been_seen()
    {
        MeetSafe();
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        SafeCheats.FillSafe(180);
        Safe.WaitingPiggyBankGems = 0;
        _game.RunFor(1);
        var badge = Node.Root.GetComponentInChildren<SafeIcon>()!.NotificationBadge!;
        Assert.True(badge.IsActive());
        PopupManager.Open<SafePopup>(popup => popup.Initialize());
        _game.RunFor(2);
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.True(badge.IsActive());
    }

    [Fact]
    public void Reports_name_the_safe_that_the_gems_came_from()
    {
        SafeCheats.FillSafe(180);
        MeetSafe();
        // Both listen from before the tap, so that they hear what the purchase reports;
        // Assert.Single then fails on a second report.
        var (gains, opened) = (new Heard<ReportEvents.GemsReceived>(), new Heard<ReportEvents.SafeOpened>());
        _game.Tap("SafePopup/PurchaseButton");
        _game.ConfirmPurchase();
        _game.RunFor(2);
        Assert.Equal(("orlan_safe_t0", 180), (Assert.Single(gains).Reason, gains[0].Amount));
        Assert.Equal(180, Assert.Single(opened).GemAmount);
    }

    [Fact]
    public void A_day_after_it_was_seen_full_it_is_empty_but_for_the_overflow()
    {
        SafeCheats.FillSafe(180);
        MeetSafe();
        // While gems wait to be shown, those that a full safe has no room for are lost. With the
        // count at 0, the 7 and the 5 go to NextLevelPiggyBankGems instead and become the 12 at
        // the end.
        Safe.WaitingPiggyBankGems = 0;
        SafeCheats.FillSafe(7);
        SafeCheats.FillSafe(5);
        _game.RunFor(2);
        Store.Flush();
        _game.SimulateCrash();
        _game.ShiftClock(Day + 60);
        // Until the store has answered, the safe may have been paid for.
        var answer = new TaskCompletionSource<bool>();
        // Set before the start, so that the new game gets a store whose connection stays pending
        // until SetResult. For these three seconds the 180 must stay, though the day is over.
        IAPController.PlatformStoreFactory = () => new ScriptedStore { Connection = answer.Task };
        _game.Start().RunFor(3);
        Assert.Equal(180, Safe.PiggyBankTotalGemCount);
        answer.SetResult(true);
        _game.RunFor(2);
        Assert.Equal((12, 0, 0), (Safe.PiggyBankTotalGemCount, Safe.PiggyBankMainLevel, Safe.NextLevelPiggyBankGems));
    }

    [Fact]
    public void An_overflow_that_fills_it_again_under_the_players_eyes_has_no_clock_yet()
    {
        SafeCheats.FillSafe(180);
        MeetSafe();
        Assert.NotNull(HeadlessEngine.FindVisibleNode("SafePopup/Countdown"));
        Safe.WaitingPiggyBankGems = 0;
        SafeCheats.FillSafe(180);
        Device.AdvanceVirtualTime(Day + 60);
        _game.RunFor(1);
        // The total is 180 both before and after the day ends. Only the overflow of 0 tells that
        // the first gems are gone and the second 180 have moved in.
        Assert.Equal((nameof(SafePopup), 180, 0), (_game.PopupName, Safe.PiggyBankTotalGemCount, Safe.NextLevelPiggyBankGems));
        Assert.Null(HeadlessEngine.FindVisibleNode("SafePopup/Countdown"));
    }

    /// <summary>The makers may let it wait for as long as it takes.</summary>
    [Fact]
    public void WithoutADeadlineAFullSafeWaits()
    {
        _game.StartFakeServices().PublishFeature(SafeFeature.Version.Key, 0);
        _game.Restart();
        foreach (var gems in new[] { 180, 12 })
        {
            SafeCheats.FillSafe(gems);
            Safe.WaitingPiggyBankGems = 0;
        }
        // The 12 found no room while no gems were waiting, yet the overflow is 0: without a
        // deadline it is not kept.
        Assert.Equal((180, 0), (Safe.PiggyBankTotalGemCount, Safe.NextLevelPiggyBankGems));
        MeetSafe();
        Assert.Null(HeadlessEngine.FindVisibleNode("SafePopup/Countdown"));
        _game.Tap("SafePopup/InfoButton");
        _game.RunFor(2);
        Assert.Equal(
            Localizer.GetText("key_feature_orlanssafe_tutorial2_version0"),
            PopupManager.FindActivePopup<SafeInfoPopup>()!.SavingStepText.Text
        );
        _game.ListenFor(() => false);
        Device.AdvanceVirtualTime(2 * Day);
        _game.RunFor(2);
        Assert.Equal(180, Safe.PiggyBankTotalGemCount);
        Assert.Equal(Localizer.GetText("key_orlanssafe_full"), Node.Root.GetComponentInChildren<SafeIcon>()!.StateText.Text);
    }

    /// <summary>The balance may put an end to safes that wait for as long as it takes.</summary>
    [Fact]
    public void A_full_one_that_has_no_clock_yet_opens_by_itself()
    {
        // ShowPiggyOnStart is cleared below, so new gems are no reason for the popup to open.
        // MeetSafe still finds it because the safe is full and has no countdown yet, and this
        // meeting starts one.
        SafeCheats.FillSafe(180);
        (Safe.SeenPiggyBankInfoPopupBefore, Safe.ShowPiggyOnStart) = (true, false);
        _game.User.SaveBoard();
        _game.Restart();
        MeetSafe();
        Assert.True(Safe.IsOfferCountdownStarted());
        _game.ListenFor(() => false);
        var left = Icon().StateText.Text;
        Device.AdvanceVirtualTime(Day / 4);
        _game.RunFor(2);
        Assert.NotEqual(left, Icon().StateText.Text);

        static SafeIcon Icon() => Node.Root.GetComponentInChildren<SafeIcon>()!;
    }

    [Theory]
    [InlineData(180, 0)]
    [InlineData(190, 10)]
    // The store took days, and the safe was emptied meanwhile.
    [InlineData(12, 12)]
    public void What_it_gained_before_the_order_came_goes_into_the_next_one(int gems, int left)
    {
        Safe.PiggyBankTotalGemCount = gems;
        // Grants an order of 180 gems without going through the store. 180 - 180 leaves 0 and 190
        // - 180 leaves 10, but 12 is less than was sold, so it is kept whole.
        SafeHandler.CurrentPackage!.OnGranted(_game.Master.BoardEntity, new(), new(180));
        Assert.Equal((left, 1), (Safe.PiggyBankTotalGemCount, Safe.PiggyBankMainLevel));
    }

    /// <summary>It stands at home, so it does not come to the board.</summary>
    [Theory]
    [InlineData(180, 190, true)]
    [InlineData(180, 191, false)]
    [InlineData(179, 20, false)]
    [InlineData(180, 190, false, true)]
    public void Who_leaves_the_shop_without_the_gems_is_shown_a_full_safe_that_holds_enough(
        int gems,
        int price,
        bool isOffered,
        bool isAtBoard = false
    )
    {
        SafeCheats.FillSafe(180);
        MeetSafe();
        _game.PressKey(Key.Escape);
        _game.ListenFor(() => false);
        if (isAtBoard)
            _game.Tap("PlayButton");
        _game.RunUntil(() => _game.ScreenName == (isAtBoard ? "board" : "home") && _game.AcceptsInput);
        (Safe.PiggyBankTotalGemCount, _game.User.Gem) = (gems, 10);
        (Safe.WaitingPiggyBankGems, Safe.NextLevelPiggyBankGems) = (5, 7);
        // Her 10 gems count along with the safe's: 10 + 180 reaches 190 but not 191. A safe of 179
        // would cover the price of 20, yet it is not full and so is not offered.
        ShopPopup.Open(new(IsOpenedByPlayer: false, MissingGemAmount: price));
        _game.RunFor(2);
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.Equal(isOffered, _game.PopupName == nameof(SafePopup));
        // She sees all that is in it, and what had found no room is kept.
        if (isOffered)
            Assert.Equal((0, 7), (Safe.WaitingPiggyBankGems, Safe.NextLevelPiggyBankGems));
    }

    [Fact]
    public void Too_few_gems_cannot_be_bought()
    {
        // Taken from the balance, so that the test tries both sides of the limit whatever its
        // value: one gem less buys nothing, and FillSafe(1) then makes the same tap work.
        int enough = SafeHandler.SafeData.GetMinGemsToBuy(Safe);
        SafeCheats.FillSafe(enough - 1);
        MeetSafe();
        // The bar ends right before the mark of what is enough.
        var popup = PopupManager.FindActivePopup<SafePopup>()!;
        _game.RunUntil(() => !popup.Slider.IsAnimating());
        // Measures from the right end of the fill to the middle of the text. Below 0 the fill
        // would have passed the mark.
        Assert.InRange(Seen.PlaceOf(popup.MinGemsText.Node).Center.X - Seen.PlaceOf(popup.Slider.FillImage.Node).Max.X, 0, 20);
        _game.Tap("SafePopup/PurchaseButton");
        _game.RunFor(2);
        Assert.Equal((nameof(SafePopup), enough - 1), (_game.PopupName, Safe.PiggyBankTotalGemCount));
        SafeCheats.FillSafe(1);
        _game.RunFor(0.5f);
        _game.Tap("SafePopup/PurchaseButton");
        _game.ConfirmPurchase();
        _game.RunUntil(() => Safe.PiggyBankMainLevel == 1);
    }

    /// <summary>After a friend's last makeover it reminds of what there is to save up for.</summary>
    [Theory]
    [InlineData(14, true)]
    [InlineData(13, false)]
    public void ItHopsOnlyForWhoHasIt(int level, bool hops)
    {
        _game.ComeHomeTo(() => false);
        _game.User.Level = level;
        Safe.SeenPiggyBankInfoPopupBefore = false;
        SafeHandler.Current!.ShowReminderAnimation();
        Assert.Equal(hops, Node.Root.GetComponentInChildren<SafeReminderAnimation>() != null);
    }

    /// <summary>Comes home, where the safe opens by itself among the others.</summary>
    private void MeetSafe()
    {
        // Fails here if the popup does not come, and not at some later tap. Gems must be put in
        // before this call if the popup is to show them.
        Assert.True(_game.ComeHomeTo<SafePopup>());
        _game.RunFor(2);
    }
}
