/*
 * Plays Hat Trick through simulated input and compares popups, hats and the task strip icon with
 * the handler and the save. Each test runs in its own HatTrickTestGame, and the tests share only
 * constants and private helpers. GoToBoard and the helpers for the end of the event expect that
 * JoinEvent has left the event popup open, because they close it or play on in it. A test that
 * finds a bunny with OpenHatsUntilBunnyIsFound goes on with CloseRewardPanel. After an input or a
 * shift of the clock the game has to run for a moment before its state is checked.
 */
using Tests.FeaturesTests;
using Tests.TasksTests;

namespace Tests.HatTrickTests;

public sealed class HatTrickGameplayTests
{
    /// <summary>
    /// 47 hours are 169,200 seconds. After a shift by this much the handler reports the event as
    /// finished, which EndEventWhileItsPopupIsOpen asserts.
    /// </summary>
    private const int SecondsFromGameStartToAfterEvent = 47 * 3600;

    /// <summary>
    /// 2,419,200 seconds. A restart after this time finds the old run finished, and the next run
    /// can be joined.
    /// </summary>
    private const int SecondsInFourWeeks = 28 * 86_400;

    [Fact]
    public void TheTutorialLeadsToTheFirstOpenedHat()
    {
        using var game = new HatTrickTestGame(hasTutorials: true);
        AcceptInvitation(game);
        AssertTutorialEndsWithFirstOpenedHat(game);
    }

    [Fact]
    public void TheTutorialStartsAgainAfterACrashAndLeadsToTheFirstOpenedHat()
    {
        using var game = new HatTrickTestGame(hasTutorials: true);
        AcceptInvitation(game);
        // FeatureChoice is the last of the expected steps, so the crash comes when nearly the
        // whole tutorial has been played but the first hat has not been opened.
        new TutorialAutoPlayer(game).PlayUntilStep((int)TutorialStepId.FeatureChoice);
        game.SaveThenCrashAndWaitForTaskStrip();
        game.GoHome();
        // The invitation was accepted before the crash and must not come back, so nothing is
        // pressed here before the tutorial goes on.
        Assert.Null(game.ShownEventState);
        AssertTutorialEndsWithFirstOpenedHat(game);
    }

    private static void GiveSticks(HatTrickTestGame game, int count) => game.GiveEventCurrency(count);

    /// <summary>
    /// Needs the invitation on the screen. The second before the button is pressed gives the popup
    /// time to accept input.
    /// </summary>
    private static void AcceptInvitation(HatTrickTestGame game)
    {
        Assert.Equal(RecurringEventState.StartTime, game.ShownEventState);
        game.RunFor(1);
        game.PressPlayButton();
    }

    /// <summary>
    /// Creates its own follower, whose list of seen steps starts empty. After a crash the four
    /// steps in this order therefore prove that the tutorial started again from its beginning.
    /// </summary>
    private static void AssertTutorialEndsWithFirstOpenedHat(HatTrickTestGame game)
    {
        var follower = new TutorialAutoPlayer(game);
        // The event becomes active at the end of the tutorial, so this condition ends the play.
        // The timeout keeps a stuck tutorial from running on.
        follower.PlayUntil(() => game.HatTrickHandler.IsActive, timeoutSeconds: 120);
        TutorialStepId[] steps =
        [
            TutorialStepId.FeatureIcon,
            TutorialStepId.FeaturePurpose,
            TutorialStepId.FeatureInfoButton,
            TutorialStepId.FeatureChoice,
        ];
        Assert.Equal(steps, follower.SeenSteps);
        // A run starts with 3 sticks and the hat costs 1, which leaves 2. One stick found in the
        // hat makes it 3 again.
        game.RunFor(4);
        // The player may have found a new stick in the hat.
        Assert.InRange(game.StickCount, 2, 3);
        Assert.Equal(RecurringEventState.Active, game.ShownEventState);
    }

    [Fact]
    public void ClosingTheInvitationWithEscapeOpensTheEvent()
    {
        using var game = new HatTrickTestGame();
        game.RunFor(1);
        game.PressKey(Key.Escape);
        // Escape does not decline the event. The wait for the main popup is the whole check.
        game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup));
    }

    [Fact]
    public void ClosingTheInvitationWithItsButtonOpensTheEvent()
    {
        using var game = new HatTrickTestGame();
        game.RunFor(1);
        game.Tap("HatTrickPopup/CloseButton");
        game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup));
    }

    /// <summary>
    /// Depends on the helper, which joins the event but opens no hat, so nothing has been won when
    /// the button is tapped.
    /// </summary>
    [Fact]
    public void TappingTheButtonOfWonRewardsBeforeTheFirstRewardShowsThatThereAreNone() =>
        AssertTapShowsMessage("HatTrickMainPopup/WonRewardsButton", "Nothing in it yet!");

    [Fact]
    public void TappingTheStickCounterExplainsHowToGetSticks() =>
        // The game's texts call the sticks canes.
        AssertTapShowsMessage("Sticks/StickButton", "Tap your bags to fill the bar. A full bar brings canes.");

    /// <summary>
    /// Enters the event popup from the icon on the home screen, taps the button and looks for the
    /// message among the active warnings. The text must match exactly, and other warnings may be
    /// shown beside it.
    /// </summary>
    private static void AssertTapShowsMessage(string button, string message)
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        game.GoHome();
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(2);
        game.Tap(button);
        game.RunFor(0.3f);
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast =>
            toast.Node.GetComponentInChildren<Label>()!.Text == message
        );
    }

    [Fact]
    public void ACheatResetsThePickedHatsOnlyIfItChangesTheStep()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        // The same object is read after both cheats, so the test also fails if a cheat replaces
        // the save instead of changing it.
        var save = game.HatTrickHandler.SavedHatTrick;
        save.PickedHats.Add(1);

        // Changes the stick count and leaves the step alone, so the picked hat must remain.
        HatTrickCheats.ChangeSavedEvent(trick => trick.CurrentRun.SavedEvent.EventCurrency = 7);
        Assert.Equal(7, game.StickCount);
        Assert.Single(save.PickedHats);

        // Picked hats are stored as indices into the hats of the current level. On step 3 they
        // would mark the wrong hats, so the jump has to clear them.
        HatTrickCheats.ChangeSavedEvent(trick => trick.Progress.JumpToStep(3, points: 0));
        Assert.Equal(3, game.HatTrickHandler.Progress.CurrentStepNumber);
        Assert.Empty(save.PickedHats);
    }

    [Fact]
    public void ACheatSetsTheLevelAndTheRoundAndRefusesAnUnknownLevel()
    {
        // CycleCount holds completed rounds, while the cheat takes the number of the round to
        // play. Round 3 is therefore stored as 2.
        const int UnknownLevel = 99,
            RoundsBeforeThird = 2;
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        HatTrickCheats.SetHatLevel(level: 2, round: 3);
        Assert.Equal(2, game.HatTrickHandler.Progress.CurrentStepNumber);
        Assert.Equal(RoundsBeforeThird, game.HatTrickHandler.SavedHatTrick.CycleCount);
        Assert.Throws<CheatRefusedException>(() => HatTrickCheats.SetHatLevel(UnknownLevel));
    }

    [Fact]
    public void ACheatResetsTheEventToItsFirstLevelAndRoundWithoutSticks()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        // Moves both the level and the round away from their first values, so that the reset has
        // something to undo.
        HatTrickCheats.SetHatLevel(level: 2, round: 3);
        HatTrickCheats.ResetHatTrick();
        game.RunFor(0.2f);
        // The cheat must also reset the saved event.
        game.SaveThenCrashAndWaitForTaskStrip();
        // These values are read through the handler after the crash, so they come from what was
        // saved and not from what the cheat left in memory.
        Assert.Equal(0, game.StickCount);
        Assert.Equal(1, game.HatTrickHandler.Progress.CurrentStepNumber);
        Assert.Equal(0, game.HatTrickHandler.SavedHatTrick.CycleCount);
    }

    [FactWithGameFonts]
    public void TheBunnyOfTheLastLevelGrantsTheGrandRewardAndStartsTheNextRound()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        // A round has six levels. The test starts on the fifth, so that two bunnies complete it.
        const int LastLevel = 6;
        OpenLevelBeforeLastWithManySticks();
        AssertNewSticksAreCountedAtOnce();
        // Read before the first hat is opened, because the comparison below adds up the gems of
        // two levels and of the grand reward.
        var gems = game.User.Gem;
        var scenario = new FeatureScenario(game, hasClips: true)
            .Tap("HatTrickMainPopup/ChestButton")
            .PerformActionAndRecord("a bunny", game.OpenHatsUntilBunnyIsFound)
            .PerformActionAndRecord("go on", game.CloseRewardPanel);
        Assert.Equal(LastLevel, game.HatTrickHandler.GetCurrentEventLevel());
        AssertPopupShowsAllRewardsOfTheLevel();
        // The last bunny needs two panels closed: the first shows the rewards of level 6, the
        // second the grand reward.
        scenario
            .PerformActionAndRecord("the last one", game.OpenHatsUntilBunnyIsFound)
            .PerformActionAndRecord("go on to the grand prize", game.CloseRewardPanel)
            .PerformActionAndRecord("take it", game.CloseRewardPanel);
        // Kept until the next round has been joined, to show that a new round resets the level but
        // not the sticks.
        var sticks = game.StickCount;
        const int GemsOfFifthLevel = 4,
            GemsOfLastLevel = 3,
            GemsOfGrandReward = 11;
        // The three rewards add 4 + 3 + 11 = 18 gems. They are counted before the presentation is
        // closed, so they must have been granted by then.
        Assert.Equal(gems + GemsOfFifthLevel + GemsOfLastLevel + GemsOfGrandReward, game.User.Gem);
        Assert.Equal(1, game.HatTrickHandler.CountCompletedRoundsOfAllLevels());
        Assert.Equal(nameof(RewardPresentationPopup), game.PopupName);
        scenario.PerformActionAndRecord("see what it was", game.CloseRewardPresentation);
        // The next round has to be joined like the first one. Only then does the player count as
        // having started.
        game.JoinEvent();
        Assert.Equal(1, game.HatTrickHandler.GetCurrentEventLevel());
        Assert.Equal(sticks, game.StickCount);
        Assert.True(game.HatTrickHandler.CurrentRun.HasPlayerStarted);
        scenario.CompareWithSnapshot("HatTrick-encore");

        void OpenLevelBeforeLastWithManySticks()
        {
            game.CallCheat("SetHatLevel", $"level={LastLevel - 1}");
            // The cheat restarts the game on the board, while the icon tapped below is on the home
            // screen.
            game.GoHome();
            GiveSticks(game, 40);
            game.Tap("RecurringEventHomeIcon/Button");
            game.RunFor(2);
        }

        void AssertNewSticksAreCountedAtOnce()
        {
            GiveSticks(game, 2);
            // Two frames leave no time for an animation, so the counter of the open popup has to
            // take the new value directly.
            game.RunFrames(2);
            Assert.Equal($"{game.StickCount}", PopupManager.FindActivePopup<HatTrickMainPopup>()!.CurrencyCountText.Text);
        }

        void AssertPopupShowsAllRewardsOfTheLevel()
        {
            // Counts active views only, so that reward views which are present but hidden do not
            // count as shown.
            var shownRewards = PopupManager
                .FindActivePopup<HatTrickMainPopup>()!
                .RewardsForFindingBunnyLayout.Node.GetComponentsInChildren<RewardView>(activeOnly: true);
            Assert.Equal(game.HatTrickHandler.CurrentEventLevelRewards.Count, shownRewards.Count);
        }
    }

    [Fact]
    public void ThePanelOfWonRewardsIsLargeEnoughForAllOfThem()
    {
        using var game = new HatTrickTestGame();
        WinFirstLevelAndOpenPanelOfWonRewards(game, out var itemRewardCount);
        var panel = PopupManager.FindActivePopup<HatTrickMainPopup>()!.WonRewardsTooltip.Node;
        var rewards = panel.GetComponentsInChildren<RewardView>(activeOnly: true);
        // The level also grants coins, and the other hats may have contained side rewards.
        const int CoinReward = 1;
        var sideRewardCount = game.HatTrickHandler.Progress.Steps[0].SupRewards.Count;
        // Six items and the coins make 7 the lower bound. Side rewards raise only the upper bound,
        // because each is won only if its hat was opened before the bunny was found.
        Assert.InRange(rewards.Count, itemRewardCount + CoinReward, itemRewardCount + CoinReward + sideRewardCount);
        Assert.Equal(game.HatTrickHandler.WonRewards.Count, rewards.Count);
        // If the lower and the upper corner of a reward are inside the panel, so is the whole
        // reward. The margin of 0.01 allows for rounding.
        Assert.All(rewards.SelectMany(reward => (Vector2[])[reward.Node.WorldRect.Min, reward.Node.WorldRect.Max]), corner =>
            Assert.True(panel.WorldRect.Expand(0.01f).Contains(corner))
        );
    }

    [Fact]
    public void LeavingTheEventPopupPresentsTheWonRewardsAndRemovesThemFromItsPanel()
    {
        using var game = new HatTrickTestGame();
        WinFirstLevelAndOpenPanelOfWonRewards(game, out _);
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup));
        game.CloseRewardPresentation();
        // WonRewards holds what has not been presented yet, so closing the presentation has to
        // empty it.
        Assert.Empty(game.HatTrickHandler.WonRewards);
    }

    /// <summary>
    /// Joins the event, wins level 1 with six known items and ends with the panel of won rewards
    /// open. The caller gets the number of items, without the coins and the side rewards that the
    /// level may add.
    /// </summary>
    private static void WinFirstLevelAndOpenPanelOfWonRewards(HatTrickTestGame game, out int itemRewardCount)
    {
        game.JoinEvent();
        int[] setsOfWonItems =
        [
            ItemCodes.MakeupBagSetId,
            ItemCodes.MakeupSetId,
            ItemCodes.HairSetId,
            ItemCodes.SportsBagSetId,
            ItemCodes.SportswearSetId,
            ItemCodes.SportsGearSetId,
        ];
        // Steps[0] is level 1. Its items have to be replaced before the bunny is found, because
        // finding it grants them.
        game.HatTrickHandler.Progress.Steps[0].Items = [.. setsOfWonItems.Select(set => new ItemReward { SetId = set, Level = 1 })];
        GiveSticks(game, 40);
        game.OpenHatsUntilBunnyIsFound();
        game.CloseRewardPanel();
        // The button opens and closes the panel in turn, so three taps leave it open. A panel that
        // added its rewards again on each opening would show too many of them here.
        for (var tap = 0; tap < 3; tap++, game.RunFor(1))
            game.Tap("HatTrickMainPopup/WonRewardsButton");
        itemRewardCount = setsOfWonItems.Length;
    }

    /// <summary>The tap must close the panel without opening the hat.</summary>
    [Theory]
    [InlineData("LevelBar/ChestButton", "LevelBar/GrandPrizeTooltip")]
    [InlineData("HatTrickMainPopup/WonRewardsButton", "HatTrickMainPopup/WonRewardsTooltip")]
    public void ATapThatClosesAPanelCostsNoStick(string buttonThatOpensPanel, string panelName)
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        GiveSticks(game, 40);
        // The panel opens only if the player has won something.
        game.OpenHatsUntilBunnyIsFound();
        game.CloseRewardPanel();
        var hat = HeadlessEngine.FindVisibleNode("HatTrickHatView/HatButton")!;
        // The position is taken in screen coordinates while the hat is free. The taps below then
        // hit the same point, whatever lies over it.
        var (sticks, hatPosition) = (game.StickCount, Camera.WorldToScreen(hat.WorldRect.Center));
        game.Tap(buttonThatOpensPanel);
        game.RunFor(1);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(panelName));

        // The open panel uses up this tap, so the hat stays closed and no stick is spent.
        game.Tap(hatPosition);
        game.RunFor(1);
        Assert.Null(HeadlessEngine.FindVisibleNode(panelName));
        Assert.Equal(sticks, game.StickCount);
        // Now that the panel is closed, the same tap opens the hat.
        game.Tap(hatPosition);
        game.RunFor(1);
        Assert.Equal(sticks - 1, game.StickCount);
    }

    [Fact]
    public void AfterReopeningThePopupOnlyTheHatsThatAreStillClosedCanBeTapped()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        // Hats are numbered from 0. With 8 hats the last one is 7, and the range below yields 0 to
        // 6.
        var lastHat = game.HatTrickHandler.GetHatCountOfCurrentEventLevel() - 1;
        var allHatsExceptLast = Enumerable.Range(0, lastHat);
        // Writes to the save directly, without any taps. The open popup does not take part in
        // this, so it is closed and opened again before its hats are checked.
        game.HatTrickHandler.SavedHatTrick.PickedHats = [.. allHatsExceptLast];
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.HatTrickHandler.OpenEventPopup();
        game.RunFor(3);
        var hats = Node.Root.GetComponentsInChildren<HatTrickHatView>();
        // Exactly one hat may have an active button. The two comparisons below then prove that
        // this hat shows its figure and that the others show their stands.
        var last = Assert.Single(hats, hat => hat.HatButton.Node.Active);
        // An opened hat leaves only its stand behind.
        Assert.Equal([last], hats.Where(hat => hat.HatFigure.Node.Active));
        Assert.Equal(hats.Except([last]), hats.Where(hat => hat.HatStandPicture.Node.Active));
    }

    [Fact]
    public void TheTaskStripIconAddsEarnedSticksWhenTheyArriveAndOtherSticksAtOnce()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        GoToBoard(game);
        var sticksBefore = game.StickCount;
        // The earned sticks fly to the icon for some seconds.
        FillTwoEnergyBarsAndStartThird(game);
        game.RunFor(0.2f);
        const int GivenSticks = 5,
            BoughtSticks = 12;
        GiveSticks(game, GivenSticks);
        game.RunFor(0.05f);
        // The sticks from the two full bars must not be on the icon yet, so the text is compared
        // with a sum of known amounts and not with StickCount.
        Assert.Equal($"{sticksBefore + GivenSticks}", GetStickCountTextOnIcon(game));
        BuySticks(game, BoughtSticks);
        game.RunFor(0.05f);
        // Given and bought sticks add up while the earned ones are still flying: 5 + 12 = 17 more
        // than before.
        Assert.Equal($"{sticksBefore + GivenSticks + BoughtSticks}", GetStickCountTextOnIcon(game));

        const float SecondsUntilEarnedSticksArrive = 12;
        game.RunFor(SecondsUntilEarnedSticksArrive);
        AssertIconMatchesSticksAndEnergy(game);
    }

    [Fact]
    public void TheTaskStripIconShowsAllSticksAtOnceWhileAPopupCoversIt()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        GoToBoard(game);
        FillTwoEnergyBarsAndStartThird(game);
        // The popup opens after the bars have been filled, so the icon is covered when the earned
        // sticks are already due to fly.
        OpenPopupThatCoversIcon();
        game.RunFor(0.2f);
        GiveSticks(game, 5);
        game.RunFor(0.05f);
        BuySticks(game, 12);
        // About 0.4 seconds have passed since the bars were filled. That is far less than the
        // flight takes, so the icon can match only if it did not wait for it.
        game.RunFor(0.15f);
        AssertIconMatchesSticksAndEnergy(game);

        static void OpenPopupThatCoversIcon() => EarnCoinsPopup.Open();
    }

    /// <summary>
    /// Bars are numbered from 0, and each call spends exactly what its bar needs, so nothing is
    /// carried over. The last call puts 1 energy into the third bar, which
    /// AssertIconMatchesSticksAndEnergy expects to find there.
    /// </summary>
    private static void FillTwoEnergyBarsAndStartThird(HatTrickTestGame game)
    {
        SpendEnergy(game, game.HatTrickHandler.GetEnergyNeededForFullBar(0));
        SpendEnergy(game, game.HatTrickHandler.GetEnergyNeededForFullBar(1));
        SpendEnergy(game, 1);
    }

    /// <summary>
    /// Reports the spent energy to the handler directly, so a test can spend any amount at once and
    /// needs no spawner on the board.
    /// </summary>
    private static void SpendEnergy(HatTrickTestGame game, int energy) =>
        game.HatTrickHandler.OnSpawnerTapped(new(HasSpentEnergy: true, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    /// <summary>
    /// Grants the sticks as the content of a shop offer, so that the icon is tested with a second
    /// source beside GiveSticks. The event is found by its ID.
    /// </summary>
    private static void BuySticks(HatTrickTestGame game, int count) =>
        ShopSpecialOfferPackage.GrantEventCurrencyAndSaveContentsForNextEventRun(
            new() { EventID = game.HatTrickHandler.ID, EventCurrency = count },
            "test"
        );

    /// <summary>
    /// The icon must exist, so the event has to be joined and the game brought to the board first.
    /// </summary>
    private static string GetStickCountTextOnIcon(HatTrickTestGame game) =>
        ((HatTrickIcon)game.HatTrickHandler.TaskStripIcon!).CurrencyBadge.NotificationText.Text;

    /// <summary>Checks the icon before and after one stick is spent.</summary>
    private static void AssertIconMatchesSticksAndEnergy(HatTrickTestGame game)
    {
        var icon = (HatTrickIcon)game.HatTrickHandler.TaskStripIcon!;
        Assert.Equal($"{game.StickCount}", GetStickCountTextOnIcon(game));
        // The index of the third bar, counted from 0. Two bars have been filled before, and the
        // third holds 1 energy.
        const int ThirdBar = 2;
        Assert.Equal($"1/{game.HatTrickHandler.GetEnergyNeededForFullBar(ThirdBar)}", icon.ProgressBar.ProgressText!.Text);
        Assert.Equal($"+{game.HatTrickHandler.GetSticksForFullEnergyBar(ThirdBar)}", icon.StickRewardCountText.Text);

        // Spending has to reach the icon as quickly as getting sticks does. It also means that the
        // player has one stick less when this helper returns.
        game.HatTrickHandler.SpendOneCurrencyUnit();
        game.RunFor(0.05f);
        Assert.Equal($"{game.StickCount}", GetStickCountTextOnIcon(game));
    }

    [Fact]
    public void TheCountdownOfTheTaskStripIconRunsWhileThePlayerIsIdle()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        GoToBoard(game);
        var countdown = ((HatTrickIcon)game.HatTrickHandler.TaskStripIcon!).Countdown.CountdownText;
        var before = countdown.Text;
        // One hour and 100 seconds, enough to change the text even if it shows no unit smaller
        // than hours.
        const int HourAndABit = 3700;
        Device.AdvanceVirtualTime(HourAndABit);
        // The countdown gets more than a second of running frames to refresh its text, without any
        // input.
        game.RunFor(1.5f);
        Assert.NotEqual(before, countdown.Text);
    }

    [Fact]
    public void EnergySpentAfterTheEventGivesNoSticks()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        GoToBoard(game);
        var sticks = game.StickCount;
        game.ShiftClock(SecondsFromGameStartToAfterEvent);
        // Lets the game notice the end of the event before the energy is spent.
        game.RunFor(1);
        const int EnergyForSeveralSticks = 500;
        // The energy goes straight to the handler, so it is the handler that has to ignore it
        // after the end.
        SpendEnergy(game, EnergyForSeveralSticks);
        Assert.Equal(sticks, game.StickCount);
    }

    /// <summary>A tap on a spawner drops a number with the spent energy onto the energy bar.</summary>
    [Fact]
    public void TheEnergyBarGrowsOnlyWhenTheFallingEnergyAmountReachesIt()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        GoToBoard(game);
        // Empties the board, so that the spawner can be put on the cell that is tapped and the
        // items it drops find room.
        game.Board.Placer.RemoveItemsWhere(_ => true);
        game.PutItem($"{ItemCodes.MakeupBagLevel4} full", 3, 4);
        // The first tap only selects the spawner.
        game.Tap("3,4");
        game.RunFor(1);
        var icon = (HatTrickIcon)game.HatTrickHandler.TaskStripIcon!;
        var fallingNumber = icon.AddedEnergyText;
        List<string> shownTexts = [];
        // Set after the selecting tap, so the first recorded text is the untouched bar with 0
        // energy.
        game.FrameCompleted = RecordShownText;
        game.Tap("3,4");
        game.RunUntil(() => fallingNumber.Node.Active);
        game.RunFor(0.2f);
        // The energy of these two taps is shown as one number, because the number of the first tap is still falling.
        game.Tap("3,4");
        game.RunFor(0.2f);
        game.Tap("3,4");
        game.RunFor(4);
        var full = game.HatTrickHandler.GetEnergyNeededForFullBar(0);
        // The bar changes only when a number has landed: +1 over 0 becomes 1, then +2 over 1
        // becomes 3.
        Assert.Equal([$"0/{full}", $"+1 over 0/{full}", $"1/{full}", $"+2 over 1/{full}", $"3/{full}"], shownTexts);

        // Runs after each frame and adds a text only if it differs from the last one. Many equal
        // frames thus become one entry, and the list shows the order of the changes.
        void RecordShownText()
        {
            var barText = icon.ProgressBar.ProgressText!.Text;
            var text = fallingNumber.Node.Active ? $"{fallingNumber.Text} over {barText}" : barText;
            if (shownTexts.LastOrDefault() != text)
                shownTexts.Add(text);
        }
    }

    [Fact]
    public void AfterTheLastBunnyOfARoundIsFoundOnTheBoardTheNextRoundStartsOnTheHomeScreen()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        const int LastLevel = 6;
        // This cheat restarts the game on the board.
        game.CallCheat("SetHatLevel", $"level={LastLevel}");
        GiveSticks(game, 40);
        game.RunFor(2);
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        // Opens the popup over the board without going home, because the test is about a round
        // that ends there.
        game.HatTrickHandler.OpenEventPopup();
        game.RunFor(2);
        game.OpenHatsUntilBunnyIsFound();
        // The second panel shows the grand reward of the round.
        game.CloseRewardPanel();
        game.CloseRewardPanel();
        game.CloseRewardPresentation();
        // StartTime means that the player is invited to the next round. Reaching it must have
        // taken the game from the board to the home screen.
        game.RunUntil(() => game.ShownEventState == RecurringEventState.StartTime);
        Assert.Equal("home", game.ScreenName);
    }

    [Theory]
    [InlineData("while the hat opens", 0.2f)]
    [InlineData("after the bunny has jumped out", 2)]
    public void ACrashDoesNotUndoAWonLevel(string momentOfCrash, float secondsAfterLastTap)
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        GiveSticks(game, 9);
        OpenHatsUntilFirstLevelIsWon();
        game.RunFor(secondsAfterLastTap);
        var (coins, sticks) = (game.User.Coin, game.StickCount);
        const int CoinsOfFirstLevel = 20;
        // The reward panel is never closed in this test, so the coins must be granted when the
        // bunny is found and not when the player goes on.
        Assert.True(coins >= CoinsOfFirstLevel);

        game.SaveThenCrashAndWaitForTaskStrip();
        Assert.True(game.HatTrickHandler.GetCurrentEventLevel() == 2, $"The level was lost in a crash {momentOfCrash}");
        Assert.Equal(coins, game.User.Coin);
        Assert.Equal(sticks, game.StickCount);
        // The picked hats belong to the level that was won. If they survived, hats of level 2
        // would already be open.
        Assert.Empty(game.HatTrickHandler.SavedHatTrick.PickedHats);

        void OpenHatsUntilFirstLevelIsWon()
        {
            for (var hats = 0; game.HatTrickHandler.GetCurrentEventLevel() == 1; hats++)
            {
                // Ends the test after 40 hats without a win, instead of looping on.
                Assert.InRange(hats, 0, 40);
                game.RunUntil(() => game.AcceptsInput);
                game.Tap("HatTrickHatView/HatButton");
                // Kept short so that the loop notices the win soon after the tap. With 0.2 seconds
                // added, the crash comes about a quarter of a second after it.
                game.RunFor(0.05f);
            }
        }
    }

    [Fact]
    public void AReturningPlayerGetsCoinsForTheSticksOfThePreviousEventRunAndStartsWithoutProgress()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        game.OpenHatsUntilBunnyIsFound();
        game.CloseRewardPanel();
        // Read after the rewards of the level have been granted, so the later difference in coins
        // comes from the exchanged sticks alone.
        var (coins, remainingSticks) = (game.User.Coin, game.StickCount);
        SaveProgressOfEventRun();
        game.Restart(SecondsInFourWeeks);
        game.GoHome();
        Assert.Equal(RecurringEventState.Finished, game.ShownEventState);

        game.JoinNextEventRun();
        // With 2 sticks left, for example, the player gets 4 coins.
        Assert.Equal(coins + CoinsPerStick * remainingSticks, game.User.Coin);
        AssertEventRunStartsWithoutProgress();

        void SaveProgressOfEventRun()
        {
            // Each of these values differs from its value at the start of a run, so a field that
            // the next run does not reset is noticed.
            var save = game.HatTrickHandler.SavedHatTrick;
            save.PickedHats = [1];
            save.CycleCount = 1;
            save.RewardIndex = 2;
        }

        void AssertEventRunStartsWithoutProgress()
        {
            // The old sticks have become coins, so the new run has just its starting stock and not
            // the sum of both.
            const int SticksAtStart = 3;
            Assert.Equal(1, game.HatTrickHandler.GetCurrentEventLevel());
            Assert.Equal(SticksAtStart, game.StickCount);
            // Read from the handler again, because the game has been restarted since the old
            // values were written.
            var save = game.HatTrickHandler.SavedHatTrick;
            Assert.Empty(save.PickedHats);
            Assert.Equal(0, save.CycleCount);
            Assert.Equal(0, save.RewardIndex);
        }
    }

    /// <summary>
    /// The rate at which sticks left at the end of a run are exchanged: 3 sticks bring 6 coins.
    /// </summary>
    private const int CoinsPerStick = 2;

    [Fact]
    public void SticksThatRemainAfterTheEndOfTheEventAreExchangedForCoins()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        EndEventWhileItsPopupIsOpen(game);
        // The player can still use sticks until the popup closes. Only the remaining ones are exchanged.
        OpenOneMoreHat(game);
        // Computed after the last hat, because that hat costs a stick and may bring coins or a new
        // stick.
        var expectedCoins = game.User.Coin + CoinsPerStick * game.StickCount;
        CloseEventPopupSoThatEndPopupOpens(game);
        game.RunFor(1);
        // The end popup is answered with its play button, which leads to the popup about the
        // conversion.
        game.PressPlayButton();
        game.RunFor(1);
        Assert.Equal(nameof(RecurringEventCurrencyConversionPopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(3);
        Assert.Equal("none", game.PopupName);
        Assert.Equal(expectedCoins, game.User.Coin);
    }

    [Fact]
    public void ACrashAtTheEndOfTheEventDoesNotExchangeRemainingSticksTwice()
    {
        using var game = new HatTrickTestGame();
        game.JoinEvent();
        EndEventWhileItsPopupIsOpen(game);
        // The player can still use sticks until the popup closes. Only the remaining ones are exchanged.
        OpenOneMoreHat(game);
        var expectedCoins = game.User.Coin + CoinsPerStick * game.StickCount;
        // The sticks are exchanged as soon as the end popup opens.
        CloseEventPopupSoThatEndPopupOpens(game);
        // The end popup is open but has not been answered, so the crash falls between the exchange
        // and the player's confirmation.
        game.RunFor(0.5f);
        game.SaveThenCrashAndWaitForTaskStrip();
        game.GoHome();
        // The end popup must not return after the crash. The coins below then show that the
        // exchange was saved and was not repeated.
        Assert.Equal("none", game.PopupName);
        Assert.Equal(expectedCoins, game.User.Coin);
    }

    /// <summary>
    /// The handler reports Finished as soon as the clock has passed the end, but the shown state
    /// stays Active while the popup is open. Tests rely on this gap to go on playing after the end.
    /// </summary>
    private static void EndEventWhileItsPopupIsOpen(HatTrickTestGame game)
    {
        game.ShiftClock(SecondsFromGameStartToAfterEvent);
        game.RunFor(1);
        Assert.Equal(RecurringEventState.Finished, game.HatTrickHandler.EventState);
        Assert.Equal(RecurringEventState.Active, game.ShownEventState);
    }

    private static void OpenOneMoreHat(HatTrickTestGame game)
    {
        game.Tap("HatTrickHatView/HatButton");
        game.RunFor(4);
        // The run is on level 1 before the tap, so a higher level means that this hat held the
        // bunny. Its reward panel is then open and has to be closed before the popup can be left.
        var hasFoundBunny = game.HatTrickHandler.GetCurrentEventLevel() > 1;
        if (hasFoundBunny)
            game.CloseRewardPanel();
        // The player may have found a new stick in the hat.
        Assert.InRange(game.StickCount, 2, 3);
    }

    /// <summary>
    /// Keeps the order in which the game shows things: Escape leaves the event popup, then the won
    /// rewards are presented, and the end popup follows after that.
    /// </summary>
    private static void CloseEventPopupSoThatEndPopupOpens(HatTrickTestGame game)
    {
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.CloseRewardPresentation();
        game.RunFor(2);
        Assert.Equal(RecurringEventState.Finished, game.ShownEventState);
    }

    /// <summary>
    /// Expects the event popup to be open, since Escape has to close it. The player may then be on
    /// the home screen or on the board already, so the play button is tapped only on the former.
    /// </summary>
    private static void GoToBoard(HatTrickTestGame game)
    {
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.RunFor(1);
        if (game.ScreenName == "home")
            game.Tap("PlayButtonView/PlayButton");
        game.RunFor(3);
        // Fails here with a description of the game, rather than later in a test that would tap or
        // read the icon on the wrong screen.
        Assert.True(game.ScreenName == "board" && game.AcceptsInput, game.DescribeGameState());
    }
}
