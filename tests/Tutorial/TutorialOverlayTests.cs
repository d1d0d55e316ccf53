/*
 * Runs the tutorial overlay in a simulated game and checks when a step opens, what its speech or
 * hand shows, when it gives way to other parts of the screen and what completes it. Most tests
 * start a game at a level with a few steps to learn, prepare the board, coins or progress, let
 * simulated time pass and then read the active step, the overlay and the open popup. The order
 * matters, because the overlay reacts in the frames that run after the preparation. Some tests
 * reach the running game through static instances and the event bus, so a game must have been
 * started before. The placement of the speech box is tested as a plain calculation without a game.
 */
using Tests.StartupTests;
using Tests.TasksTests;
using static Tests.ItemCodes;
using Step = RibbonRoom.TutorialStepId;

namespace Tests.TutorialTests;

public sealed class TutorialOverlayTests
{
    [Fact]
    public void SpeechCoversTheHomeScreenUntilThePlayerHasTappedThroughAllPages()
    {
        // The keys are passed in the event and looked up again in the texts, so the test does not
        // depend on the wording.
        const string FirstPageKey = "TutorialStep15_1",
            SecondPageKey = "TutorialStep15_2";
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.NewCharacterSpeaks);
        game.Tap("HomeButton");
        game.RunFor(3);
        // Raises the event directly instead of playing up to an unlocked character.
        EventBus<HomeScreenEvents.UnlockCharacterClicked>.Raise(new([FirstPageKey, SecondPageKey]));
        game.RunFor(0.6f);
        var speech = game.Overlay.TextBox.CharacterSpeechText;
        // The text appears letter by letter. After 0.6 seconds at least one glyph and not yet the
        // last one must be visible, or the first tap below would turn the page instead of
        // completing it.
        Assert.InRange(speech.VisibleGlyphCount, 1, speech.GlyphCount - 1);
        // The button is looked for again at the end, when the speech has made room for it.
        Assert.Null(HeadlessEngine.FindVisibleNode("PlayButton"));

        // The first tap only shows the rest of the page.
        TapAndWait();
        Assert.Equal(LocalizedTexts.Get(FirstPageKey), speech.Text);
        // Escape turns the page, because no popup is open.
        game.PressKey(Key.Escape);
        game.RunFor(0.1f);
        Assert.Equal(LocalizedTexts.Get(SecondPageKey), speech.Text);
        // This tap shows the rest of the second page, and the next one ends the speech.
        TapAndWait();
        // The page is still the second one and the step still active, so this tap has only
        // completed the text.
        Assert.Equal(LocalizedTexts.Get(SecondPageKey), speech.Text);
        Assert.Equal(Step.NewCharacterSpeaks, game.ActiveStepId);

        // The step comes again for other characters.
        TapAndWait();
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.False(game.Player.IsTutorialStepCompleted(Step.NewCharacterSpeaks));
        game.RunFor(1);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("PlayButton"));

        void TapAndWait()
        {
            // The middle of the screen is no button of its own, so the tap shows that the speech
            // takes taps anywhere.
            game.Tap(Screen.Size / 2);
            game.RunFor(0.1f);
        }
    }

    /// <summary>The panel of a speech box centered at 0 reaches from -190 to 62. It may cover a text completely, but not in part.</summary>
    [Theory]
    [InlineData(-80, 40, true)]
    [InlineData(300, 40, true)]
    // The text sticks out below, above, and on both sides.
    [InlineData(-210, 40, false)]
    [InlineData(40, 40, false)]
    [InlineData(-300, 500, false)]
    public void SpeechBoxMovesOnlyIfItWouldCoverPartOfAText(float textBottom, float textHeight, bool staysInPlace)
    {
        // The text is wider than the box, so only its vertical position decides. From -80 to -40
        // it lies inside the panel and from 300 to 340 above it, and the box stays. From -210 to
        // -170 it crosses the lower edge at -190, from 40 to 80 the upper edge at 62, and from
        // -300 to 200 both, and the box moves.
        var text = new Rect(-500, textBottom, 1000, textHeight);
        var centerY = TutorialTextBoxPlacement.FindTextBoxCenterY(
            height: 400,
            targetY: 0,
            prefersBelowTarget: false,
            avoidedAreas: [],
            buttonAreas: [text]
        );
        // The target is at 0 and nothing else is to be avoided, so a center of 0 means that the
        // box has not moved.
        Assert.Equal(staysInPlace, centerY == 0);
    }

    [Fact]
    public void FirstMakeoverIsDueAsSoonAsThePlayerHasEnoughCoins()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2);
        // The cheapest active makeover sets the limit, since being able to pay for one is enough.
        var price = CurrentGame.MainBoardData.MakeoverData.GetActiveTasks(game.Player.Meta).Min(task => task.CoinAmount);
        // The icon beside the customers leads to the makeover.
        var rewardsArea = Node.Root.GetComponentInChildren<RewardsAreaAndMakeoverIcon>()!;

        // One coin below the price and the exact price test both sides of the limit. The tutorial
        // and the icon must change at the same amount.
        SetCoins(price - 1);
        Assert.False(MakeoverListTutorialStep.CanAffordMakeover());
        Assert.False(rewardsArea.IsMakeoverIconVisible);

        SetCoins(price);
        Assert.True(MakeoverListTutorialStep.CanAffordMakeover());
        Assert.True(rewardsArea.IsMakeoverIconVisible);

        void SetCoins(int coins)
        {
            game.User.Coin = coins;
            // Raised after the coins are set, so that listeners find the new amount when they
            // react.
            EventBus<PlayerDataEvents.CurrencyChanged>.Raise(new((int)CollectableType.Coin, 0, ""));
        }
    }

    [Fact]
    public void MailThatCompletesTutorialStepsClosesTheOpenStep()
    {
        using var game = new TutorialTestGame();
        // The features are enabled before the game starts with its tutorials.
        HeadlessGame.EnableGameFeatures("Inbox", "Leaderboard");
        game.StartWithTutorials(playerLevel: 5, Step.Bubble, Step.PopBubble);
        game.PutItem($"{MakeupLevel4} bubbled", 3, 5);
        // The step must be open before the mail arrives, because the test is about closing a step
        // that is already on the screen.
        game.RunUntil(() => game.ActiveStepId == Step.Bubble);
        SendMailThatCompletesSteps(Step.Bubble, Step.PopBubble);
        game.RunFor(2);
        Assert.Equal(Step.None, game.ActiveStepId);
        // The second step was never opened, yet it counts as completed too, so it does not follow
        // the first.
        Assert.True(game.AreStepsCompleted(Step.Bubble, Step.PopBubble));

        // The letter takes the steps as numbers separated by spaces and brings no gems.
        static void SendMailThatCompletesSteps(params Step[] steps) =>
            InboxCheats.PostLetter(gem: 0, lessons: string.Join(' ', steps.Select(step => (int)step)));
    }

    [Theory]
    [InlineData(1000, nameof(MakeoverTaskPopup))]
    [InlineData(0, "none")]
    public void AfterACharacterHasPraisedHerNewRoomTheNextMakeoverIsOfferedIfAffordable(int coinsLeft, string nextPopup)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 5, Step.CharacterLovesRoom);
        // The next makeover makes this character happy and replaces her old room.
        game.SetMakeoverProgress(character: 3, completedTaskCount: 3);
        // The player gets the price of the coming makeover plus coinsLeft. With 1000 left the next
        // makeover is offered, with 0 left no popup opens.
        game.User.Coin = CurrentGame.MainBoardData.MakeoverData.FindNextTaskOrElseFinalTask(game.Player.Meta)!.CoinAmount + coinsLeft;
        game.GoHomeAndCloseAllPopups();
        // The room is kept in a variable before the purchase, so that the check after it looks at
        // the old room and not at its replacement.
        var oldRoom = BoardSceneController.Instance!.HomeScreenService!.CharacterScene.CharacterRoom.Node;
        Assert.True(oldRoom.Active);

        BuyMakeover();
        game.RunUntil(() => game.ActiveStepId == Step.CharacterLovesRoom);
        Assert.False(oldRoom.Active);

        EndSpeech();
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.Equal(nextPopup, game.PopupName);

        void BuyMakeover()
        {
            // The buttons appear one after another: choose the task, pay, pick an option, confirm
            // it. Each is tapped only when it is visible and the game accepts input.
            foreach (var button in (string[])["TaskButton", "PayButton", "Option0", "ApplyOptionButton"])
            {
                game.RunUntil(() => game.AcceptsInput && HeadlessEngine.FindVisibleNode(button) != null);
                game.RunFor(1);
                game.Tap(button);
            }
        }

        void EndSpeech()
        {
            // The wait lets the speech finish its text, so that one tap ends it. The second wait
            // gives the next popup time to open.
            game.RunFor(3);
            game.Tap(Screen.Size / 2);
            game.RunFor(3);
        }
    }

    /// <summary>The hand appears some seconds after the prize wheel has opened.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(6, true)]
    public void StopButtonEndsThePrizeWheelTutorialEvenBeforeTheHandPointsAtIt(float secondsAfterOpening, bool isHandShown)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 6);
        // Both steps are made due again after the start and before the player goes home, where the
        // icon is explained.
        game.Player.ResetTutorialStep(Step.PrizeWheelIcon);
        game.Player.ResetTutorialStep(Step.PrizeWheelStop);
        game.Tap("HomeButton");
        game.PlayUntilStep(Step.PrizeWheelIcon);
        game.RunFor(0.6f);

        // Recording starts before the hint is followed, because that opens the wheel and with it
        // the step whose first report is expected below.
        var reports = new RecordedBusEvents<AnalyticsEvents.TutorialStartedOrFinished>();
        game.AutoPlayer.TryFollowHint();
        game.RunFor(secondsAfterOpening);
        Assert.Equal(nameof(PrizeWheelPopup), game.PopupName);
        Assert.Equal(Step.PrizeWheelStop, game.ActiveStepId);
        // One second after opening there is no hand yet, after six seconds there is. The step is
        // active in both cases, so the button must end it either way.
        Assert.Equal(isHandShown, game.Overlay.HandOrArrowTarget != null);

        game.Tap("StopButton");
        // Leaves time for the wheel to stop before the result is checked.
        game.RunFor(6);
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.True(game.AreStepsCompleted(Step.PrizeWheelIcon, Step.PrizeWheelStop));
        // The step is reported as active when it opens, and as no longer active when it is completed.
        var reportsOfStep = reports.Where(report => report.Reason == $"tutorial_{(int)Step.PrizeWheelStop}");
        // Reports of the icon step are filtered out by their reason. Exactly two must remain, so a
        // step reported twice fails the test.
        Assert.Equal([true, false], reportsOfStep.Select(report => report.IsTutorialActive));
    }

    [Theory]
    [InlineData("CharacterCollectionButton", "Card1/VisitButton")]
    [InlineData("EditCharacterIcon")]
    public void HomeScreenTutorialWaitsWhileAnotherPartOfTheScreenIsOpen(params string[] buttons)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 6);
        game.Player.ResetTutorialStep(Step.PrizeWheelIcon);
        // This tutorial does not open yet.
        game.DelayNewTutorialTopics();
        // The button for visiting a character appears when the character's makeover is finished.
        game.SetMakeoverProgress(character: 2, completedTaskCount: 3);
        game.GoHomeAndCloseAllPopups();
        // Each row is a path of taps. The first opens the collection and then visits a character
        // from its first card; the second needs a single tap.
        foreach (var button in buttons)
        {
            game.Tap(button);
            game.RunFor(4);
        }
        // The game accepts input here, so the tutorial is not merely waiting for an animation: the
        // hidden play button shows that another part of the screen is open.
        Assert.True(game.AcceptsInput && HeadlessEngine.FindVisibleNode("PlayButton") == null);

        // Without a previous topic, the tutorial is due at once.
        game.Player.LastLesson = null;
        // Three seconds would be enough for a due tutorial to open if nothing held it back.
        game.RunFor(3);
        Assert.Equal(Step.None, game.ActiveStepId);
        // Escape leaves the other part of the screen, and the same tutorial then opens without any
        // further change.
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.ActiveStepId == Step.PrizeWheelIcon);
    }

    [Fact]
    public void OpenTutorialStepIsHiddenWhileAnotherPopupIsOpen()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 7, Step.SewingMachineStartsOver);
        // Kept to compare its node with the target of the hand after the popup has closed.
        var machine = game.PutItem(SewingMachineLevel1, 2, 5);
        game.RunUntil(() => game.ActiveStepId == Step.SewingMachineStartsOver);

        EarnCoinsPopup.Open();
        game.RunFor(3);
        // Only the hand is gone. The step is not completed, which the return of the target below
        // confirms.
        Assert.Null(game.Overlay.HandOrArrowTarget);
        game.Tap("Popup/CloseButton");
        game.RunFor(0.5f);

        Assert.Equal("none", game.PopupName);
        Assert.Same(machine.Node, game.Overlay.HandOrArrowTarget);
        // The scene must be back in its tutorial state as well, not just show the hand again.
        Assert.Equal(BoardSceneController.State.TUTORIAL, GameComponent.SceneState);
    }

    [Fact]
    public void InputBlockEndsWhenTheNextTutorialOpens()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 7, Step.SewingMachineStartsOver);
        const float LongerThanUntilTheTutorial = 5;
        // The block is set to outlast the wait for the tutorial, so if it has ended by the check
        // below, the opening step has ended it and not the time.
        TutorialController.Instance.InputBlock.Extend(LongerThanUntilTheTutorial);
        game.PutItem(SewingMachineLevel1, 2, 5);
        game.RunUntil(() => game.ActiveStepId == Step.SewingMachineStartsOver);
        // Gives the overlay two frames to take the block away after the step has opened.
        game.RunFrames(2);
        var inputBlocker = game.Overlay.ScreenCoveringButton.Node;
        Assert.False(inputBlocker.Active);
    }

    [Fact]
    public void SpawnerTutorialWaitsUntilThePlayerHasEnergy()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.SecondSpawner);
        // Without energy a tap on the spawner would give nothing, so the lesson could not be
        // followed.
        game.User.Energy = 0;
        game.PutItem(SportsBagLevel4, 2, 5);
        game.RunFor(1);
        Assert.Equal(Step.None, game.ActiveStepId);

        // The bag stays on the board, so energy is the one thing that changes before the restart.
        game.User.Energy = 5;
        // After a restart, every tutorial that is due opens at once.
        game.RestartOnBoard();

        Assert.Equal(Step.SecondSpawner, game.ActiveStepId);
    }

    [Fact]
    public void TutorialDoesNotAskToTapASpawnerThatWasAlreadyUsed()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.SecondSpawner, Step.GoalChain);
        var bag = game.PutItem(SportsBagLevel4, 2, 5);
        // The taps come before any tutorial has had time to open, so the player has found out by
        // herself how the bag works.
        game.TapItem(bag);
        game.TapItem(bag);
        game.RunUntil(() => game.ActiveStepId != Step.None);
        // With both steps to learn, the first one to open must be the other, which shows that the
        // spawner lesson was passed over.
        Assert.Equal(Step.GoalChain, game.ActiveStepId);
    }

    [Theory]
    [InlineData(15, Step.None)]
    [InlineData(16, Step.StoreItem)]
    public void InventoryTutorialOpensOnAFullBoardAfterSixteenTasks(int completedTasks, Step openStep)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.StoreItem, Step.OpenBag);
        (game.Player.BoardTask.CompletedMaxTaskNoInRow, game.Player.BoardTask.TotalCompletedTaskCount) = (completedTasks, completedTasks);
        // The board is filled in both rows, so the number of completed tasks alone decides.
        game.FillBoardWith(MakeupLevel5);

        game.RestartOnBoard();

        Assert.Equal(openStep, game.ActiveStepId);
    }

    [Fact]
    public void HandPointsAtABoxForIdlePlayersUntilTheyOpenTheBox()
    {
        using var game = new TutorialTestGame().StartWithTutorials(
            playerLevel: 5,
            Step.EnergyBoxHint,
            Step.BathroomBoxHint,
            Step.GardenBoxHint
        );
        var box = game.PutItem(GardenDiscoveryBox, 2, 5);

        // No tap happens during this time, which makes the player count as idle.
        game.RunFor(2.5f);
        Assert.Same(box.Node, game.Overlay.HandOrArrowTarget);
        // A hint shows the hand without becoming the active step, and showing it does not complete
        // it. The box has to be opened for that.
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.False(game.Player.IsTutorialStepCompleted(Step.GardenBoxHint));

        OpenBox();
        game.RunFor(2.5f);
        Assert.True(game.Player.IsTutorialStepCompleted(Step.GardenBoxHint));
        Assert.Null(game.Overlay.HandOrArrowTarget);

        void OpenBox()
        {
            // Taps until the cell is empty or holds something else than the box, ten times at
            // most, so a box that does not open cannot hang the test.
            for (var tap = 0; tap < 10 && game.FindItem(2, 5)?.Entity.SetID == ItemSetIDs.GardenDiscoveryBox; tap++)
                game.Tap("2,5");
        }
    }

    [Fact]
    public void HintForABoxCompletesTheHintsForOlderBoxes()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 5, Step.BathroomBoxHint, Step.GardenBoxHint);
        // Only the garden box lies on the board, so the bathroom hint can be completed here by
        // nothing but the hint for the newer box.
        game.PutItem(GardenDiscoveryBox, 2, 5);
        game.RunFor(2.5f);
        Assert.True(game.Player.IsTutorialStepCompleted(Step.BathroomBoxHint));
    }

    [Fact]
    public void HandPointsAtADoneButtonEvenIfABeginnerKeepsTappingElsewhere()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2);
        const string CellElsewhere = "5,7";
        var card = game.TaskCards[0];
        // Puts the first tap before the items arrive, so the player is already busy elsewhere when
        // the button appears.
        game.Tap(CellElsewhere);
        game.PutTaskItemsOnBoard(card);

        // Collects one answer per tap over eight taps, half a second apart. Distinct keeps the
        // order of first appearance, so the expected pair means that the hand was missing after
        // the first tap and came after a later one.
        List<bool> isHandShownAfterTap = [];
        for (var tap = 0; tap < 8; tap++)
        {
            game.Tap(CellElsewhere);
            game.RunFor(0.5f);
            isHandShownAfterTap.Add(game.Overlay.HandOrArrowTarget == card.DoneButton.Node);
        }

        // The hand appears although the player is never idle.
        Assert.Equal([false, true], isHandShownAfterTap.Distinct());
        game.Tap("DoneButton");
        game.RunFor(0.3f);
        // The hand must go with the served customer and not point at a button that is gone.
        Assert.Null(game.Overlay.HandOrArrowTarget);
    }

    /// <summary>
    /// The first auto spawner is the camera at level 10, or in the profile "group-a" the coffee machine at level 13. Two machines of level
    /// 5 merge to one that gives items without a tap.
    /// </summary>
    [Theory]
    [InlineData("default", 10, CameraLevel5, true)]
    [InlineData("default", 9, CameraLevel5, false)]
    [InlineData("group-a", 13, CoffeeMachineLevel5, true)]
    [InlineData("group-a", 12, CoffeeMachineLevel5, false)]
    public void FirstAutoSpawnerIsExplainedFromItsLevelOn(string profile, int level, string itemToMerge, bool isExplained)
    {
        // Each profile is tested at its first level and one level below, so a limit that is off by
        // one fails.
        using var game = new TutorialTestGame(profile).StartWithTutorials(level, Step.AutoSpawner);
        game.PutItem(itemToMerge, 2, 5);
        game.PutItem(itemToMerge, 3, 5);

        // Dragging one machine onto its equal merges them, and the result is the auto spawner.
        game.Drag("2,5", "3,5");
        game.RunFor(2.5f);

        Assert.Equal(isExplained, game.PopupName == nameof(AutoSpawnerInfoPopup));
        // Below the level the step must stay open, or the explanation would be lost when its level
        // comes.
        Assert.Equal(isExplained, game.Player.IsTutorialStepCompleted(Step.AutoSpawner));
    }

    [Fact]
    public void TutorialWithoutKnownStepsCompletesAtOnceAndOnlyOnce()
    {
        // Numbers that belong to no known step leave the sequence with nothing to show.
        const int UnknownStep = 1000,
            OtherUnknownStep = 2000;
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.PoolRace, Step.HatTrick);
        var completions = 0;
        var sequence = TutorialController.Instance.FeatureTutorialSequence;
        // No time passes between this call and the checks, so the callback has to run within Start
        // itself.
        sequence.Start(Step.PoolRace, [UnknownStep, OtherUnknownStep], () => completions++);
        // Another tutorial must not complete the first one again.
        sequence.Start(Step.HatTrick, [UnknownStep], onCompleted: null);

        // A callback left over from the first tutorial would raise this to 2 when the second one
        // starts.
        Assert.Equal(1, completions);
        Assert.True(game.Player.IsTutorialStepCompleted(Step.PoolRace));
        Assert.False(sequence.IsActive);
    }
}
