/*
 * Checks how the guide presents lessons: when a speech turns its page, where the hand points, and
 * when a step starts, waits, steps aside or ends. Most tests enrol a player in a School with the
 * steps to be taught, create the occasion on the board or at home, and let time pass before they
 * compare game.Lesson and game.Guide.Target. A target without a lesson is a mere hint for the
 * player. Lessons start after the game has had time or a new visit to notice the occasion, so the
 * checks come after RunFor, RunUntil or Revisit.
 */
using Tests.TasksTests;

namespace Tests.TutorialTests;

public sealed class GuideTests
{
    [Fact]
    public void A_tap_completes_a_page_of_speech_before_it_turns_it()
    {
        using var game = new School().Enrol(2, 60);
        game.Tap("HomeButton");
        game.RunFor(3);
        // Raising the event replaces the unlocking of a character. Its two text keys become the
        // two pages of the speech.
        EventBus<MetaEvents.UnlockCharacterClicked>.Raise(new(["TutorialStep15_1", "TutorialStep15_2"]));
        game.RunFor(0.6f);
        var page = game.Guide.TextBox.CharacterSpeechText;
        // Makes sure that the first tap comes while the page is still being written; otherwise it
        // would turn the page and shift all four results below.
        Assert.InRange(page.VisibleGlyphCount, 1, page.GlyphCount - 1);
        Assert.Null(HeadlessEngine.FindVisibleNode("PlayButton"));

        // Tap 1 completes the first page, Escape turns to the second, tap 3 completes that one,
        // and tap 4 ends the lesson. The text box keeps its last text, hence (0, second).
        List<(int, string)> said = [];
        for (var tap = 0; tap < 4; tap++)
        {
            // A speech has nothing else to leave, so Escape turns its pages, too.
            if (tap == 1)
                game.PressKey(Key.Escape);
            else
                game.Tap(Screen.Size / 2);
            game.RunFor(0.1f);
            said.Add((game.Lesson, page.Text));
        }

        var (first, second) = (LocalizedTexts.Get("TutorialStep15_1"), LocalizedTexts.Get("TutorialStep15_2"));
        Assert.Equal([(60, first), (60, second), (60, second), (0, second)], said);
        Assert.False(game.Player.IsTutorialStepCompleted(60));
        game.RunFor(1);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("PlayButton"));
    }

    /// <summary>She may cover a line of text wholly, but not half.</summary>
    [Theory]
    [InlineData(-80, 40, true)]
    [InlineData(-210, 40, false)]
    [InlineData(40, 40, false)]
    [InlineData(-300, 500, false)]
    [InlineData(300, 40, true)]
    public void ASpeechStaysWhereItIsMeantUnlessItWouldCutALineInTwo(float bottom, float height, bool stays) =>
        Assert.Equal(stays, TextBoxPlacement.FindCenterY(400, 0, prefersBelow: false, [], [new(-500, bottom, 1000, height)]) == 0);

    [Fact]
    public void The_first_makeover_is_due_as_soon_as_it_can_be_paid()
    {
        using var game = new School().Enrol(2);
        // The cheapest open task decides, since one affordable makeover is enough.
        var price = game.Master.MainBoardData.MetaData.GetActiveTasks(game.Player.Meta).Min(task => task.CoinAmount);
        // One coin too few, then exactly the price: the limit itself already counts as affordable.
        foreach (var missing in (int[])[1, 0])
        {
            game.User.Coin = price - missing;
            // Tells the listeners that the coins have changed. The icon is compared straight after
            // it, without letting a frame pass.
            EventBus<EntityUpdateEvents.CurrencyChanged>.Raise(new((int)CollectableType.Coin, 0, ""));
            Assert.Equal(missing == 0, MakeoverListStep.CanAffordMakeover());
            // The way home shows beside the customers, too.
            Assert.Equal(missing == 0, Node.Root.GetComponentInChildren<MainBoardRewardsArea>()!.IsMakeoverIconVisible);
        }
    }

    [Fact]
    public void ALessonThatALetterSkipsEndsAtOnce()
    {
        using var game = new School();
        // The features are switched on between creating the school and enrolling, so that the game
        // starts with the inbox available.
        HeadlessEngine.EnableFeatures("Inbox", "Leaderboard");
        game.Enrol(5, 45, 46);
        game.PutItem("11_4 bubbled", 3, 5);
        game.RunUntil(() => game.Lesson == 45);
        // The letter carries no gems, just the two lesson numbers. It must complete both steps and
        // also end the one that is running.
        InboxCheats.PostLetter(gem: 0, lessons: "45 46");
        game.RunFor(2);
        Assert.Equal((0, true), (game.Lesson, game.Player.AreTutorialStepsCompleted([45, 46])));
    }

    /// <summary>And leads on to the next step, if there is money for it.</summary>
    [Theory]
    [InlineData(1000, nameof(MetaTasksPopup))]
    [InlineData(0, "none")]
    public void A_friend_speaks_of_her_new_room_once_she_stands_in_it(int spare, string follows)
    {
        using var game = new School().Enrol(5, 65);
        game.SkipMakeoverTo(3, 3);
        // Pays for the current task and leaves exactly the spare coins. With 1000 left the next
        // makeover is offered after the speech, with 0 nothing follows.
        game.User.Coin = CurrentGame.MainBoardData.MetaData.FindActiveOrLastTask(game.Player.Meta)!.CoinAmount + spare;
        Assert.False(game.ComeHomeTo(() => false));
        var home = SceneController.Instance!.HomeScreenService!.HomeUIController;
        Assert.True(home.CharacterRoom.Node.Active);

        // Walks through the makeover from its list to the chosen option. Each button has to be
        // visible and input accepted before it is tapped, as the screens change in between.
        foreach (var button in (string[])["TaskButton", "PayButton", "Option0", "ApplyOptionButton"])
        {
            game.RunUntil(() => game.AcceptsInput && HeadlessEngine.FindVisibleNode(button) != null);
            game.RunFor(1);
            game.Tap(button);
        }
        game.RunUntil(() => game.Lesson == 65);
        // Her room was active on coming home and is not any more when she speaks: the speech
        // belongs to the new place, not to the old one.
        Assert.False(home.CharacterRoom.Node.Active);

        // After three seconds the page is written out, so a single tap ends the speech instead of
        // merely completing the text.
        game.RunFor(3);
        game.Tap(Screen.Size / 2);
        game.RunFor(3);
        Assert.Equal((0, follows), (game.Lesson, game.PopupName));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(6, true)]
    public void The_wheel_is_shown_at_home_and_its_stop_button_to_a_player_who_only_watches(float seconds, bool isShown)
    {
        using var game = new School().Enrol(6);
        // Steps 124 and 125 are reopened after enrolling and before going home, where the first of
        // them is shown.
        game.Player.ResetTutorialStep(124);
        game.Player.ResetTutorialStep(125);
        game.Tap("HomeButton");
        game.Pupil.PlayUntilStep(124);
        game.RunFor(0.6f);

        // Starts listening before the hint is followed, because that tap opens the popup and with
        // it step 125. Later it would miss the report of the start.
        var reports = new Heard<ReportEvents.TutorialChanged>();
        game.Pupil.TryFollowHint();
        game.RunFor(seconds);
        // The lesson is active from the beginning, but the hand stays away at first: no target
        // after 1 second, the stop button after 6.
        Assert.Equal((nameof(PrizeWheelPopup), 125, isShown), (game.PopupName, game.Lesson, game.Guide.Target != null));

        game.Tap("StopButton");
        game.RunFor(6);
        Assert.Equal(0, game.Lesson);
        Assert.True(game.Player.AreTutorialStepsCompleted([124, 125]));
        // One report for the start and one for the end, in this order, whether or not the hand has
        // appeared in the meantime.
        Assert.Equal([true, false], reports.Where(e => e.Reason == "tutorial_125").Select(e => e.IsTutorialActive));
    }

    /// <summary>It was asked for, and its pause runs out while she dresses somebody.</summary>
    [Theory]
    [InlineData("CharacterCollectionButton", "Card1/VisitButton")]
    [InlineData("EditCharacterIcon")]
    public void ALessonOfTheHomeScreenWaitsUntilThatIsAllThereAgain(params string[] way)
    {
        using var game = new School().Enrol(6);
        game.Player.ResetTutorialStep(124);
        // Nobody was served since this lesson, which holds step 124 back while she walks to the
        // other place.
        game.Player.LastLesson = new() { Topic = 20, CustomersServed = game.Player.BoardTask.TotalCompletedTaskCount };
        game.SkipMakeoverTo(2, 3);
        game.ComeHomeTo(() => false);
        foreach (var place in way)
        {
            game.Tap(place);
            game.RunFor(4);
        }
        // Input is accepted there, so a missing play button is the only sign that the home screen
        // is not all there.
        Assert.True(game.AcceptsInput && HeadlessEngine.FindVisibleNode("PlayButton") == null);

        // Without a last lesson nothing spaces the topics any more. From here on just the place
        // she is in can delay the lesson.
        game.Player.LastLesson = null;
        game.RunFor(3);
        Assert.Equal(0, game.Lesson);
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.Lesson == 124);
    }

    [Fact]
    public void A_step_steps_aside_for_a_foreign_popup_and_comes_back()
    {
        using var game = new School().Enrol(7, 97);
        var machine = game.PutItem("85_1", 2, 5);
        game.RunUntil(() => game.Lesson == 97);

        EarnCoinsPopup.Open();
        game.RunFor(3);
        // The step gives up its target while the popup is open, but it is not over: half a second
        // after closing, the hand is back at the same machine.
        Assert.Null(game.Guide.Target);
        game.Tap("Popup/CloseButton");
        game.RunFor(0.5f);

        Assert.Equal("none", game.PopupName);
        Assert.Same(machine.Node, game.Guide.Target);
        Assert.Equal(SceneController.State.TUTORIAL, GameComponent.SceneState);
    }

    /// <summary>They are kept back only until it is there.</summary>
    [Fact]
    public void TheNextLessonTakesTapsAtOnce()
    {
        using var game = new School().Enrol(7, 97);
        // Five seconds of blocking would normally outlast the start of the lesson. Once it is
        // there, the button that covers the screen must be gone within two frames.
        TutorialController.Instance.BlockInput(5);
        game.PutItem("85_1", 2, 5);
        game.RunUntil(() => game.Lesson == 97);
        game.RunFrames(2);
        Assert.False(game.Guide.FullScreenButton.Node.Active);
    }

    [Fact]
    public void A_step_that_needs_energy_waits_until_there_is_some()
    {
        using var game = new School().Enrol(2, 62);
        game.User.Energy = 0;
        game.PutItem("20_4", 2, 5);
        game.RunFor(1);
        Assert.Equal(0, game.Lesson);

        game.User.Energy = 5;
        // Energy alone does not start the step here; the new visit makes the game look again at
        // the item that was waiting.
        game.Revisit();

        Assert.Equal(62, game.Lesson);
    }

    [Fact]
    public void WhoeverHasUsedHerSportsBagIsNotToldToTapIt()
    {
        using var game = new School().Enrol(2, 62, 63);
        var bag = game.PutItem("20_4", 2, 5);
        game.TapOn(bag);
        game.TapOn(bag);
        // Waits for whichever lesson comes first, so that step 62, which her own two taps have
        // made needless, would be caught.
        game.RunUntil(() => game.Lesson != 0);
        Assert.Equal(63, game.Lesson);
    }

    [Theory]
    [InlineData(15, 0)]
    [InlineData(16, 41)]
    public void A_full_board_teaches_the_bag_from_the_sixteenth_task_on(int tasks, int lesson)
    {
        // Step 41 is open in both cases and the board is full, so the number of tasks alone
        // decides: 15 are too few, 16 enough.
        using var game = new School().Enrol(2, 41, 42);
        (game.Player.BoardTask.CompletedMaxTaskNoInRow, game.Player.BoardTask.TotalCompletedTaskCount) = (tasks, tasks);
        game.Fill("11_5");

        game.Revisit();

        Assert.Equal(lesson, game.Lesson);
    }

    [Fact]
    public void The_hand_points_an_idle_player_at_a_box_until_it_is_opened()
    {
        using var game = new School().Enrol(5, 36, 50, 67);
        var box = game.PutItem("203_1", 2, 5);

        game.RunFor(2.5f);
        Assert.Same(box.Node, game.Guide.Target);
        // No lesson is running although the hand points at the box, so this is a hint. Step 67
        // stays open until the box has been opened.
        Assert.Equal((0, true, false), (game.Lesson, game.Player.IsTutorialStepCompleted(50), game.Player.IsTutorialStepCompleted(67)));

        // The number of taps that a box needs is left open, up to ten. The loop also stops if the
        // cell is empty or holds something else.
        for (var tap = 0; tap < 10 && game.FindItem(2, 5)?.Entity.SetID == 203; tap++)
            game.Tap("2,5");
        game.RunFor(2.5f);
        Assert.True(game.Player.IsTutorialStepCompleted(67));
        Assert.Null(game.Guide.Target);
    }

    [Fact]
    public void The_hand_comes_to_a_finished_task_also_for_a_beginner_who_keeps_tapping()
    {
        using var game = new School().Enrol(2);
        var card = game.Cards[0];
        game.Tap("5,7");
        game.Supply(card);

        List<bool> shown = [];
        for (var tap = 0; tap < 8; tap++)
        {
            // A tap every half second means that she is never idle for long, so the hand cannot
            // rely on a pause to appear.
            game.Tap("5,7");
            game.RunFor(0.5f);
            shown.Add(game.Guide.Target == card.DoneButton.Node);
        }

        // Distinct keeps the order of first appearance: the hand is missing at first and comes
        // within 8 taps, that is 4 seconds.
        Assert.Equal([false, true], shown.Distinct());
        game.Tap("DoneButton");
        game.RunFor(0.3f);
        Assert.Null(game.Guide.Target);
    }

    [Theory]
    [InlineData("default", 10, "150_5", true)]
    [InlineData("default", 9, "150_5", false)]
    [InlineData("group-a", 13, "50_5", true)]
    [InlineData("group-a", 12, "50_5", false)]
    public void The_first_auto_spawner_is_explained_from_its_level_on(string profile, int level, string halves, bool isExplained)
    {
        // The level limit differs by profile, 10 for default and 13 for group-a. The cases one
        // level below it merge the same items and must get no popup.
        using var game = new School(profile).Enrol(level, 64);
        game.PutItem(halves, 2, 5);
        game.PutItem(halves, 3, 5);

        game.Drag("2,5", "3,5");
        game.RunFor(2.5f);

        Assert.Equal(isExplained, game.PopupName == nameof(AutoSpawnerInfoPopup));
        Assert.Equal(isExplained, game.Player.IsTutorialStepCompleted(64));
    }

    [Fact]
    public void A_feature_whose_tutorial_is_not_scripted_is_told_at_once_and_only_once()
    {
        using var game = new School().Enrol(2, 135, 136);
        var told = 0;

        var sequence = TutorialController.Instance.TutorialSequence;

        // Nothing is scripted for this feature, so Start completes the step and runs the callback
        // before it returns. Time does not have to pass.
        sequence.Start(TutorialStepId.PoolRace, [1000, 2000], () => told++);
        // A missing callback is allowed, and this second start must not run the first one's again.
        sequence.Start(TutorialStepId.HatTrick, [1000], onCompleted: null);

        Assert.Equal(1, told);
        Assert.True(game.Player.IsTutorialStepCompleted(135));
        Assert.False(sequence.IsActive);
    }
}
