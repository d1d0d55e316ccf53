/*
 * Plays the pool race in a headless game, from the invitation through sprints and chests to the
 * end popup, including crashes, long absences and coins that arrive while the race is open. A test
 * usually creates a PoolRaceTestGame, joins the event, changes coins, saved data or the clock, and
 * then waits for popups by name. The shared Assert methods continue from a state that the caller
 * has prepared, so their preconditions matter. Many checks need the race popup to be reopened,
 * because it shows new moves when it opens.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.RacesTests;

public sealed class PoolRaceGameplayTests
{
    /// <summary>
    /// Four days are 345,600 seconds, after which the tests expect the race to be finished. Four
    /// weeks are 2,419,200 seconds, after which a new race can be joined.
    /// </summary>
    private const int FourDaysInSeconds = 4 * 86_400,
        FourWeeksInSeconds = 28 * 86_400;

    /// <summary>The player's 100 energy and 15 from the first chest.</summary>
    private const int PlayerEnergyAfterFirstChest = 115;

    [Fact]
    public void TheTutorialStartsTheRace()
    {
        using var game = new PoolRaceTestGame(hasTutorials: true);
        Assert.Equal(RecurringEventState.StartTime, game.ShownEventState);
        game.RunFor(1);
        game.PressPlayButton();
        var follower = new TutorialAutoPlayer(game);
        follower.PlayUntil(() => game.Race.IsActive, timeoutSeconds: 120);
        Assert.Equal(WeeklyEventTestGame.EventTutorialSteps, follower.SeenSteps);
        // The handler's IsActive ended the tutorial above; this one belongs to the race itself,
        // which can be inactive while a sprint waits to be started.
        Assert.True(game.Race.Race!.IsActive);
    }

    [Fact]
    public void CoinsCountForTheRaceEvenIfThePlayerDidNotAnswerTheInvitation()
    {
        using var game = new PoolRaceTestGame();
        WaitForInvitation(game);
        // The invitation is still unanswered when the game is saved, and the restart takes it away
        // without a reply.
        game.User.SavePlayerData();
        game.Restart();
        AssertNewCoinsCountForRace(game);
    }

    [Fact]
    public void CoinsCountForTheRaceEvenIfAnOlderVersionDidNotStartIt()
    {
        using var game = new PoolRaceTestGame();
        WaitForInvitation(game);
        // The save of the older version contains an inactive race.
        game.Race.SavedRace.IsActive = false;
        // Saved after the change, so that the restarted game has to activate the race itself.
        game.User.SavePlayerData();
        game.Restart();
        AssertNewCoinsCountForRace(game);
    }

    private static void WaitForInvitation(PoolRaceTestGame game) =>
        game.RunUntil(() => game.ShownEventState == RecurringEventState.StartTime);

    /// <summary>
    /// Compares the total points of the sprint and not a difference, so it must be called while the
    /// current sprint has 0 points. Then 40 new coins must give exactly 40 points.
    /// </summary>
    private static void AssertNewCoinsCountForRace(PoolRaceTestGame game)
    {
        const int NewCoins = 40;
        game.User.ChangeCoins(NewCoins);
        Assert.Equal(NewCoins, game.Race.Progress.PointsInCurrentStep);
    }

    [Fact]
    public void ACrashWhileTheRacerMovesLeavesTheChestForTheNextVisit()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        game.EarnAllCoinsAndOpenRace();
        // After one second the racer is still on the way. The tests below wait nine seconds, by
        // which time the sprint counts as completed.
        game.RunFor(1);
        game.SaveThenCrashAndRestart();
        // The first sprint continues until its chest is opened.
        Assert.Equal(1, game.Race.Progress.CurrentStepNumber);
        Assert.True(game.Race.Race!.IsActive);
        game.GoHome();
        // The chest was not granted before the crash, so the race has to be opened again to get
        // it.
        game.Tap("RaceHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup));
        game.CloseRewardPresentation();
        AssertSecondSprintIsAnnouncedAndPlayable(game, screen: "home");
    }

    [Fact]
    public void ACrashBeforeTheChestIsOpenedGrantsTheChestOnce() => AssertChestIsGrantedOnceDespiteCrash(isChestOpenedBeforeCrash: false);

    [Fact]
    public void ACrashAfterTheChestIsOpenedGrantsTheChestOnce() => AssertChestIsGrantedOnceDespiteCrash(isChestOpenedBeforeCrash: true);

    /// <summary>
    /// Crashes once the chest is on screen, either before or after the tap that opens it. Both
    /// cases must end alike: the restart finds sprint 2, and the energy shows one chest. The reward
    /// is therefore not presented again, and the announcement of the next sprint is awaited
    /// directly.
    /// </summary>
    private static void AssertChestIsGrantedOnceDespiteCrash(bool isChestOpenedBeforeCrash)
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        game.EarnAllCoinsAndOpenRace();
        const int SecondsUntilClosedChestIsShown = 9;
        game.RunFor(SecondsUntilClosedChestIsShown);
        if (isChestOpenedBeforeCrash)
        {
            const string AnyScreenPosition = "px:560,2300";
            game.Tap(AnyScreenPosition);
            game.RunFor(1);
        }
        // Saves first, so that the restarted game finds whatever had been granted by this moment.
        game.SaveThenCrashAndRestart();
        Assert.Equal(2, game.Race.Progress.CurrentStepNumber);
        // The rivals wait until the player has seen the start of the new sprint.
        Assert.False(game.Race.Race!.IsActive);
        // After this restart the announcement comes on the board, without a visit home.
        AssertSecondSprintIsAnnouncedAndPlayable(game, screen: "board");
    }

    /// <summary>Also checks that the first chest was granted only once.</summary>
    private static void AssertSecondSprintIsAnnouncedAndPlayable(PoolRaceTestGame game, string screen)
    {
        game.RunUntil(() => game.PopupName == nameof(RaceNextSprintPopup) && game.AcceptsInput);
        Assert.Equal(screen, game.ScreenName);
        // The energy reveals a chest that was granted twice: 100 + 15 gives 115, while a second
        // grant would give 130.
        Assert.Equal((2, PlayerEnergyAfterFirstChest), (game.Race.Progress.CurrentStepNumber, game.User.Energy));
        game.PressPlayButton();
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
        Assert.Equal(
            $"{LocalizedTexts.Get("RecurringEvent6Strings/key_main_popup_title")} 2",
            PopupManager.FindPopupInTopLayer<PoolRaceMainPopup>()!.TitleText!.Text
        );
        // The new sprint starts at 0 points, as this check requires, and it must count coins
        // again.
        AssertNewCoinsCountForRace(game);
    }

    [Fact]
    public void TheFinalMovesAndTheChestAreShownBeforeTheEndPopup()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        game.EarnAllCoinsAndOpenRace();
        CrashBeforeChestIsGranted();
        // The ranks are written after the crash, while the first chest is still outstanding. When
        // that chest is granted after the next restart, the player's rank 1 is appended, and [3,
        // 2] becomes [3, 2, 1].
        PretendThatPlayerWasThirdAndSecondInEarlierSprints();

        game.Restart(FourDaysInSeconds);
        OpenRaceAtHome();
        game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup));
        game.CloseRewardPresentation();
        game.RunUntil(() => game.ShownEventState == RecurringEventState.Finished && game.AcceptsInput);
        AssertEndPopupShowsRanksOfAllSprints();
        game.PressPlayButton();
        game.RunFor(1);
        // Pressing the button of the end popup closes the event for good, so the handler is no
        // longer available.
        Assert.False(game.Race.IsAvailable);

        void CrashBeforeChestIsGranted()
        {
            game.RunFor(1);
            game.SaveThenCrashAndWaitForTaskStrip();
        }

        void PretendThatPlayerWasThirdAndSecondInEarlierSprints()
        {
            game.Race.SavedRace.RaceUserEntity.HistoryRank = [3, 2];
            // Without this save, the restart that follows could load the ranks from before the
            // change.
            game.User.SavePlayerData();
        }

        void OpenRaceAtHome()
        {
            game.GoHome();
            // The race may open by itself on arrival at home. The icon is tapped just when no
            // popup is open, since a popup would be in its way.
            var hasRaceOpenedAutomatically = game.PopupName != "none";
            if (!hasRaceOpenedAutomatically)
                game.Tap("RaceHomeIcon/Button");
        }

        void AssertEndPopupShowsRanksOfAllSprints()
        {
            Assert.Equal([3, 2, 1], game.Race.SavedRace.RaceUserEntity.HistoryRank);
            var badges = Node.Root.GetComponentInChildren<RacePopup>()!.SprintRankBadgesLayout.Node.GetComponentsInChildren<Picture>();
            // The rank is the part of the sprite's name after the last hyphen, so a name that ends
            // in "-3" counts as "3".
            Assert.Equal(["3", "2", "1"], badges.Select(badge => badge.Sprite!.Name.Split('-')[^1]));
        }
    }

    [Fact]
    public void OnlyChestsThatNoRivalHasWonShowTheirContents()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        // Gives the first rival all the points of the current sprint directly in the saved race,
        // which is enough to win its chest.
        game.Race.SavedRace.BotEntity.Bots[0].Progress = game.Race.Progress.CurrentStep!.NeededPoint;
        // The rival reaches the chest during the first visit. During the second, the chest is gone.
        VisitRace();
        VisitRace();
        // Fetched after the second visit, since these chests belong to the popup that is open now.
        var chests = PopupManager.FindPopupInTopLayer<RaceMainPopup>()!.Chests;
        Assert.False(ShowsContentsAfterTap(chests[0]));
        Assert.True(ShowsContentsAfterTap(chests[1]));
        Assert.True(ShowsContentsAfterTap(chests[2]));

        // Starts with the race popup open, as JoinEvent or the previous visit has left it, and
        // closes it so that the next opening shows the rivals' new state. The five seconds at the
        // end leave time for their moves.
        void VisitRace()
        {
            game.PressKey(Key.Escape);
            game.RunFor(1);
            game.Tap("RaceHomeIcon/Button");
            game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
            game.RunFor(5);
        }

        bool ShowsContentsAfterTap(RaceChest chest)
        {
            game.TapNode(chest.ChestButton.Node);
            // The tooltip needs a moment to appear, so its state is read half a second after the
            // tap.
            game.RunFor(0.5f);
            return chest.RewardTooltip.Node.Active;
        }
    }

    [Fact]
    public void TheRivalsMoveBeforeTheEndPopupIfTheRaceEndsWhileItsPopupIsOpen()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        var popupBeforeTheEnd = PopupManager.FindPopupInTopLayer<RaceMainPopup>()!;
        // Moves the clock while the game keeps running, unlike a restart, so the popup is still
        // open when the race ends.
        game.ShiftClock(FourDaysInSeconds);
        game.RunFor(1);
        WaitUntilRivalsHaveMoved();
        // The race's popup shows new moves only when it opens.
        var popupWithLastMoves = PopupManager.FindPopupInTopLayer<RaceMainPopup>()!;
        // A different instance proves that the race was opened anew for the last moves.
        Assert.NotSame(popupBeforeTheEnd, popupWithLastMoves);
        // During the race, this button says "Play" and leads to the board.
        Assert.Equal(Localizer.GetText("key_ok"), popupWithLastMoves.PlayButtonText.Text);
        game.TapNode(popupWithLastMoves.PlayButton.Node);
        // The end popup must wait for this tap, so the rivals' moves are not cut short.
        game.RunUntil(() => game.ShownEventState == RecurringEventState.Finished);

        void WaitUntilRivalsHaveMoved()
        {
            game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
            game.RunFor(8);
        }
    }

    [Fact]
    public void TheRivalsFinishTheRaceWhileThePlayerIsAway()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        // No rival has points at the start, so the points found after the restart must have been
        // made in the player's absence.
        Assert.DoesNotContain(game.Race.Race!.Bots, rival => rival.Points > 0);
        game.Restart(FourDaysInSeconds);
        Assert.Equal(RecurringEventState.Finished, game.Race.EventState);
        Assert.Contains(game.Race.Race!.Bots, rival => rival.Points > 0);
    }

    [Fact]
    public void TheEndPopupOfAFourWeekOldRaceComesBeforeTheNewRace()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        const int CoinsThatMustNotCountForNewRace = 120;
        // Leaves points in the old race. If they leaked into the new one, the check for 0 points
        // at the end would fail.
        game.User.ChangeCoins(CoinsThatMustNotCountForNewRace);
        game.Restart(FourWeeksInSeconds);
        WatchLastMovesOfOldRace();
        game.RunUntil(() => game.ShownEventState == RecurringEventState.Finished && game.AcceptsInput);
        game.PressKey(Key.Escape);
        game.RunFor(2);

        VisitBoardAndReturnHome();
        game.JoinEvent();
        // Sprint 1 with 0 points, and not the 120 earned before, shows that this is a fresh race.
        Assert.Equal(1, game.Race.Progress.CurrentStepNumber);
        Assert.Equal(0, game.Race.Progress.PointsInCurrentStep);
        Assert.True(game.Race.Race!.IsActive);

        void WatchLastMovesOfOldRace()
        {
            game.GoHome();
            // The old race opens by itself at home, so the icon is not tapped here.
            game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
            game.RunFor(3);
            game.PressKey(Key.Escape);
        }

        void VisitBoardAndReturnHome()
        {
            game.Tap("PlayButtonView/PlayButton");
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
            game.GoHome();
        }
    }

    [Fact]
    public void ATapBringsARivalInFrontOfThePlayerAndAnotherTapPutsItBack()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        CloseTooltipOfGoldChest();
        // The last child is in front of the others.
        var pins = PopupManager.FindPopupInTopLayer<PoolRaceMainPopup>()!.RacersParent;
        // The player starts in front, as the last child. The rival is taken from the very back, so
        // a change of order is sure to be visible.
        var (player, rival) = (pins.Children[^1], pins.Children[0]);
        Assert.Equal("Player Pin", player.Name);
        game.Tap($"{rival.Name}/ComeForwardButton");
        Assert.Same(rival, pins.Children[^1]);
        // The same button works both ways: a second tap on the rival returns the player to the
        // last place.
        game.Tap($"{rival.Name}/ComeForwardButton");
        Assert.Same(player, pins.Children[^1]);

        void CloseTooltipOfGoldChest()
        {
            const string EmptyScreenPosition = "px:560,2000";
            game.Tap(EmptyScreenPosition);
            game.RunFor(1);
        }
    }

    [Fact]
    public void NewCoinsAreCountedUpWhenTheRaceOpens()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        game.PressKey(Key.Escape);
        game.RunFor(1);
        const int EarnedCoins = 20;
        game.User.ChangeCoins(EarnedCoins);
        game.Tap("RaceHomeIcon/Button");
        // Does not wait until the popup accepts input, because the count might have begun by then
        // and "0" would be missed.
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup));
        var points = HeadlessEngine.FindVisibleNode("Player Pin")!.GetComponent<PoolRacerView>()!.PointsText;
        Assert.Equal("0", points.Text);
        game.RunUntil(() => points.Text == $"{EarnedCoins}");
    }

    [Fact]
    public void CoinsThatArriveWhileTheRaceIsOpenWinTheChestWhenThePlayerPressesPlay() =>
        AssertCoinsWinChestWhileRacePopupIsOpen(continueRace: game =>
            game.TapNode(PopupManager.FindPopupInTopLayer<RaceMainPopup>()!.PlayButton.Node)
        );

    [Fact]
    public void CoinsThatArriveWhileTheRaceIsOpenWinTheChestWhenTheRaceIsOpenedAgain()
    {
        AssertCoinsWinChestWhileRacePopupIsOpen(continueRace: CloseAndOpenRace);

        static void CloseAndOpenRace(PoolRaceTestGame game)
        {
            game.PressKey(Key.Escape);
            game.RunFor(2);
            game.Tap("RaceHomeIcon/Button");
        }
    }

    /// <summary>
    /// Gives the player all the coins of the sprint while the race popup is open, and then lets
    /// continueRace decide how the player goes on. Either way the chest must come next, followed by
    /// the announcement of sprint 2. The callback has to start from the open race popup and must
    /// not wait for the reward itself.
    /// </summary>
    private static void AssertCoinsWinChestWhileRacePopupIsOpen(Action<PoolRaceTestGame> continueRace)
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        game.User.ChangeCoins(game.Race.Progress.CurrentStep!.NeededPoint);
        game.RunFor(2);
        continueRace(game);
        game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup));
        game.CloseRewardPresentation();
        game.RunUntil(() => game.PopupName == nameof(RaceNextSprintPopup) && game.AcceptsInput);
        Assert.Equal(2, game.Race.Progress.CurrentStepNumber);
        Assert.Equal(PlayerEnergyAfterFirstChest, game.User.Energy);
        // One entry shows that the sprint was recorded once, with the player in first place.
        Assert.Equal([1], game.Race.SavedRace.RaceUserEntity.HistoryRank);
        game.PressPlayButton();
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
        // "Play" and not "OK" tells that the race goes on.
        Assert.Equal(Localizer.GetText("key_play"), PopupManager.FindPopupInTopLayer<RaceMainPopup>()!.PlayButtonText.Text);
    }

    [Fact]
    public void TheEndPopupFollowsTheChestOfTheLastSprintAtHome()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        // Jumps to sprint 4 + 1 = 5, the last one, with no points, so a full sprint of coins is
        // needed for its chest.
        game.Race.Progress.JumpToStep(SprintCountBeforeLastSprint + 1, points: 0);
        game.EarnAllCoinsAndOpenRace();
        AssertEndPopupOpensAfterChest(game);
    }

    [Fact]
    public void OpeningTheLastChestOnTheBoardLeadsHomeToTheEndPopup()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        game.Race.Progress.JumpToStep(SprintCountBeforeLastSprint + 1, points: 0);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        // The coins are earned on the board, so the chest is opened from the task strip and not
        // from the race's icon at home.
        game.User.ChangeCoins(game.Race.Progress.CurrentStep!.NeededPoint);
        game.RunFor(2);
        game.TapNode(game.Race.TaskStripIcon!.PopupButton.Node);
        AssertEndPopupOpensAfterChest(game);
    }

    private const int SprintCountBeforeLastSprint = 4;

    /// <summary>
    /// Expects the last chest to be about to open, at home or on the board. The end popup has to be
    /// at home in both cases, so a caller on the board also checks the way back.
    /// </summary>
    private static void AssertEndPopupOpensAfterChest(PoolRaceTestGame game)
    {
        game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup));
        game.CloseRewardPresentation();
        game.RunUntil(() => game.ShownEventState == RecurringEventState.Finished);
        Assert.Equal("home", game.ScreenName);
    }

    /// <summary>A landing tilts the platform for a moment, even if it is still tilted by the previous one.</summary>
    [Fact]
    public void APlatformIsHorizontalAgainAfterManyRacersHaveLandedOnIt()
    {
        using var game = new PoolRaceTestGame();
        game.JoinEvent();
        game.PressKey(Key.Escape);
        game.RunFor(1);
        // With half of the needed points, every racer lands on the way and short of the chest, and
        // all have the same distance to go.
        var half = game.Race.Progress.CurrentStep!.NeededPoint / 2;
        game.Race.SavedRace.BotEntity.Bots.ForEach(rival => rival.Progress = half);
        // The player's points come from coins, while those of the rivals are set in the saved
        // race.
        game.User.ChangeCoins(half);
        game.Tap("RaceHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
        const int SecondsUntilAllRacersHaveLanded = 6;
        game.RunFor(SecondsUntilAllRacersHaveLanded);
        // Compares with exactly 0, so even a slight tilt left over from overlapping landings
        // fails.
        Assert.All(PopupManager.FindPopupInTopLayer<PoolRaceMainPopup>()!.Platforms, platform =>
            Assert.Equal(0, platform.PlatformNode.Rotation)
        );
    }

    private sealed class PoolRaceTestGame(bool hasTutorials = false)
        : EventPopupTestGame("PoolRace", FeatureIDs.PoolRace, (int)TutorialStepId.PoolRace, secondsUntilEvent: 511_400, hasTutorials)
    {
        public PoolRaceHandler Race => GameRoot.FeatureManager.FindRecurringEvent<PoolRaceHandler>(FeatureIDs.PoolRace)!;

        /// <summary>
        /// Closes the open race popup, earns the points of a whole sprint and opens the race again,
        /// so that the popup shows the move. It must be called at home with the popup open. It
        /// returns right after the tap without waiting, which lets the caller choose the moment of
        /// a crash.
        /// </summary>
        public void EarnAllCoinsAndOpenRace()
        {
            PressKey(Key.Escape);
            RunFor(1);
            User.ChangeCoins(Race.Progress.CurrentStep!.NeededPoint);
            Tap("RaceHomeIcon/Button");
        }
    }
}
