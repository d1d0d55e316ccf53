/*
 * Plays the first lessons of a new game and checks that the player reaches level three, is not
 * held by a step that cannot go on, and is not taught again what she has passed. Tests of the very
 * beginning call Start on a new School, while the others call Enrol to join at a level with only
 * the named steps open. Game time moves on through calls such as RunFor and RunUntil, so the waits
 * between actions are part of what is tested.
 */
namespace Tests.TutorialTests;

public sealed class OpeningTests
{
    /// <summary>
    /// The order is that of play, not of number: 148 and 149 come after 20 and before 29.
    /// </summary>
    private static readonly int[] WayToLevelThree =
    [
        1,
        2,
        4,
        5,
        7,
        8,
        9,
        10,
        11,
        12,
        13,
        14,
        15,
        16,
        17,
        19,
        20,
        148,
        149,
        29,
        30,
        115,
        62,
        63,
        151,
        152,
    ];

    [Theory]
    [TakesLong]
    [InlineData("default", false)]
    [InlineData("group-a", false)]
    [InlineData("default", true)]
    [InlineData("group-a", true)]
    public void A_pupil_is_led_from_the_first_merge_to_level_three(string profile, bool crashes)
    {
        using var game = new School(profile);
        // Set before Start, so that the very first step is interrupted too.
        if (crashes)
            game.CrashInEveryStep();
        game.Start();
        var gems = game.User.Gem;

        game.Pupil.PlayUntil(() => game.User.Level == 3 && game.ScreenName == "board" && game.AcceptsInput);

        // Steps outside the list are dropped and repeats count once, at their first place, so
        // steps reopened after a crash do no harm: 1, 2, 2, 21, 4 is read as 1, 2, 4.
        Assert.Equal(WayToLevelThree, game.Pupil.SeenSteps.Distinct().Where(WayToLevelThree.Contains));
        // Only the default profile ends with 27, 93 and 95 all completed. In "group-a" at least
        // one is still open, and LessonTests teaches them under that profile. Step 21 must turn up
        // in both, but at no fixed place.
        Assert.Equal(profile == "default", game.Player.AreTutorialStepsCompleted([27, 93, 95]));
        Assert.Contains(21, game.Pupil.SeenSteps);
        Assert.Empty(game.GivenUp);
        Assert.True(game.User.Gem >= gems);
    }

    [Fact]
    public void The_way_back_to_the_board_is_shown_only_after_a_makeover_has_been_admired()
    {
        using var game = new School().Enrol(2);
        game.User.Coin = 15;
        game.Tap("HomeButton");
        game.RunFor(3);
        // Enrol(2) leaves no step open, so 149 is reopened here, after the way home and before the
        // makeover that should lead to it.
        game.Player.ResetTutorialStep(149);
        game.Tap("TaskButton");
        game.RunFor(1);

        game.Tap("PayButton");
        game.RunUntil(() => game.PopupName == "none");
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(1);
        Assert.Equal(0, game.Lesson);

        // One second after the game accepts input the step must still be closed, and after two and
        // a half it must be open.
        game.RunFor(1.5f);
        Assert.Equal(149, game.Lesson);

        // Who has gone as she was told is not told again.
        game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        Assert.True(game.Player.IsTutorialStepCompleted(149));
    }

    [Fact]
    public void StepsThatAreNoLongerTaughtArePassed()
    {
        using var game = new School().Enrol(3);
        var steps = Enumerable.Range(1, 37).ToList();
        // Steps 1 to 37 without 22 to 26 are completed. The skip fills in 38 and 39 but leaves the
        // gap behind them alone. With only 1 to 21 completed, it passes 22 to 26 and stops before
        // 27. In both cases null says that no opening step is left to show.
        game.Player.CompletedTutorialSteps = [.. steps.Where(step => step is not (>= 22 and <= 26))];
        Assert.Null(TutorialController.Instance.SkipToNextIntroStep());
        Assert.Equal((false, true, true, false), (Is(22), Is(38), Is(39), Is(40)));
        game.Player.CompletedTutorialSteps = [.. steps.Take(21)];
        Assert.Null(TutorialController.Instance.SkipToNextIntroStep());
        Assert.Equal((true, true, false), (Is(22), Is(26), Is(27)));

        bool Is(int step) => game.Player.IsTutorialStepCompleted(step);
    }

    [Fact]
    public void TheSecondMakeoverIsShownOnlyOnceSheCanPayForIt()
    {
        // She has come home without a coin, and gone on to the board.
        using var game = new School().Enrol(2, 148);
        game.User.Coin = 100;
        game.Tap("HomeButton");
        game.RunUntil(() => game.Lesson == 148);
    }

    [Fact]
    public void In_the_first_step_nothing_but_its_pair_can_be_touched()
    {
        using var game = new School();
        game.Start().RunFor(1.5f);
        var before = game.DescribeState();

        game.Drag("3,4", "4,4");
        // This drag takes the very item the guide points at, but to the wrong cell. The four
        // seconds at the end give any delayed effect time to show.
        game.Drag("1,5", "3,5");
        game.RunFor(0.5f);
        game.Tap("3,3");
        game.Tap("3,3");
        game.Tap("HomeButton");
        game.PressKey(Key.Escape);
        game.RunFor(4);

        Assert.Equal(before, game.DescribeState());
        Assert.Same(game.FindItem(1, 5)!.Node, game.Guide.Target);
    }

    /// <summary>
    /// The seed makes each run repeatable, so a failure can be played again with the same moves.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_fidget_who_is_cut_off_at_any_moment_is_never_held(int seed)
    {
        using var game = new School();
        var chance = new Random(seed);
        game.Start();
        // Two out of three points lie in a cell of columns 1 to 5 and rows 3 to 5, since the upper
        // bound of Next is exclusive. The others fall anywhere on the screen, buttons included.
        Vector2 Somewhere() =>
            chance.Next(3) > 0
                ? game.GetCellScreenPosition(chance.Next(1, 6), chance.Next(3, 6))
                : Screen.Size * new Vector2(chance.NextSingle(), chance.NextSingle());

        for (var move = 0; move < 600 && !game.Player.IsTutorialStepCompleted(14); move++)
        {
            // Out of 30 rolls, 10 tap, 10 drag, 9 follow the hint and 1 crashes. The hints are
            // what lets random play reach step 14 within 600 moves.
            var roll = chance.Next(30);
            if (roll < 10)
                game.Tap(Somewhere());
            else if (roll < 20)
                game.Drag(Somewhere(), Somewhere(), 0.05f);
            else if (roll < 29)
                game.Pupil.TryFollowHint();
            else
                game.Crash();
            game.RunFrames(chance.Next(1, 20));
        }

        Assert.True(game.Player.IsTutorialStepCompleted(14), game.DescribeState());
        Assert.True(game.Player.BoardTask.IsTaskCompleted(3));
        Assert.Empty(game.GivenUp);
    }

    [Fact]
    public void A_step_that_has_lost_its_items_lets_the_player_go()
    {
        using var game = new School();
        game.Start();
        game.Pupil.PlayUntilStep(4);

        // The list is copied first, because destroying items changes the collection being
        // searched. Just one step may then be given up, not each one between 4 and 14.
        foreach (var item in game.Board.Items.Where(item => item.Entity.SetID == 11).ToList())
            game.Board.DestroyItem(item);
        game.RunFor(3);

        Assert.Single(game.GivenUp);
        Assert.Equal(14, game.Lesson);
    }

    [Fact]
    public void A_player_from_before_the_tutorial_is_not_sent_back_to_school()
    {
        using var game = new School();
        // Tutorials are off while the game starts, so the player reaches level 4 without having
        // been through a lesson. They are on again before the next visit, which must count the
        // opening steps as passed.
        HeadlessEngine.SetTutorialsEnabled(false);
        game.Start().User.Level = 4;
        HeadlessEngine.SetTutorialsEnabled(true);

        game.Revisit();
        game.RunFor(2);

        Assert.DoesNotContain(game.Lesson, Enumerable.Range(1, 19));
        Assert.True(game.Player.IsTutorialStepCompleted(19));
    }

    [Fact]
    public void An_idle_beginner_is_shown_the_spawner_and_then_the_done_button()
    {
        using var game = new School().Enrol(1);
        game.Board.BoardTask.CompletedMaxTaskNoInRow = 3;
        game.Board.BoardTask.ActiveTasks.Clear();
        game.Revisit();

        game.RunFor(2.5f);
        Assert.Same(game.FindItem(3, 3)!.Node, game.Guide.Target);

        var card = game.Board.GetTaskCards()![0];
        var goal = card.BoardTaskItem.GetSingleItemGoals()[0];
        game.PutItem($"{goal.ItemSet}_{goal.ItemLevel}", 3, 5);
        // A touch takes the hint away and restarts the idle time. The next hint points at the done
        // button, because the item the card asks for is now on the board.
        game.Tap("1,5");
        Assert.Null(game.Guide.Target);
        game.RunFor(2.5f);
        Assert.Same(card.DoneButton.Node, game.Guide.Target);
    }
}
