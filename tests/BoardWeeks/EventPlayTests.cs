/*
 * Plays the garden event through a headless game and checks what it shows, pays and leaves behind,
 * from the first invitation to the farewell. Each test builds its own EventPlay, which starts at
 * home with the event running, and moves on with Enter, Deliver, TakeChest, Leave and GoHome, or
 * with single taps. Effects arrive as frames pass, so actions are followed by RunFor or RunUntil
 * before anything is asserted. The event's state is in game.Record and the player's own in
 * game.User; many tests compare both to see who gained or paid. Record is looked up anew at each
 * access, so it can still be used after a restart or a simulated crash.
 */
using Newtonsoft.Json.Linq;
using Tests.PopupsTests;
using Tests.TasksTests;

namespace Tests.BoardWeeksTests;

public class EventPlayTests
{
    /// <summary>
    /// Counted in seconds, 86,400 of them, as Restart, ShiftClock and MinimizeFor expect. The saved
    /// times of the event are in milliseconds, which is why sums with them multiply or divide by
    /// 1000.
    /// </summary>
    private const int Day = EventPlay.Day;

    [Fact]
    public void A_young_player_sees_nothing_of_the_event()
    {
        // Level 5 is the only difference from the default set-up at level 9, in which the icon and
        // the invitation do appear.
        using var game = new EventPlay(level: 5);
        Assert.False(EventPlay.ShowsIcon);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void NothingOfHomeComesOverTheGarden()
    {
        using var game = new EventPlay();
        game.Enter();
        var isTold = false;
        // Offers its news until it has been told, then returns null so that it is not offered a
        // second time.
        Teller.Add(() => isTold ? null : new(PopupPriority.News, () => Tell("news")));
        NextPopup.Look();
        game.RunFor(2);
        Assert.Equal("none", game.PopupName);
        // The counterpart to the silent news: a popup asked for through OpenWhenIdle does open
        // over the event's board. So the check before it shows that news is held back, not that
        // popups are blocked altogether.
        PopupManager.OpenWhenIdle<NoticePopup>(() => Tell("hers"));
        game.RunFor(1);
        Assert.Equal("hers", PopupManager.FindActivePopup()?.GetReportedName());
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Leave();
        // The news was only postponed. It is still on offer and comes up once the player is home.
        Assert.True(game.ComeHomeTo(() => PopupManager.FindActivePopup()?.GetReportedName() == "news"));

        void Tell(string name)
        {
            // Only the news marks itself as told. The popup named "hers" leaves the flag false, so
            // the news remains due for the way home.
            isTold = name == "news";
            PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);
        }
    }

    /// <summary>Nothing of hers is lost, and the day after she can try again.</summary>
    [Fact]
    public void ABoardThatCannotBeLaidOutCostsADayOfTheEventAndNotTheGame()
    {
        using var game = new EventPlay { ExpectedErrorText = "" };
        // Without its tasks the week cannot be laid out, which makes the board fail while it
        // loads, after the player has already pressed Play.
        game.Master.MasterFeatureHandler.BoardWeekHandler.CurrentWeek!.Tasks = null!;
        if (game.PopupName == "none")
            game.Tap(EventPlay.Icon);
        game.RunFor(1);
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunUntil(() => game.ExpectedErrors.Count > 0);

        // No input is given here: the game has to find its own way from the failed load back to a
        // working main board.
        game.RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: false, IsInitialized: true } && game.AcceptsInput);
        game.GoHome();
        Assert.False(MasterController.Instance.LoadingScreenController.LoadingScreenParent.Active);
        // For the rest of this day the event is withdrawn, so the player is not led into the same
        // failure again.
        Assert.False(EventPlay.ShowsIcon);

        game.ShiftClock(EventPlay.Day);
        game.GoHome();
        // Enter is itself the check, since its waits end only on an initialised event board whose
        // progress popup has been shown.
        game.Enter();
    }

    [Fact]
    public void ACellThatTheFirstBoardLacksIsFree()
    {
        using var game = new EventPlay();
        // Has to happen before the first visit, because that is when the record takes its cells
        // from the week's initial positions.
        game.Master.MasterFeatureHandler.BoardWeekHandler.CurrentWeek!.InitialPositionData.RemoveAt(0);
        game.Enter();
        // The cell without a configured entry is expected at the end of the record's positions,
        // present but with no item.
        Assert.Null(game.Record.Positions[^1].Item);
    }

    [Fact]
    public void WhatLiesBeyondASmallerBoardIsWon()
    {
        using var game = new EventPlay();
        game.Enter();
        // With rows counted from zero, the index RowCount is the first one past the board's last
        // row.
        var place = new Coordinate(0, game.Board.BoardData.RowCount);
        // A bubble has its price, and older records have such an item in every empty cell.
        ItemEntity[] beyond =
        [
            new(),
            ItemEntityFactory.Create(new(10101, 4), "", place),
            ItemEntityFactory.Create(new(10101, 5), "", place),
        ];
        // Of the three entries only the last, 10101_5, may be won. The first is an item without
        // content, and this one is still in its bubble and so not yet the player's.
        beyond[1].IsBubbled = true;
        foreach (var item in beyond)
            game.Record.Positions.Add(new(place, new CellEntity(place), item));
        var before = game.Record.ActiveRewards.ConvertAll(won => $"{won.SetID}_{won.Level}");
        game.GoHome();
        // The second visit shows that the item is moved and not copied: if it stayed among the
        // positions, 10101_5 would be listed twice.
        for (var visit = 1; visit <= 2; visit++)
        {
            game.Enter();
            Assert.Equal([.. before, "10101_5"], game.Record.ActiveRewards.ConvertAll(won => $"{won.SetID}_{won.Level}"));
            game.GoHome();
        }
    }

    [Fact]
    public void WhoCannotGoInYetIsToldOnceWhatIsMissing()
    {
        using var game = new EventPlay();
        var events = game.Master.MasterFeatureHandler.BoardWeekHandler;
        var week = events.CurrentWeek!;
        Expect("The garden party has begun!", "Play");
        // Changed while the invitation is open. The popup has to follow by itself: its text now
        // names the missing level, and its button turns from Play to OK.
        week.EventLevel = 12;
        Expect("Reach level 12 to join the garden party!", "OK");
        // The player still cannot go in, yet no further popup is due, so the same obstacle is not
        // announced again.
        Assert.Null(events.GetDuePopup());
        (week.EventLevel, week.EventStartUnix) = (9, DateUtils.GetCurrentMilliseconds() + 60_000);
        // The level is back at 9 and the start lies 60,000 ms ahead, so the closed gate is now the
        // only obstacle left to report.
        Expect("The gate opens soon!", "OK");
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunFor(1);
        Assert.Equal(("home", "none"), (game.ScreenName, game.PopupName));

        // Waits a second for the open popup to refresh, then checks text and button together. The
        // info button belongs to the playable state and must be hidden in the others.
        void Expect(string news, string button)
        {
            game.RunFor(1);
            var popup = PopupManager.FindActivePopup<BoardWeekPopup>()!;
            Assert.Contains(news, popup.EventDescription.Text);
            Assert.Equal((button, button == "Play"), (popup.PlayText.Text, popup.InfoButton.Node.Active));
        }
    }

    [Fact]
    public void The_invitation_comes_once_a_week_and_the_explanation_leads_back_to_it()
    {
        using var game = new EventPlay();
        Assert.Equal(
            ["40", "300", "x2", ""],
            PopupManager
                .FindActivePopup<BoardWeekPopup>()!
                .RewardParent.GetComponentsInChildren<RewardView>()
                .Select(prize => prize.AmountText.Text)
        );
        game.Tap("InfoButton");
        game.RunFor(1.5f);
        Assert.Equal(nameof(BoardWeekInfoPopup), game.PopupName);
        // Closes only the explanation. The invitation must still lie beneath it, or the tap on its
        // close button that follows would find nothing.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("BoardWeekPopup/CloseButton");
        // The three restarts add up to seven days and an hour. The player came one day after the
        // start of a seven-day week, so the first two stay within that week and must be silent,
        // while the last lands in the next one.
        game.Restart(3600);
        game.GoHome();
        Assert.Equal("none", game.PopupName);
        Assert.True(EventPlay.ShowsIcon);
        game.Restart(Day);
        game.GoHome();
        Assert.Equal("none", game.PopupName);
        game.Restart(6 * Day);
        game.GoHome();
        Assert.Equal(nameof(BoardWeekPopup), game.PopupName);
    }

    /// <summary>The farewell of the old week comes first, however the new one begins.</summary>
    [Theory]
    [InlineData("minimised")]
    [InlineData("closed")]
    public void The_week_turns_and_whoever_took_part_hears_farewell_and_invitation(string meanwhile)
    {
        using var game = new EventPlay();
        game.Enter();
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        // Kept from the old week, because the record is given its new start once the week has
        // turned.
        var start = game.Record.EventStartUnix;
        // Both ways let the same seven days pass. A restart loads the game anew, while minimising
        // keeps it in memory, where the change of week has to be noticed on return.
        if (meanwhile == "closed")
            game.Restart(7 * Day);
        else
            game.MinimizeFor(7 * Day);
        game.GoHome();
        Assert.EndsWith("_finish", PopupManager.FindActivePopup()!.GetReportedName());
        game.PressKey(Key.Escape);
        game.ListenFor(() => game.PopupName == nameof(BoardWeekPopup));
        Assert.Equal("BoardEvent10100", PopupManager.FindActivePopup()?.GetReportedName());
        // The new start lies exactly one week after the old: 7000 times 86,400 is 604,800,000 ms.
        // It does not depend on when the player came back.
        Assert.Equal(start + 7000L * Day, game.Record.EventStartUnix);
        game.Enter();
        Assert.Equal(1, game.Record.Step);
    }

    [Fact]
    public void A_clip_on_the_events_board_pays_the_events_energy()
    {
        using var game = new EventPlay(developer: true);
        game.Enter();
        var (own, players) = (game.Record.SpecialEnergy, game.User.Energy);
        game.Tap("EnergyPanel");
        game.RunFor(1);
        game.Tap("AdRefillButton");
        // Lets the clip play to its end and adds four seconds for the reward to be paid and to
        // reach the counter.
        game.RunFor(AdClip.DurationSeconds + 4);
        Assert.Equal((own + 30, players), (game.Record.SpecialEnergy, game.User.Energy));
        Assert.Equal($"{own + 30}", TopBarController.CurrentTopBar!.EnergyText.Text);

        // For gems it gets dearer there, and nowhere else.
        game.User.Gem = 500;
        game.Tap("EnergyPanel");
        game.RunFor(1);
        game.Tap("GemRefillButton");
        game.RunFor(4);
        // Each side keeps its own price step. Buying with gems here raises the event's from 0 to 1
        // and leaves the player's at 0, although the gems are the player's.
        Assert.Equal((1, 0), (game.Record.CurrentEnergyPriceIndex, game.User.CurrentEnergyPriceIndex));
        Assert.True(game.Record.SpecialEnergy > own + 30 && game.User.Energy == players && game.User.Gem < 500);
    }

    [Fact]
    public void Things_of_an_old_event_record_get_the_history_they_lack()
    {
        using var game = new EventPlay();
        game.Enter();
        // Strips the history in the record while the board is open. The visit that follows builds
        // the board from these entries again and has to fill in what is missing; cells without an
        // item are passed over.
        foreach (var saved in game.Record.Positions)
            saved.Item?.RewardHistoryEntity = null;
        game.GoHome();
        game.Enter();
        Assert.All(game.Board.Items, item => Assert.NotNull(item.Entity.RewardHistoryEntity));
    }

    [Fact]
    public void The_board_and_its_energy_are_the_events_own_and_outlast_a_restart()
    {
        using var game = new EventPlay();
        // Written down as text before the event is entered, so that the main board can be compared
        // item by item after the restart further down.
        var mainBoard = game.Board.Items.Select(item => $"{item.Entity}").ToList();
        game.User.AddWonItem(12, 3, "test");
        game.Enter();
        Assert.Contains(game.User.ActiveRewards, reward => reward is { SetID: 12, Level: 3 });
        var words = Localizer.Instance;
        Assert.All(game.Board.BoardData.GetAllItemSets(), set =>
            Assert.DoesNotContain("", set.Items.Select(words.GetItemName).Append(words.GetItemSetName(set)))
        );
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        game.RunFor(1);
        var levels = CurrentGame.Features!.BoardWeekHandler.CurrentWeek!.Levels.LevelItems;
        // The last level is the grand prize above the others.
        Assert.Equal(new string('?', levels.Count - 2) + "1", Ladder());
        var ladder = PopupManager.FindActivePopup<BoardWeekProgressPopup>()!;
        Assert.Equal($"{levels.Count}", ladder.GrandPrizeLevelText.Text);
        // The player arrives a day into the seven-day week, so roughly six days remain; the time
        // already played decides whether 5 or 6 is shown.
        Assert.Matches("^[56]d", ladder.Countdown.CountdownText.Text);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        // Moves the record to the third level directly. The ladder lists the highest level first:
        // with 8 levels it has 7 rows, which read "??????1" at the first level and must now read
        // "????3++".
        game.Record.Step = 3;
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        game.RunFor(1);
        Assert.Equal(new string('?', levels.Count - 4) + "3++", Ladder());
        game.PressKey(Key.Escape);
        // Back to the first level, so that the rest of the test plays on the board as it was laid
        // out.
        game.Record.Step = 1;
        game.RunFor(1);
        Assert.NotEmpty(new RelatedItemsFinder(game.Board).FindProductsOrSources(new(10102, 1)));
        game.Drag("2,3", "3,3");
        game.RunFor(1);
        // While the energy is full no time counts towards the next.
        game.ShiftClock(300);
        // Eight taps of half a second take four seconds of play, and the sixth is preceded by a
        // jump of 60 seconds. The wait checked below must therefore have shrunk by 60 to 68
        // seconds. The 300 seconds that passed while the energy was full must not show in it.
        for (var i = 0; i < 8; i++)
        {
            // Afterwards it does, whatever she spends meanwhile.
            if (i == 5)
                game.ShiftClock(60);
            game.Tap("3,3");
            game.RunFor(0.5f);
        }
        var (energy, items) = (game.Record.SpecialEnergy, game.Board.Items.Select(item => $"{item.Entity}").ToList());
        Assert.InRange(energy, 92, 94);
        Assert.Equal(100, game.User.Energy);
        var wait = CurrentGame.Features!.BoardWeekHandler.CurrentWeek!.GetEnergyRefillIntervalMs();
        Assert.InRange(game.Record.NextEnergyUpdatesAt - DateUtils.GetCurrentMilliseconds(), wait - 68_000, wait - 60_000);

        // Taken before the restart, since the lists of items the player has met have to come
        // through the change of balance unaltered, in their order too.
        var known = Known();
        Assert.Contains(known, item => item.SetID == 10102);
        // The next start brings a new balance, which forgets only what the game no longer has.
        game.User.BalanceTestEntity = new() { SavedGroup = -1 };
        // The restart reads the save, so the new test group and the board have to be written
        // first.
        game.User.SaveBoard();
        // Three refill intervals and 10 seconds. About a minute of the running interval was
        // already used up, so the third refill has fallen due and the fourth has not, which gives
        // the three extra energy expected below.
        game.Restart(3 * CurrentGame.Features!.BoardWeekHandler.CurrentWeek!.GetEnergyRefillIntervalMs() / 1000 + 10);
        Assert.Equal(known, Known());
        Assert.Equal(mainBoard, game.Board.Items.Select(item => $"{item.Entity}"));
        game.GoHome();
        game.Enter();
        Assert.Equal(items, game.Board.Items.Select(item => $"{item.Entity}"));
        Assert.Equal(energy + 3, game.Record.SpecialEnergy);
        Assert.Equal($"{energy + 3}", TopBarController.CurrentTopBar!.EnergyText.Text);
        // One entry before the restart and one after it: the count is kept in the save too.
        Assert.Equal(2, game.Record.GetEventEntryCount());

        // Joins three lists of the main board's entity. Items met on the event's board are
        // expected among them, so this knowledge belongs to the player and not to the event.
        List<ItemInfo> Known()
        {
            var player = game.Master.BoardEntity;
            return [.. player.SeenItemList, .. player.RewardClaimableItemList, .. player.SeenElseWhereItemList];
        }

        // Writes one sign for each row: a question mark if locked, a plus if completed with the
        // rail in its completed colour, the level's number if its progress bar shows. An
        // exclamation mark stands for a row in none of these states and so spoils the comparison.
        static string Ladder() =>
            string.Concat(
                Node.Root.GetComponentsInChildren<BoardWeekLevelRow>()
                    .Select(level =>
                        level.LockImage.Active ? "?"
                        : level.CheckMarkImage.Active && level.Rail.Color == level.CompletedRailColor ? "+"
                        : level.ProgressBar.Node.Active ? level.LevelText.Text
                        : "!"
                    )
            );
    }

    [Fact]
    public void TheLadderTellsWhatHerLevelTookAsItBegan()
    {
        using var game = new EventPlay();
        game.Enter();
        // By now the configuration asks for less.
        game.Record.BegunStepXP = 99;
        // The changed requirement has to survive the save and the next start; the ladder may not
        // fall back on the configured value.
        game.Restart();
        game.GoHome();
        game.Enter();
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        game.RunFor(1);
        // Single also demands that exactly one row shows a progress bar, the one of the level
        // being played.
        Assert.Equal(99, Node.Root.GetComponentsInChildren<BoardWeekLevelRow>().Single(row => row.ProgressBar.Node.Active).ProgressBar.Max);
    }

    /// <summary>The pupil is told no more of what is over.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnInvitationThatOutlivesItsWeekSaysFarewell(bool lessons)
    {
        using var game = new EventPlay(lessons: lessons);
        // With lessons the test stops at step 132, after the icon was tapped, so the week ends in
        // the middle of the lesson. Without them the invitation has opened by itself.
        if (lessons)
        {
            game.RunUntil(() => (int)TutorialController.Instance.ActiveTutorialStepId == 131 && game.AcceptsInput);
            game.RunFor(1);
            game.Tap(EventPlay.Icon);
            game.RunUntil(() => (int)TutorialController.Instance.ActiveTutorialStepId == 132 && game.AcceptsInput);
        }
        var popup = PopupManager.FindActivePopup<BoardWeekPopup>()!;
        Assert.Equal(Localizer.GetText("key_play"), popup.PlayText.Text);
        // The division drops the fraction of a second, and the added second makes up for it. With
        // 4,500 ms left the clock moves by 4 + 1 = 5 seconds, just past the end.
        game.ShiftClock((game.Record.EventEndUnix - DateUtils.GetCurrentMilliseconds()) / 1000 + 1);
        game.RunFor(1);
        Assert.EndsWith("_finish", popup.GetReportedName());
        Assert.Equal(Localizer.GetText("key_ok"), popup.PlayText.Text);
        // Nothing of the invitation is left.
        Assert.DoesNotContain(
            (Node[])[popup.GrandPrizeParent, popup.EventDescription.Node, popup.Countdown.Node, popup.InfoButton.Node],
            part => part.Active
        );
        Assert.False(TutorialController.Instance.HasActiveStep());
        // For a pupil all three steps count as done, though the last was never reached, so the
        // lesson does not start again for a week that is over. Without lessons none of them is
        // marked.
        Assert.All([131, 132, 133], step => Assert.Equal(lessons, game.Master.BoardEntity.IsTutorialStepCompleted(step)));
        // The same button that led to the board now only closes the farewell; the player has to
        // remain on the home screen.
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunFor(1.5f);
        Assert.True(game.ScreenName == "home" && !game.Board.IsEventBoard && game.AcceptsInput);
    }

    [Fact]
    public void The_first_invitation_is_a_lesson_that_leads_from_the_icon_to_the_board()
    {
        using var game = new EventPlay(lessons: true);
        foreach (var (step, button) in new[] { (131, EventPlay.Icon), (132, "InfoButton"), (133, "BoardWeekPopup/PlayButton") })
        {
            // The tap must wait until its own step is active and input is accepted, or it would
            // come before the lesson has moved on.
            game.RunUntil(
                () => (int)TutorialController.Instance.ActiveTutorialStepId == step && game.AcceptsInput,
                description: $"step {step}"
            );
            game.RunFor(1);
            game.Tap(button);
            game.RunFor(2);
            // Step 132 opens the explanation, which has to be closed before the Play button of
            // step 133 can be reached.
            if (game.PopupName == nameof(BoardWeekInfoPopup))
                game.Tap("BoardWeekInfoPopup/CloseButton");
        }
        game.RunUntil(() => game.PopupName == nameof(BoardWeekProgressPopup));
        Assert.All([131, 132, 133], step => Assert.True(game.Master.BoardEntity.IsTutorialStepCompleted(step)));
    }

    [Fact]
    public void One_tap_closes_the_first_ladder_also_while_it_still_rolls()
    {
        using var game = new EventPlay();
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunUntil(() => game.PopupName == nameof(BoardWeekProgressPopup));
        // After 1.8 seconds the ladder is open but not yet marked as shown. That is the moment
        // under test: a single tap now must both close the popup and set the mark, which
        // EventPlay.Enter also waits for.
        game.RunFor(1.8f);
        Assert.False(game.Record.IsProgressPopupShown);
        game.Tap("BoardWeekProgressPopup/CloseButton");
        game.RunFor(1.5f);
        Assert.Equal(("none", true), (game.PopupName, game.Record.IsProgressPopupShown));
    }

    [Fact]
    public void A_lesson_broken_off_halfway_begins_again_at_the_icon()
    {
        using var game = new EventPlay(lessons: true);
        Await(131);
        game.RunFor(1);
        game.Tap(EventPlay.Icon);
        Await(132);
        // Leaves the game between the second and third step. The step reached is not resumed; the
        // wait for 131 below requires the lesson to start over.
        game.Restart(Day);
        game.GoHome();
        Await(131);

        void Await(int step) =>
            game.RunUntil(() => (int)TutorialController.Instance.ActiveTutorialStepId == step, description: $"step {step}");
    }

    [Fact]
    public void The_offer_fills_the_events_energy_and_sells_out()
    {
        using var game = new EventPlay(developer: true);
        game.Enter();
        // Both listeners are set up before the first purchase, since their entries are compared in
        // order after the loop.
        var sold = new Heard<ReportEvents.PurchaseFinished>();
        var shown = new Heard<ReportEvents.PopupStatusChanged>();
        // The first pack is bought through the offer's own button. For the second the shop is
        // opened and left again, which makes the offer appear by itself. The reasons reported for
        // popup and purchase must tell these two ways apart.
        for (var pack = 0; pack < 2; pack++)
        {
            // Who leaves the shop without a purchase is reminded of it.
            game.Tap(pack == 0 ? "BoardWeekOfferButton/Button" : "ShopButton");
            game.RunFor(2);
            if (pack == 1)
                game.PressKey(Key.Escape);
            game.RunUntil(() => game.PopupName == nameof(BoardWeekOfferPopup) && game.AcceptsInput);
            // Counts down from two: 2 packs left on the first round and 1 on the second.
            Assert.Contains($"{2 - pack}", PopupManager.FindActivePopup<BoardWeekOfferPopup>()!.PacksLeftText.Text);
            game.Tap("PurchaseButton");
            game.ConfirmPurchase();
            game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
            game.RunFor(1);
            game.PressKey(Key.Escape);
            game.RunFor(5);
        }
        Assert.Equal(["BoardEventData10100_offer", "BoardEventData10100_shop_icon"], sold.Select(purchase => purchase.Reason));
        Assert.Equal(
            ["click_gameplay", "auto_gameplay"],
            shown.Where(screen => !screen.IsClosed && screen.Name.StartsWith("board_event_offer")).Select(screen => screen.Reason)
        );
        Assert.Equal((700, 100), (game.Record.SpecialEnergy, game.User.Energy));
        Assert.Equal("700", TopBarController.CurrentTopBar!.EnergyText.Text);
        // With both packs sold the button has to go as well, not only the offer behind it.
        Assert.Null(HeadlessEngine.FindVisibleNode("BoardWeekOfferButton/Button"));
    }

    [Fact]
    public void ThePackForWhoHasRunOutHoldsTheEventsEnergyThere()
    {
        using var game = new EventPlay(developer: true);
        game.Master.BoardEntity.GetShopEntity().DisableStarterPack();
        game.Enter();
        // Emptied so that the popup offers the pack for those who have run out. Starting from zero
        // also means that the final energy must equal the pack's contents exactly.
        game.Record.SpecialEnergy = 0;
        game.Tap("EnergyPanel");
        game.RunFor(2);
        var pack = PopupManager.FindActivePopup<EnergyPopup>()!.EnergyPack;
        Assert.Contains(pack.RewardsParent!.GetComponentsInChildren<Picture>(), picture =>
            picture.Sprite?.Name.Contains("events/garden") == true
        );
        game.TapOn(pack.PurchaseButton!.Node);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(5);
        // Read from the package's configuration, so the test follows a change of the amount. The
        // player's own 100 must stay as it was.
        var energy = IAPController.GetPackagesConfig().GetOutOfEnergyPackage()!.Contents.Energy;
        Assert.Equal((energy, 100, "none"), (game.Record.SpecialEnergy, game.User.Energy, game.PopupName));
    }

    [Fact]
    public void The_offer_goes_with_its_event_under_the_eyes_of_who_stays_on_the_board()
    {
        using var game = new EventPlay(developer: true);
        game.Enter();
        Assert.NotNull(HeadlessEngine.FindVisibleNode("BoardWeekOfferButton/Button"));
        // Goes five seconds past the end without leaving the board, so the button has to disappear
        // while the player is looking at it.
        game.ShiftClock((game.Record.EventEndUnix - DateUtils.GetCurrentMilliseconds()) / 1000 + 5);
        game.RunFor(2);
        Assert.Null(HeadlessEngine.FindVisibleNode("BoardWeekOfferButton/Button"));
        Assert.False(BoardWeekOfferPopup.TryOpen(isUserClick: false));
    }

    /// <summary>Nobody pays for what leaves with an event that is over.</summary>
    [Theory]
    [InlineData(nameof(BoardWeekOfferPopup))]
    [InlineData(nameof(PackageOfferPopup))]
    [InlineData(nameof(EnergyPopup))]
    public void WhatIsSoldForMoneyOnTheEventsBoardGoesWithTheEvent(string popup)
    {
        using var game = new EventPlay(developer: true);
        game.Master.BoardEntity.GetShopEntity().DisableStarterPack();
        game.Enter();
        Open();
        // Makes sure that the popup really was open with something for sale, as otherwise the
        // checks after the event's end would prove nothing.
        Assert.Equal((popup, true), (game.PopupName, IsForSale()));
        game.ShiftClock((game.Record.EventEndUnix - DateUtils.GetCurrentMilliseconds()) / 1000 + 5);
        game.RunFor(2);
        Assert.Equal("none", game.PopupName);
        Assert.False(PackageOfferPopup.TryOpenInventorySlotOffer(isAfterShop: false));
        // Tries the same way in once more after the end. Only the absence of a package is
        // asserted, so a popup may still open as long as it sells nothing for money.
        Open();
        Assert.False(IsForSale());

        void Open()
        {
            if (popup == nameof(EnergyPopup))
                EnergyPopup.Open();
            else if (popup == nameof(PackageOfferPopup))
                PopupManager.Open<PackageOfferPopup>(
                    offer => offer.Initialize(IAPController.GetPackagesConfig().GetInventorySlotPackage()!),
                    isAutomatic: true
                );
            else
                BoardWeekOfferPopup.TryOpen(isUserClick: true);
            game.RunFor(2);
        }

        // Counts the package views that are active in the whole scene, whichever popup holds them.
        static bool IsForSale() => Node.Root.GetComponentsInChildren<PackageView>(activeOnly: true).Count > 0;
    }

    [Fact]
    public void What_is_bought_on_the_events_board_and_belongs_there_stays_there()
    {
        using var game = new EventPlay(developer: true);
        game.Enter();
        int before = Won();
        // Adds a package of its own that combines energy with an item of the event. It is the last
        // in the list, which is how the purchase below finds it.
        IAPController
            .GetPackagesConfig()
            .Packages.Add(
                new ShopTieredPackage
                {
                    ID = 900,
                    SerializedAndroidPackageID = "seeds",
                    Name = "key_event_hamper",
                    EnergyAmount = 20,
                    BundleItemsExtra =
                    [
                        new()
                        {
                            SetID = 10102,
                            LevelID = 3,
                            Amount = 2,
                        },
                    ],
                }
            );
        int energy = game.Record.SpecialEnergy;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().Packages[^1]);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(5);
        Assert.Equal((before + 2, energy + 20, 100), (Won(), game.Record.SpecialEnergy, game.User.Energy));
        // A crash instead of an orderly end: the two items have to be in the save already, with no
        // help from closing the game.
        game.SimulateCrash();
        game.Start();
        Assert.Equal(before + 2, Won());

        // Compares set and level together, so items of the same set at another level are not
        // counted.
        int Won() => game.Record.ActiveRewards.Count(reward => reward.ToItemInfo() == new ItemInfo(10102, 3));
    }

    [Fact]
    public void A_visit_does_not_lay_the_treasure_trail_anew()
    {
        using var game = new EventPlay(level: 12, developer: true);
        HeadlessEngine.EnableFeatures("EndlessTreasure");
        // The feature was switched on while the game was already running; the restart lets it
        // begin with the feature in place.
        game.Restart();
        game.GoHome();
        // Moves the trail from step 0 to step 1. If the way back from the event's board laid it
        // anew, the index would be 0 again at the end.
        EndlessTreasureHandler.Current!.ClaimFreeStep();
        game.Enter();
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.RunFor(2);
        Assert.Equal(1, EndlessTreasureHandler.Current!.OpenStepIndex);
    }

    [Fact]
    public void A_crash_at_the_open_chest_pays_the_level_once()
    {
        using var game = new EventPlay();
        game.Enter();
        var coins = game.User.Coin;
        // Delivers until the level is full, which shows as the chest's popup. The number of tasks
        // this takes is left to the configuration.
        while (game.PopupName == "none")
            game.Deliver();
        game.RunFor(4);
        game.SimulateCrash();
        game.Start();
        game.GoHome();
        game.Enter();
        // The second level begins empty, and the coins have grown by 20 once. Paying at the chest
        // and again after the crash would give more.
        Assert.Equal((2, 0, 110, coins + 20), (game.Record.Step, game.Record.Progress, game.Record.SpecialEnergy, game.User.Coin));
        // The new level has opened the box at 2,1, while the one at 1,1 stays shut. So the board
        // was moved on by one level, and not left behind or opened altogether.
        Assert.False(game.FindItem(2, 1)!.Entity.IsBoxed);
        Assert.True(game.FindItem(1, 1)!.Entity.IsBoxed);
        Assert.Equal([4, 5, 6], game.Record.BoardTask.ActiveTasks.Select(task => task.TaskNo));
    }

    /// <summary>The event's own would be worth nothing any more.</summary>
    [Fact]
    public void Energy_in_the_grand_prize_is_the_players_own()
    {
        using var game = new EventPlay();
        game.Enter();
        var levels = CurrentGame.Features!.BoardWeekHandler.CurrentWeek!.Levels.LevelItems;
        // Replaces the prize of the last level in the record, which holds the chests promised for
        // this week, with energy and a spell of unlimited energy.
        game.Record.Chests[^1] = new()
        {
            MinEnergyCount = 30,
            MaxEnergyCount = 30,
            UnlimitedEnergyLevel = 1,
        };
        (game.Record.Step, game.Record.Progress) = (levels.Count, levels[^1].TotalXP - 1);
        var energy = game.User.Energy;
        // The record stands one point short of completing the last level, so a single delivery
        // opens the grand prize.
        game.Deliver();
        game.RunFor(2);
        Assert.Equal(
            ["energy", "energy-unlimited"],
            Node.Root.GetComponentsInChildren<DisplayedReward>().Select(plate => $"{plate.Image.Sprite}")
        );
        // Both kinds of energy reach the player: 30 are added to the own stock, and the unlimited
        // energy lasts 300,000 ms, which is five minutes.
        Assert.Equal((energy + 30, 300_000), (game.User.Energy, game.User.UnlimitedEnergyEntity.Duration));
    }

    [Theory]
    [InlineData(8)]
    [InlineData(-9)]
    public void A_wrong_clock_over_an_open_chest_costs_no_level(int days)
    {
        using var game = new EventPlay();
        game.Enter();
        while (game.PopupName == "none")
            game.Deliver();
        // The clock goes wrong by some days and then back by as many. From one day into the week,
        // 8 days ahead is past its end and 9 days back is before its start, so the event is not
        // running at the first of the two starts.
        game.Restart(days * EventPlay.Day);
        game.Restart(-days * EventPlay.Day);
        game.GoHome();
        game.Enter();
        Assert.Equal((2, 0), (game.Record.Step, game.Record.Progress));
        Assert.Equal([4, 5, 6], game.Record.BoardTask.ActiveTasks.Select(task => task.TaskNo));
    }

    /// <summary>Back before the farewell, or only in another week.</summary>
    [Theory]
    [InlineData(7)]
    [InlineData(35)]
    public void A_chest_that_was_open_as_the_event_ended_is_not_lost(int days)
    {
        using var game = new EventPlay();
        game.Enter();
        int Boosters() => game.User.Boosters.Sum(booster => booster.BoosterCount);
        var (boosters, items) = (Boosters(), game.User.ActiveRewards.Count(won => won.SetID == 170));
        // Writes an unpaid level chest into the record by hand, as it stands there while a chest
        // is open, with one prize of each kind to look for later.
        game.Record.TempLevelUpGameplayPopupInfo = new()
        {
            Set = true,
            TempLevelUpReward = new()
            {
                Boosters = [new() { ID = 1, Amount = 2 }],
                Rewards = [new() { ItemSet = 170, ItemLevel = 1 }],
                UnlimitedEnergyLevel = 1,
            },
        };
        game.Record.SaveBoard();
        // The first start comes after the event's end and has to pay the chest. The second, a
        // minute later, must find nothing left to pay, so the same totals are expected both times.
        for (int start = 0; start < 2; start++)
        {
            game.Restart(start == 0 ? days * EventPlay.Day : 60);
            game.RunFor(2);
            Assert.Equal((boosters + 2, items + 1), (Boosters(), game.User.ActiveRewards.Count(won => won.SetID == 170)));
            Assert.Equal(CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel[1], game.User.UnlimitedEnergyEntity.Duration);
        }
    }

    /// <summary>In the garden's fourth week there is none. A farewell was once said without paying them.</summary>
    [Theory]
    [InlineData(7, false)]
    [InlineData(21, false)]
    [InlineData(7, true)]
    [InlineData(21, true)]
    public void WhatIsHersComesHomeOnceWithTheFarewell(int days, bool wasSaid)
    {
        using var game = new EventPlay();
        game.Enter();
        // Zip pairs each item with a free cell and stops at the shorter list, so at least four
        // cells must be free for all of them to be placed.
        foreach (var (place, item) in game.Board.GetFreePositions().Zip(["63_4", "62_2 boxed", "63_5 jelly", "10104_1"]))
            game.PutItem(item, place.Coordinate.x, place.Coordinate.y);
        // Together with the board and the won items this covers the three places in which the
        // event can still hold something of the player's.
        game.Record.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new(62, 3), "DP"));
        game.Record.ActiveRewards.Add(new(63, 3));
        (game.Record.IsEventFinished, game.Record.IsFinishPopupShown) = (wasSaid, wasSaid);
        game.Record.SaveBoard();
        var (coins, gems) = (game.User.Coin, game.User.Gem);

        game.Restart(days * EventPlay.Day);
        // The start alone pays nothing yet. Coins and gems arrive with the farewell, which GoHome
        // brings up.
        Assert.Equal((coins, gems), (game.User.Coin, game.User.Gem));
        game.GoHome();
        Assert.Equal(
            ["28", "8"],
            PopupManager
                .FindActivePopup<BoardWeekPopup>()!
                .RemainingRewardsList.GetComponentsInChildren<RewardView>()
                .Select(prize => prize.AmountText.Text)
        );
        Assert.Equal((coins + 28, gems + 8), (game.User.Coin, game.User.Gem));
        game.RunFor(4);
        // The payment has to be in the save by now; if it were not, the next start would pay a
        // second time or lose it.
        game.SimulateCrash();
        game.Start();
        game.GoHome();
        Assert.Equal((coins + 28, gems + 8), (game.User.Coin, game.User.Gem));
        // Holds in two cases: no event popup is open, so the expression is null, or one is open
        // without its list of remaining rewards.
        Assert.NotEqual(true, PopupManager.FindActivePopup<BoardWeekPopup>()?.RemainingRewardsParent.Active);
    }

    /// <summary>Without its pack the last event has no words left, and pays all the same.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatIsHersComesHomeOnceAlsoWhenAnotherEventFollows(bool hasPack)
    {
        using var game = new EventPlay();
        game.Enter();
        var place = game.Board.GetFreePositions().First().Coordinate;
        game.PutItem("62_4", place.x, place.y);
        game.Leave();
        // Gives the record the index of an event that has no pack here. Its texts cannot be found,
        // but what lies on its board still has to be paid.
        if (!hasPack)
            game.Record.Index = 10800;
        EventBusRaiser.SaveBoard();
        var calendar = JObject.FromObject(RemoteFeatures.FeatureCalendar.Value);
        calendar["DefaultBoardEventIndexes"] = new JArray(10900);
        // Published before the restart, so that the next start reads a calendar that names 10900
        // as the following event.
        game.StartFakeServices().PublishFeature(RemoteFeatures.FeatureCalendar.Key, calendar);
        var gems = game.User.Gem;

        game.Restart(7 * Day);
        // The condition never holds, so this listens for its full time and lets whatever the start
        // has to say go by first.
        game.ListenFor(() => false);
        // The farewell is expected only with the pack. The gems checked next must have come in
        // either case.
        Assert.Equal(hasPack, game.ComeHomeTo(() => PopupManager.FindActivePopup()?.GetReportedName() == "BoardEvent10100_finish"));
        Assert.Equal(gems + 20, game.User.Gem);
        game.SimulateCrash();
        game.Start();
        game.GoHome();
        Assert.Equal((gems + 20, "none"), (game.User.Gem, game.PopupName));
        Assert.Equal(10900, CurrentGame.Features!.BoardWeekHandler.CurrentWeek?.Index);
    }

    [Fact]
    public void A_star_that_fills_the_players_own_level_waits_at_home()
    {
        using var game = new EventPlay();
        game.Enter();
        // One point below the requirement, so that the star collected on the event's board fills
        // the player's level.
        game.User.LevelXP = game.Master.MainBoardData.GetLevelData().GetCurrentLevelData(game.User, skipRewardOverrides: false).TotalXP - 1;
        var place = game.Board.GetFreePositions().First().Coordinate;
        game.PutItem("64_1", place.x, place.y);
        game.Tap("64_1");
        game.Tap("64_1");
        game.RunFor(4);
        // Still on the event's board and free to play: the level-up has not interrupted the event.
        // Its rewards popup comes only after Leave.
        Assert.True(game.AcceptsInput && game.Board.IsEventBoard);
        game.Leave();
        Assert.True(game.ComeHomeTo<RewardsShowPopup>());
    }

    [Fact]
    public void A_merge_opens_the_box_beside_it_and_the_spawner_inside_shows_that_it_can_be_tapped()
    {
        using var game = new EventPlay();
        game.Enter();
        // The boxed spawner lies at 2,3, directly beside 3,3, where the merge takes place.
        var spawner = game.PutItem("10101_3 boxed", 2, 3);
        game.PutItem("10102_1", 3, 3);
        game.PutItem("10102_1", 4, 3);
        game.Drag("4,3", "3,3");
        game.RunUntil(() => !spawner.Entity.IsBoxed);
        // An item that was boxed when it was placed needs this sign once it is freed, and not only
        // when the board is next built.
        Assert.NotNull(spawner.SpawnerEnergyView);
    }

    [Fact]
    public void The_events_energy_comes_back_one_by_one_while_she_plays()
    {
        using var game = new EventPlay();
        game.Enter();
        (game.Record.SpecialEnergy, game.Record.NextEnergyUpdatesAt) = (10, DateUtils.GetCurrentMilliseconds() + 1000);
        // The next energy was due in one second, so two seconds bring exactly one, from 10 to 11.
        // From then on a full interval is needed for each.
        game.RunFor(2);
        Assert.Equal(11, game.Record.SpecialEnergy);
        game.RunFrames((int)(game.Master.EnergyRefillIntervalMs / 1000), secondsEach: 1);
        Assert.Equal(12, game.Record.SpecialEnergy);

        // While it was full none was put by: the first that is spent comes back at once, and only that.
        game.Record.NextEnergyUpdatesAt -= 5 * game.Master.EnergyRefillIntervalMs;
        // The due time lies several intervals in the past, yet only one energy is added, from 12
        // to 13. Paying each missed interval would give several at once.
        game.RunFor(1);
        Assert.Equal(13, game.Record.SpecialEnergy);
        // Nor is one lost that falls due while she looks elsewhere.
        game.MinimizeFor((int)(game.Master.EnergyRefillIntervalMs / 1000));
        // Exactly one interval went by while the game was minimised, and it has to be made up on
        // return, from 13 to 14.
        Assert.Equal(14, game.Record.SpecialEnergy);
        // On the next day a refill costs as little as at first.
        game.Record.CurrentEnergyPriceIndex = 2;
        game.ShiftClock(EventPlay.Day);
        game.RunFor(1);
        Assert.Equal(0, game.Record.CurrentEnergyPriceIndex);
    }

    [Fact]
    public void Played_to_its_end_it_pays_every_level_and_leaves_the_main_game_alone()
    {
        using var game = new EventPlay();
        game.StartReportJournal();
        game.Restart();
        game.GoHome();
        game.Enter();
        // The player's own figures before the first delivery; the totals after the whole event are
        // measured against them.
        var (coins, gems, xp, mainTasks) = (
            game.User.Coin,
            game.User.Gem,
            game.User.TotalXP,
            game.Master.BoardEntity.BoardTask.ActiveTasks.Count
        );
        (game.Record.LevelEnergySpend, game.Record.LevelGemSpend, game.Record.LevelGemGet) = (7, 5, 3);
        var customers = game.Master.BoardEntity.BoardTask.TotalCompletedTaskCount;
        // Runs until the last chest sends the player back to the main board. The limit of 40 tasks
        // stops the test if the event should never end.
        for (var tasks = 0; game.Board.IsEventBoard; tasks++)
        {
            Assert.True(tasks < 40);
            // Read before the delivery, because the task leaves the list and the progress changes
            // with it. The reports are then checked against these values: with 40 of 50 points and
            // a task worth 10, they must say 50 for the gain and, after the pay, 0 of 50.
            var (points, has, step) = (game.Board.BoardTask.ActiveTasks[0].XP, game.Record.Progress, game.Record.Step);
            var needed = game.Board.LevelData.GetCurrentLevelData(game.Record).TotalXP;
            game.Deliver();
            Assert.Equal(
                $"BoardEventData10100_{points}_{has + points}_{needed}_{step}",
                game.Journal!.TakeNewEntries("boardevent_currency_get").Single()["boardevent_params"]
            );
            // With the pay: a full level begins anew.
            Assert.Equal(
                $"{(has + points) % needed}_{needed}",
                game.Journal.TakeNewEntries("boardevent_task_done").Single()["boardevent_level_balance"]
            );
            if (game.PopupName != "none")
                game.TakeChest();
            // After the last chest the event's board is gone, and its counters and progress ring
            // with it, so there is nothing left to compare in this round.
            if (!game.Board.IsEventBoard || TopBarController.CurrentTopBar is not { } counters)
                continue;
            Assert.Equal(
                ($"{game.Record.SpecialEnergy}", $"{game.User.Gem}", $"{game.User.Coin}"),
                (counters.EnergyText.Text, counters.GemText.Text, counters.CoinText.Text)
            );
            Assert.Equal(game.Record.Progress, Node.Root.GetComponentInChildren<BoardWeekTaskStripIcon>()!.CircleFillHandler.currentValue);
            // Each guest says what she gives.
            Assert.All(game.Cards, card => Assert.Equal(Vector2.One, card.RewardsPanel.Node.Scale));
        }
        // Nobody comes any more, nor if somebody else had been served while the last chest opened.
        Assert.Empty(game.Record.BoardTask.ActiveTasks);
        // Asked directly, the event must not hand out further tasks once its last level is done.
        Assert.Empty(game.Record.BoardTask.FillFreeTaskPlaces(game.Master.BoardEntity, game.Record.Step, completedTask: null)!);
        // With the farewell comes what still lay open there.
        Assert.Equal((coins + 510 + 28, gems + 58 + 11, xp, 9), (game.User.Coin, game.User.Gem, game.User.TotalXP, game.User.Level));
        // Playing the event must neither replace the customers waiting on the main board nor count
        // its tasks as theirs.
        Assert.Equal(
            (mainTasks, customers),
            (game.Master.BoardEntity.BoardTask.ActiveTasks.Count, game.Master.BoardEntity.BoardTask.TotalCompletedTaskCount)
        );
        // Reports count anew with each level.
        Assert.Equal(
            ["7 5 3", "0 0 0"],
            game.Journal!.TakeNewEntries("board_event_level_complete")
                .Take(2)
                .Select(level => $"{level["total_energy_spent"]} {level["level_gem_spend"]} {level["level_gem_get"]}")
        );
        // Looks only at sets 121 to 130 and sorts them, so neither other winnings nor the order in
        // which these came can disturb the comparison.
        Assert.Equal([121, 124, 130], game.User.ActiveRewards.Select(won => won.SetID).Where(set => set is > 120 and <= 130).Order());
        Assert.Contains(game.Record.ActiveRewards, won => won.SetID == 10101);
        Assert.Contains("level_up_8", game.Journal.TakeNewEntries("reward_spawn").Select(won => $"{won["trigger"]}"));

        game.GoHome();
        Assert.Equal("What a night!", PopupManager.FindActivePopup<BoardWeekPopup>()!.EventFinishTitle.Text);
        // While the farewell is open the 28 coins are already in the save but not yet on display.
        // After the button is tapped the counter has to catch up.
        Assert.Equal($"{game.User.Coin - 28}", TopBarController.CurrentTopBar!.CoinText.Text);
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunFor(3);
        Assert.Equal($"{game.User.Coin}", TopBarController.CurrentTopBar!.CoinText.Text);
        Assert.False(EventPlay.ShowsIcon || game.Board.IsEventBoard);

        // Nor does anything open that would speak of it.
        PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize());
        // These popups are asked to open after the event's end, and each has to refuse by itself,
        // as nothing else keeps it from appearing.
        PopupManager.Open<BoardWeekInfoPopup>(popup => popup.Initialize());
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void Points_that_come_while_a_chest_waits_count_for_the_next_level()
    {
        using var game = new EventPlay();
        game.Enter();
        var (record, board, levels) = (game.Record, game.Board.BoardData, game.Board.LevelData);
        int total = levels.GetCurrentLevelData(record).TotalXP;
        // Puts a prize at 2 points into the next level, to see whether points carried over also
        // earn what they pass on the way.
        levels.GetNextLevelData(record).RegularRewards =
        [
            new()
            {
                RequiredXP = 2,
                ItemSet = 10102,
                ItemLevel = 6,
            },
        ];

        // The first grant fills the level and returns true. The second comes while that chest is
        // still waiting and must return false, so that no other chest is announced.
        Assert.True(record.GrantTaskRewards(board, new() { XP = total + 1 }, levels));
        Assert.False(record.GrantTaskRewards(board, new() { XP = total }, levels));
        game.RunUntil(() => game.PopupName != "none");
        game.TakeChest();
        // Nothing is cut off at the level's border. With a requirement of 20 the grants are 21 and
        // 20, 41 in all; the level takes 20, and 21 remain as progress, which is the requirement
        // plus one.
        Assert.Equal((2, total + 1), (record.Step, record.Progress));
        Assert.Single(record.ActiveRewards, won => (won.SetID, won.Level) == (10102, 6));
    }

    [Fact]
    public void On_the_board_of_an_event_without_energy_of_its_own_the_players_comes_back()
    {
        using var game = new EventPlay();
        // Configuration and record both have to say that the event uses the player's energy, and
        // before Enter, as the record follows its own copy of the setting.
        game.Master.MasterFeatureHandler.BoardWeekHandler.CurrentWeek!.UseDefaultEnergies = true;
        game.Record.UseDefaultEnergy = true;
        game.Enter();
        long step = game.Master.MainBoardData.GetEnergyRefillIntervalMs();
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (10, DateUtils.GetCurrentMilliseconds() + 1000);
        game.RunFor(2);
        Assert.Equal(11, game.User.Energy);
        // Of the 3.2 intervals only the three full ones count, so the energy goes from 11 to 14.
        game.MinimizeFor(3.2 * step / 1000);
        Assert.Equal(14, game.User.Energy);

        // And is spent there.
        var place = game.Board.GetFreePositions().First().Coordinate;
        game.PutItem("10101_4", place.x, place.y);
        game.Tap("10101_4");
        game.Tap("10101_4");
        // One energy was spent, and GetEventEnergy gives the same 13 as the player's own: on such
        // a board the two are one stock.
        Assert.Equal((13, 13), (game.User.Energy, game.Record.GetEventEnergy()));
    }

    [Fact]
    public void What_was_won_waits_until_the_events_board_has_room()
    {
        using var game = new EventPlay();
        game.Enter();
        game.Record.ActiveRewards.Clear();
        game.Record.AddWonItem(game.Board.BoardData, 10102, 5, "test", 2);
        // The items were added straight to the record, so the area that shows winnings has to be
        // told to refresh.
        EventBusRaiser.RaiseUpdateRewardsArea();
        // Copied into a list first, since placing items changes which cells are free while the
        // loop runs.
        var free = game.Board.GetFreePositions().Select(position => position.Coordinate).ToList();
        foreach (var cell in free)
            game.PutItem("10102_6", cell.x, cell.y);
        game.RunFor(1);
        game.Tap("ContentNode/Button");
        game.RunFor(1);
        // With no free cell the tap must leave both items where they are and show a warning, so
        // nothing is lost or put on top of another item.
        Assert.Equal(2, game.Record.ActiveRewards.Count);
        Assert.Single(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));

        // One cell is freed, so the next tap places one item there and the other keeps waiting.
        game.Board.DestroyItemAt(free[0]);
        game.Tap("ContentNode/Button");
        game.RunFor(1);
        Assert.Equal((1, 5), (game.Record.ActiveRewards.Count, game.FindItem(free[0].x, free[0].y)!.Entity.Level));
    }

    [Fact]
    public void Time_runs_out_on_the_board_and_the_next_week_begins_afresh()
    {
        using var game = new EventPlay();
        game.Enter();
        // It was promised other prizes than the next one.
        game.Record.Chests[0] = new() { MinGemCount = 777, MaxGemCount = 777 };
        // One delivery leaves some progress behind, so the zero expected for the next week really
        // shows a fresh start.
        game.Deliver();
        game.ShiftClock(7 * Day);
        game.RunFor(1);
        game.GoHome();
        Assert.Equal("The party is over", PopupManager.FindActivePopup<BoardWeekPopup>()!.EventFinishTitle.Text);
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunFor(1.5f);
        Assert.True(EventPlay.ShowsIcon);
        // The first visit home brought the farewell, and this one clears the way into the new
        // week.
        game.GoHome();
        game.Enter();
        Assert.Equal((1, 0, 1), (game.Record.Step, game.Record.Progress, game.Record.BoardTask.ActiveTasks[0].TaskNo));
        // The altered prize belonged to the old week's record. The new week has to draw its chests
        // from its own configuration.
        Assert.NotEqual(777, game.Record.Chests[0].MaxGemCount);
    }

    [Fact]
    public void TheSimulatedPlayerVisitsItAndGoesOnAtTheSalon()
    {
        using var game = new EventPlay();
        // Earlier sittings, longer than she may stand still in one.
        game.RunFrames(100, 10);
        game.Restart();
        game.GoHome();
        var player = new SimulatedPlayer(game);
        player.PlayBoardWeek(maxMinutes: 1);
        // The stay is logged under the event's own entry and must have lasted more than a minute,
        // so the simulated player did not turn back at the door.
        Assert.True(player.LevelLog.BoardWeekEntry.PlayedMinutes > 1);
        // Back on the main board the same player has to complete a task there, which shows that
        // the visit has not left it stuck.
        player.PlayUntil(() => player.LevelLog.CompletedTaskCount > 0);
        Assert.False(game.Board.IsEventBoard);
    }

    [Fact]
    public void ATestersGiftsArriveWithoutTheRefusedOneAndAJumpBringsCustomersToTheSalon()
    {
        using var game = new EventPlay();
        game.Enter();
        var (coins, gems) = (game.User.Coin, game.User.Gem);
        // Three gifts in one call, of which the experience is the one refused. Coins and gems must
        // still arrive in full, so one refusal does not stop the others.
        game.CallCheat("UpdateUserCurrencies", "AddXP=50", "AddCoin=100", "AddGem=10");
        Assert.Equal((coins + 100, gems + 10), (game.User.Coin, game.User.Gem));

        // The jump is made from the event's board, so the game has to change to the main board by
        // itself before its tasks can be checked.
        game.CallCheat("UpdateGameplayLevel", "SkipToGameplayLevel=70");
        game.RunUntil(() => game.AcceptsInput && CurrentGame.ShownBoard is { IsEventBoard: false }, 60);
        Assert.Contains(game.Board.BoardTask.ActiveTasks, task => task.BoardTaskType == BoardTaskType.GemIndex);
    }
}
