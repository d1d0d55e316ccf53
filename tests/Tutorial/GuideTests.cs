using Tests.TasksTests;

namespace Tests.TutorialTests;

public sealed class GuideTests
{
    [Fact]
    public void A_tap_completes_a_page_of_speech_before_it_turns_it()
    {
        using var game = new School().Enrol(2, 60);
        game.Tap("HomeButton");
        game.Step(3);
        EventBus<MetaEvent.UnlockCharacterClicked>.Raise(new(["TutorialStep15_1", "TutorialStep15_2"]));
        game.Step(0.6f);
        var page = game.Guide.TextBox.TutorialTextLeftAligned;
        Assert.InRange(page.VisibleLetters, 1, page.LetterCount - 1);
        Assert.Null(HeadlessEngine.Visible("PlayButton"));

        List<(int, string)> said = [];
        for (var tap = 0; tap < 4; tap++)
        {
            // A speech has nothing else to leave, so Escape turns its pages, too.
            if (tap == 1)
                game.PressKey(Key.Escape);
            else
                game.Tap(Screen.Size / 2);
            game.Step(0.1f);
            said.Add((game.Lesson, page.Text));
        }

        var (first, second) = (LocalizedTexts.Get("TutorialStep15_1"), LocalizedTexts.Get("TutorialStep15_2"));
        Assert.Equal([(60, first), (60, second), (60, second), (0, second)], said);
        Assert.False(game.Player.IsTutorialStepCompleted(60));
        game.Step(1);
        Assert.NotNull(HeadlessEngine.Visible("PlayButton"));
    }

    /// <summary>She may cover a line of text wholly, but not half.</summary>
    [Theory]
    [InlineData(-80, 40, true)]
    [InlineData(-210, 40, false)]
    [InlineData(40, 40, false)]
    [InlineData(-300, 500, false)]
    [InlineData(300, 40, true)]
    public void ASpeechStaysWhereItIsMeantUnlessItWouldCutALineInTwo(float bottom, float height, bool stays) =>
        Assert.Equal(stays, TextBoxPlacement.FindMiddle(400, 0, below: false, [], [new(-500, bottom, 1000, height)]) == 0);

    [Fact]
    public void The_first_makeover_is_due_as_soon_as_it_can_be_paid()
    {
        using var game = new School().Enrol(2);
        var price = game.Master.MainBoardData.MetaData.GetActiveMetaTaskItems(game.Player.Meta).Min(task => task.CoinAmount);
        foreach (var missing in (int[])[1, 0])
        {
            game.User.Coin = price - missing;
            EventBus<EntityUpdateEvent.CurrencyUpdate>.Raise(new((int)CollectableType.Coin, 0, ""));
            Assert.Equal(missing == 0, MakeoverListStep.CanAffordMakeover());
            // The way home shows beside the customers, too.
            Assert.Equal(missing == 0, Node.Root.GetInChildren<RewardsControllerDouble>()!.IsMetaTaskActive);
        }
    }

    [Fact]
    public void ALessonThatALetterSkipsEndsAtOnce()
    {
        using var game = new School();
        HeadlessEngine.AlsoRun("Inbox", "Leaderboard");
        game.Enrol(5, 45, 46);
        game.Put("11_4 bubbled", 3, 5);
        game.StepUntil(() => game.Lesson == 45);
        InboxCheats.PostLetter(gem: 0, lessons: "45 46");
        game.Step(2);
        Assert.Equal((0, true), (game.Lesson, game.Player.IsTutorialStepsCompleted([45, 46])));
    }

    /// <summary>And leads on to the next step, if there is money for it.</summary>
    [Theory]
    [InlineData(1000, nameof(MetaTasksPopup))]
    [InlineData(0, "none")]
    public void A_friend_speaks_of_her_new_room_once_she_stands_in_it(int spare, string follows)
    {
        using var game = new School().Enrol(5, 65);
        game.SkipMakeoverTo(3, 3);
        game.User.Coin = CurrentGame.MainBoard.MetaData.GetActiveMetaTaskItem(game.Player.Meta)!.CoinAmount + spare;
        Assert.False(game.ComeHomeTo(() => false));
        var home = SceneController.Instance!.MetaContextService!.HomeUIController;
        Assert.True(home.SceneBackgroundAnimation.Node.Active);

        foreach (var button in (string[])["TaskButton", "TaskDoneButton", "Option0", "MetaOptionApplyButton"])
        {
            game.StepUntil(() => game.TakesInput && HeadlessEngine.Visible(button) != null);
            game.Step(1);
            game.Tap(button);
        }
        game.StepUntil(() => game.Lesson == 65);
        Assert.False(home.SceneBackgroundAnimation.Node.Active);

        game.Step(3);
        game.Tap(Screen.Size / 2);
        game.Step(3);
        Assert.Equal((0, follows), (game.Lesson, game.PopupName));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(6, true)]
    public void The_wheel_is_shown_at_home_and_its_stop_button_to_a_player_who_only_watches(float seconds, bool isShown)
    {
        using var game = new School().Enrol(6);
        game.Player.RemoveFromCompletedTutorials(124);
        game.Player.RemoveFromCompletedTutorials(125);
        game.Tap("HomeButton");
        game.Pupil.FollowUntil(124);
        game.Step(0.6f);

        var reports = new Heard<ReportEvent.TutorialStatusChange>();
        game.Pupil.Obey();
        game.Step(seconds);
        Assert.Equal((nameof(PrizeWheelPopup), 125, isShown), (game.PopupName, game.Lesson, game.Guide.Target != null));

        game.Tap("StopButton");
        game.Step(6);
        Assert.Equal(0, game.Lesson);
        Assert.True(game.Player.IsTutorialStepsCompleted([124, 125]));
        Assert.Equal([true, false], reports.Where(e => e.Trigger == "tutorial_125").Select(e => e.TutorialActive));
    }

    /// <summary>It was asked for, and its pause runs out while she dresses somebody.</summary>
    [Theory]
    [InlineData("MetaVisitIconController", "Card1/VisitButton")]
    [InlineData("EditIcon")]
    public void ALessonOfTheHomeScreenWaitsUntilThatIsAllThereAgain(params string[] way)
    {
        using var game = new School().Enrol(6);
        game.Player.RemoveFromCompletedTutorials(124);
        game.Player.LastLesson = new() { Topic = 20, CustomersServed = game.Player.BoardTask.TotalCompletedTaskCount };
        game.SkipMakeoverTo(2, 3);
        game.ComeHomeTo(() => false);
        foreach (var place in way)
        {
            game.Tap(place);
            game.Step(4);
        }
        Assert.True(game.TakesInput && HeadlessEngine.Visible("PlayButton") == null);

        game.Player.LastLesson = null;
        game.Step(3);
        Assert.Equal(0, game.Lesson);
        game.PressKey(Key.Escape);
        game.StepUntil(() => game.Lesson == 124);
    }

    [Fact]
    public void A_step_steps_aside_for_a_foreign_popup_and_comes_back()
    {
        using var game = new School().Enrol(7, 97);
        var machine = game.Put("85_1", 2, 5);
        game.StepUntil(() => game.Lesson == 97);

        EarnCoinsPopup.Open();
        game.Step(3);
        Assert.Null(game.Guide.Target);
        game.Tap("Popup/CloseButton");
        game.Step(0.5f);

        Assert.Equal("none", game.PopupName);
        Assert.Same(machine.Node, game.Guide.Target);
        Assert.Equal(SceneController.State.TUTORIAL, BaseSubscriber.GameState);
    }

    /// <summary>They are kept back only until it is there.</summary>
    [Fact]
    public void TheNextLessonTakesTapsAtOnce()
    {
        using var game = new School().Enrol(7, 97);
        TutorialController.Instance.Hold(5);
        game.Put("85_1", 2, 5);
        game.StepUntil(() => game.Lesson == 97);
        game.Frames(2);
        Assert.False(game.Guide.ClickDisabler.Node.Active);
    }

    [Fact]
    public void A_step_that_needs_energy_waits_until_there_is_some()
    {
        using var game = new School().Enrol(2, 62);
        game.User.Energy = 0;
        game.Put("20_4", 2, 5);
        game.Step(1);
        Assert.Equal(0, game.Lesson);

        game.User.Energy = 5;
        game.Revisit();

        Assert.Equal(62, game.Lesson);
    }

    [Fact]
    public void WhoeverHasUsedHerSportsBagIsNotToldToTapIt()
    {
        using var game = new School().Enrol(2, 62, 63);
        var bag = game.Put("20_4", 2, 5);
        game.TapOn(bag);
        game.TapOn(bag);
        game.StepUntil(() => game.Lesson != 0);
        Assert.Equal(63, game.Lesson);
    }

    [Theory]
    [InlineData(15, 0)]
    [InlineData(16, 41)]
    public void A_full_board_teaches_the_bag_from_the_sixteenth_task_on(int tasks, int lesson)
    {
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
        var box = game.Put("203_1", 2, 5);

        game.Step(2.5f);
        Assert.Same(box.Node, game.Guide.Target);
        Assert.Equal((0, true, false), (game.Lesson, game.Player.IsTutorialStepCompleted(50), game.Player.IsTutorialStepCompleted(67)));

        for (var tap = 0; tap < 10 && game.ItemAt(2, 5)?.Entity.SetID == 203; tap++)
            game.Tap("2,5");
        game.Step(2.5f);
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
            game.Tap("5,7");
            game.Step(0.5f);
            shown.Add(game.Guide.Target == card.DoneButton.Node);
        }

        Assert.Equal([false, true], shown.Distinct());
        game.Tap("DoneButton");
        game.Step(0.3f);
        Assert.Null(game.Guide.Target);
    }

    [Theory]
    [InlineData("default", 10, "150_5", true)]
    [InlineData("default", 9, "150_5", false)]
    [InlineData("group-a", 13, "50_5", true)]
    [InlineData("group-a", 12, "50_5", false)]
    public void The_first_auto_spawner_is_explained_from_its_level_on(string profile, int level, string halves, bool isExplained)
    {
        using var game = new School(profile).Enrol(level, 64);
        game.Put(halves, 2, 5);
        game.Put(halves, 3, 5);

        game.Drag("2,5", "3,5");
        game.Step(2.5f);

        Assert.Equal(isExplained, game.PopupName == nameof(AutoSpawnerDetailsPopup));
        Assert.Equal(isExplained, game.Player.IsTutorialStepCompleted(64));
    }

    [Fact]
    public void A_feature_whose_tutorial_is_not_scripted_is_told_at_once_and_only_once()
    {
        using var game = new School().Enrol(2, 135, 136);
        var told = 0;

        var sequence = TutorialController.Instance.SequentialTutorial;

        sequence.Start(TutorialIndex.PoolRace, [1000, 2000], () => told++);
        sequence.Start(TutorialIndex.HatTrick, [1000], complete: null);

        Assert.Equal(1, told);
        Assert.True(game.Player.IsTutorialStepCompleted(135));
        Assert.False(sequence.IsActive);
    }
}
