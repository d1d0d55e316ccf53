/*
 * Plays tutorial lessons in a simulated game and checks which steps open, in which order, and what
 * is saved as completed afterwards. A table gives each named lesson a player level, the expected
 * steps and an action that brings about its occasion; the theories look entries up by name. The
 * path is the same in each of them: a School is enrolled with the steps that are still open, the
 * occasion acts on the running game, the pupil follows the guide, and AssertLearned inspects what
 * is left. Enrolling has to come first, because the occasion works on the board and the player
 * that it returns. The separate facts build their own School for cases in which a lesson must
 * wait, be skipped or give way.
 */
using Tests.DiariesTests;
using Tests.TasksTests;

namespace Tests.TutorialTests;

public sealed class LessonTests
{
    /// <summary>
    /// Shown lists the steps in the exact order in which they must open, and AssertLearned checks
    /// the same list. AlsoLearned names steps that are open at enrolment too but must not be seen:
    /// "bathroom box" enrols 49 and 50, and the run fails if 50 shows up in SeenSteps. Null counts
    /// as an empty list.
    /// </summary>
    private sealed record Lesson(int Level, int[] Shown, Action<School> Occasion, string Profile = "default", int[]? AlsoLearned = null);

    /// <summary>
    /// The key is also the test case and part of the name given to Diary.Compare, so renaming an
    /// entry changes what its diary is compared under. Entries are set through the indexer, so a
    /// repeated key would silently replace the earlier lesson instead of throwing.
    /// </summary>
    private static readonly Dictionary<string, Lesson> Lessons = new()
    {
        ["two goals"] = new(
            4,
            [27],
            game =>
            {
                game.Player.BoardTask.ActiveTasks[0].Goals = [new(11, 5, 1), new(12, 4, 1)];
                game.Revisit();
            },
            "group-a"
        ),
        ["refill"] = new(2, [35], game =>
        {
            // Energy has to be gone before the spawner is tapped. The wait then ends as soon as a
            // step is open, since Lesson is 0 while there is none.
            game.User.Energy = 0;
            Spawn(game, game.FindItem(3, 3)!);
            game.RunUntil(() => game.Lesson != 0);
        }),
        ["collectable"] = new(2, [37], game =>
        {
            game.Award(61);
            game.RunFor(0.5f);
            game.Tap("RewardsAreaController/Button");
        }),
        ["empty spawner"] = new(2, [40], game =>
        {
            // With a capacity of 1, the two taps in Spawn are enough to use the spawner up.
            game.FindItem(3, 3)!.Entity.CurrentCapacity = 1;
            Spawn(game, game.FindItem(3, 3)!);
        }),
        ["bag"] = new(6, [41, 42], FillBoard),
        ["remove and undo"] = new(6, [43, 44], FillBoard),
        ["bubble"] = new(5, [45, 46], game => game.PutItem("11_4 bubbled", 3, 5)),
        ["scissors"] = new(9, [47, 48], game => Merge(game, "22_2")),
        ["wand"] = new(9, [54, 55], game => Spawn(game, game.FindItem(3, 3)!)),
        ["charger"] = new(12, [56, 57], game =>
        {
            // The occasion is the same as for "empty spawner". Which lesson opens depends on the
            // steps enrolled, here 56 and 57 instead of 40.
            game.FindItem(3, 3)!.Entity.CurrentCapacity = 1;
            Spawn(game, game.FindItem(3, 3)!);
        }),
        ["dart"] = new(12, [58, 59], game => game.PutItem("11_4 bubbled", 3, 5)),
        ["bathroom box"] = new(4, [49], game => game.Award(202), AlsoLearned: [50]),
        ["garden box"] = new(5, [66], game => game.Award(203), AlsoLearned: [67]),
        ["buried box"] = new(
            5,
            [66],
            game =>
            {
                // The box is won first and another item is awarded after it, so the lesson has to
                // open although the box is not the latest reward. The expected steps are those of
                // "garden box".
                game.User.AddWonItem(203, 1, "test");
                game.Award(11);
            },
            AlsoLearned: [67]
        ),
        ["coffee box"] = new(6, [71], game => game.Award(204), AlsoLearned: [72]),
        ["sewing box"] = new(8, [83], game => game.Award(205), AlsoLearned: [84]),
        ["snack box"] = new(8, [85], game => game.Award(206), AlsoLearned: [86]),
        ["later box"] = new(10, [4000], game => game.Award(207)),
        ["chest"] = new(4, [78, 79, 80, 81], game =>
        {
            game.Award(112);
            game.Revisit();
        }),
        ["sewing"] = new(7, [87, 88, 89, 90, 91, 92, 96], game =>
        {
            // Step 87 needs both items on the board, whichever comes last, as
            // AMachineIsTaughtAsSoonAsAllOfItIsThere checks with the same two.
            game.PutItem("85_1", 2, 5);
            game.PutItem("80_4", 4, 5);
        }),
        ["sewing anew"] = new(7, [97], game => game.PutItem("85_1", 2, 2)),
        ["long sewing"] = new(
            7,
            [93, 94, 95, 96],
            game =>
            {
                // The progress is written straight into the item's entity, so the board is visited
                // again only after the machine and both other items are in place.
                game.PutItem("85_3", 2, 5).Entity.CurrentTaskIndex = 3;
                game.PutItem("80_4", 4, 5);
                game.PutItem("81_2", 2, 4);
                game.Revisit();
            },
            "group-a"
        ),
        ["vending"] = new(8, [98, 99, 100, 101, 102], game =>
        {
            game.PutItem("95_1", 2, 5);
            game.PutItem("90_1", 4, 5);
            game.Revisit();
        }),
        ["charge"] = new(8, [102], game =>
        {
            // The machine alone is enough here: steps 98 to 101 are not enrolled and so count as
            // learned, which leaves 102 as the one to open.
            game.PutItem("95_1", 2, 5);
            game.Revisit();
        }),
        ["tokens"] = new(8, [103, 104], game =>
        {
            game.PutItem("95_1", 2, 5);
            game.PutItem("91_1", 3, 5);
            game.PutItem("91_1", 4, 4);
        }),
        ["charge bar"] = new(8, [105], game =>
        {
            game.PutItem("95_2", 2, 7);
            game.Revisit();
        }),
        // No new box is waiting, of which she would have to hear at once.
        ["shelf"] = new(15, [144, 145, 146], game =>
        {
            game.User.ActiveRewards.Clear();
            game.Board.Save();
        }),
        ["avatar"] = new(2, [153], _ => { }),
        // The shop's button was taught before, and she left it there.
        ["free supply"] = new(3, [152], game =>
        {
            game.Tap("HomeButton");
            game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
            game.Tap("ShopButton");
            game.RunUntil(() => game.Lesson != 0);
        }),
        ["second spawner"] = new(2, [62, 63], game => Merge(game, "20_3")),
        ["second spawner out of jelly"] = new(2, [62, 63], game =>
        {
            // The second spawner is bought out of its jelly instead of merged, and must lead to
            // the same steps as "second spawner". The gems spent here do not disturb the gem check
            // of the test, which takes its count after the occasion.
            game.User.Gem = 50;
            game.TapOn(game.PutItem("20_4 jelly", 2, 5));
            game.RunFor(0.5f);
            game.Tap("FreeItemWithGemsButton");
        }),
        ["totes"] = new(2, [115, 62, 63], game =>
        {
            var box = game.PutItem("201_1", 2, 5);
            // The loop stops at the tap that opens a lesson, so no further tap disturbs it. The
            // limit of four keeps a lesson that fails to open from hanging the test; the
            // comparison of the seen steps then reports it.
            for (var tap = 0; tap < 4 && game.Lesson == 0; tap++)
            {
                game.TapOn(box);
                game.RunFor(0.5f);
            }
        }),
        ["jelly"] = new(2, [20], game =>
        {
            game.PutItem("11_1 jelly", 2, 5);
            for (var tap = 0; tap < 20 && game.Lesson == 0; tap++)
            {
                game.TapOn(game.FindItem(3, 3)!);
                game.RunFor(0.5f);
            }
        }),
    };

    /// <summary>
    /// Only the names go to xUnit, because a Lesson holds a delegate, which xUnit cannot serialize
    /// to list and rerun a single case. Each test looks its lesson up again by name.
    /// </summary>
    public static TheoryData<string> Names => [.. Lessons.Keys];

    /// <summary>
    /// Follows a lesson from its occasion to its end while trying a wrong move in each step. Begin
    /// is not used, because the diary has to be set up between enrolment and occasion.
    /// </summary>
    [Theory]
    [NeedsFonts]
    [MemberData(nameof(Names))]
    public void A_lesson_opens_on_its_occasion_and_is_learned_by_following_the_guide(string name)
    {
        var lesson = Lessons[name];
        using var game = Enrol(lesson);
        game.RunFor(3);
        var diary = new Diary(game, hasItems: true);
        diary.Skip();
        lesson.Occasion(game);
        // Counted after the occasion, so that only the lesson itself is measured. At the end the
        // gems must be exactly equal, while boosters may have been added but not lost.
        var (gems, boosters) = (game.User.Gem, game.User.Boosters.Select(booster => booster.BoosterCount).ToList());
        var reports = new Heard<ReportEvents.TutorialChanged>();
        game.Pupil.StepOpened += step =>
        {
            diary.Write($"{(TutorialStepId)step}");
            Stray(game);
        };

        game.Pupil.FollowTutorial();

        diary.Write("learned");
        diary.Compare($"lesson {name}");
        Assert.Equal(lesson.Shown, game.Pupil.SeenSteps);
        // On the way to the shelf only the last step counts.
        int[] stages = [144, 145, 4000];
        // Shown without the stages must match the steps reported as no longer active, in order.
        // For "shelf", 144, 145 and 146 shrink to "tutorial_146"; for "later box", 4000 drops out
        // and no such report may come at all.
        Assert.Equal(
            lesson.Shown.Except(stages).Select(step => $"tutorial_{step}"),
            reports.Where(e => !e.IsTutorialActive).Select(e => e.Reason)
        );
        AssertLearned(game, lesson);
        Assert.Equal(gems, game.User.Gem);
        Assert.All(game.User.Boosters.Zip(boosters), pair => Assert.True(pair.First.BoosterCount >= pair.Second));
    }

    /// <summary>
    /// Each step is interrupted twice over: by the crash, and then by leaving the board. SeenSteps
    /// is not compared, because interrupted steps open more than once; what counts is that
    /// everything is learned in the end.
    /// </summary>
    [Theory]
    [NeedsFonts]
    [InlineData("bag")]
    [InlineData("scissors")]
    [InlineData("chest")]
    [InlineData("sewing")]
    [InlineData("vending")]
    [InlineData("shelf")]
    public void A_lesson_that_is_cut_off_and_left_in_every_step_is_still_learned(string name)
    {
        using var game = Begin(Lessons[name]);
        game.CrashInEveryStep();
        // CrashInEveryStep has put its own handler into StepOpened. It is kept here, because the
        // assignment below replaces it and has to call it itself.
        var (crash, diary) = (game.Pupil.StepOpened!, new Diary(game, hasItems: true));
        diary.Skip();
        HashSet<int> left = [];
        game.Pupil.StepOpened = step =>
        {
            crash(step);
            game.RunFor(1.5f);
            // The crash may already have led to a different step, in which case there is nothing
            // to leave. Add returns false when the step was left before, so each step is left once
            // and then followed; otherwise the lesson would go round for ever.
            if (game.Lesson != step || !left.Add(step))
                return;
            game.PressKey(Key.Escape);
            diary.Write($"{(TutorialStepId)step} left");
            game.Revisit();
        };

        game.Pupil.FollowTutorial();

        diary.Compare($"lesson {name} left");
        AssertLearned(game, Lessons[name]);
    }

    /// <summary>
    /// Energy is set to zero before the occasion, so a tap on the machine that cost energy would
    /// stop the pupil and leave steps uncompleted.
    /// </summary>
    [Theory]
    [InlineData("sewing")]
    [InlineData("vending")]
    public void A_lesson_whose_taps_are_free_needs_no_energy(string name)
    {
        using var game = new School().Enrol(Lessons[name].Level, Lessons[name].Shown);
        game.User.Energy = 0;
        Lessons[name].Occasion(game);

        game.Pupil.FollowTutorial();

        AssertLearned(game, Lessons[name]);
    }

    /// <summary>
    /// The item tree opens over the shop and takes the guide's place. Once it is closed, the shop,
    /// step 152 and a target for the guide must all be there again.
    /// </summary>
    [Fact]
    public void WhoAsksWhatTheFreeGiftHoldsIsShownItAgainAfterwards()
    {
        using var game = Begin(Lessons["free supply"]);
        game.RunUntil(() => game.Lesson == 152);
        game.RunFor(1);
        game.Tap("SupplyCard/InfoButton");
        game.RunFor(3);
        Assert.Equal(nameof(ItemTreePopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(3);
        Assert.Equal((nameof(ShopPopup), 152, true), (game.PopupName, game.Lesson, game.Guide.Target != null));
    }

    [Fact]
    public void WhoFeedsTheSewingMachineAloneIsNotTaughtToFeedItLater()
    {
        int[] all = [87, 88, 89, 90, 91, 92, 96, 97];
        using var game = new School().Enrol(7, all);
        var machine = game.PutItem("85_1", 2, 5);
        // The item is taken from the machine's current goal instead of a fixed name, so that the
        // machine accepts it when it is dragged there. Feeding it completes 87 to 89 and leaves
        // the five later steps open.
        game.PutItem($"{machine.ItemRuntimeData.CurrentGoal!.SetID}_{machine.ItemRuntimeData.CurrentGoal.Level}", 4, 5);
        game.Drag("4,5", "2,5");
        game.RunFor(3);
        Assert.Equal([87, 88, 89], all.Where(step => game.Player.IsTutorialStepCompleted(step)));
    }

    /// <summary>
    /// Dragging the token onto the machine does what steps 98 to 100 would teach, so the first step
    /// to open is 101.
    /// </summary>
    [Fact]
    public void WhoWakesTheVendingMachineAloneIsTaughtOnlyToUseIt()
    {
        using var game = new School().Enrol(8, 98, 99, 100, 101, 102);
        game.PutItem("95_1", 2, 5);
        game.PutItem("91_1", 4, 5);
        game.Drag("4,5", "2,5");
        game.RunUntil(() => game.Lesson == 101);
        Assert.True(game.Player.IsTutorialStepCompleted(100));
    }

    /// <summary>What she has found out alone is not taught, and counts as learned.</summary>
    [Theory]
    [InlineData(115, "3,5", "20_4", "201_1")]
    [InlineData(45, "2,2", "11_4 bubbled")]
    [InlineData(20, "3,3")]
    public void WhoKnowsALessonAlreadyIsSparedIt(int lesson, string place, params string[] items)
    {
        using var game = new School().Enrol(2, lesson);
        // Index pairs each item with its position, so they stand side by side from column 2 on:
        // "20_4" at 2,5 and "201_1" at 3,5, which is the cell that case taps. The last case adds
        // no items and taps 3,3 only.
        foreach (var (column, item) in items.Index())
            game.PutItem(item, 2 + column, 5);
        for (var tap = 0; tap < 20 && !game.Player.IsTutorialStepCompleted(lesson); tap++, game.RunFor(0.5f))
            game.Tap(place);
        game.RunFor(3);
        Assert.Equal((0, true), (game.Lesson, game.Player.IsTutorialStepCompleted(lesson)));
        Assert.DoesNotContain(lesson, game.Pupil.SeenSteps);
    }

    [Fact]
    public void Testers_read_in_the_log_which_step_has_opened()
    {
        using var game = new School(developer: true).Enrol(12, 58, 59);
        Lessons["dart"].Occasion(game);
        game.Pupil.FollowTutorial();

        Assert.Contains(game.LogMessages, message => message.EndsWith("Tutorial Step is opened:Tutorial_58"));
    }

    [Fact]
    public void A_tester_opens_a_step_at_once_or_reads_why_not()
    {
        using var game = new School(developer: true).Enrol(12, 54, 55, 56, 57);
        // The last lesson was on another topic and no customer has been served since, so a new
        // topic is not due by itself. Whatever opens here was opened by the cheat, which still
        // refuses until an empty spawner gives it something to point at.
        game.Player.LastLesson = new() { Topic = 20, CustomersServed = game.Player.BoardTask.TotalCompletedTaskCount };
        game.CallCheat("TriggerTutorial", "TutorialNoEnd=56");
        game.RunFor(1);
        Assert.Equal(0, game.Lesson);
        Assert.Contains(game.LogMessages, message => message.EndsWith("Tutorial 56 does not open: it has nothing to point at"));

        game.PutItem("20_4 empty", 2, 5);
        game.CallCheat("TriggerTutorial", "TutorialNoEnd=56");
        game.RunFor(1);
        Assert.Equal(56, game.Lesson);
    }

    /// <summary>
    /// Two "12_2" merge into the very item the customer wants, so no lesson may open. Two "22_2"
    /// then give one that nobody waits for; the lesson opens and must leave the wanted item of set
    /// 12 whole.
    /// </summary>
    [Fact]
    public void No_lesson_cuts_up_what_a_customer_is_waiting_for()
    {
        using var game = new School().Enrol(9, 47, 48);
        game.Player.BoardTask.ActiveTasks[0].Goals = [new(12, 3, 1)];

        Merge(game, "12_2");
        game.RunFor(2);
        Assert.Equal(0, game.Lesson);

        game.PutItem("22_2", 4, 5);
        game.PutItem("22_2", 5, 5);
        game.Drag("4,5", "5,5");
        game.Pupil.FollowTutorial();
        Assert.Contains(game.Board.Items, item => item.Entity is { SetID: 12, Level: 3 });
        Assert.Equal([47, 48], game.Pupil.SeenSteps);
    }

    [Fact]
    public void No_question_about_stars_breaks_into_a_lesson()
    {
        using var game = new School();
        HeadlessEngine.EnableFeatures("Rating");
        game.Enrol(9, 47, 48).Player.BoardTask.TotalCompletedTaskCount = 60;

        Merge(game, "22_2");
        // The rating question is asked in the gap after the merge, when the lesson is due but not
        // yet open. The lesson must win, and no popup may show.
        Assert.Equal(0, game.Lesson);
        RatingHandler.Current!.OpenRatingPopupIfDue();
        game.RunFor(2);

        Assert.Equal((47, "none"), (game.Lesson, game.PopupName));
    }

    /// <summary>
    /// Three steps are due at once, and 97 comes first. Serving a customer then frees the way for
    /// the next topic, in which 105 follows 102 without another customer.
    /// </summary>
    [Fact]
    public void OfAllLessonsThatAreDueTheMostUrgentOpensAndItsTopicGoesOn()
    {
        using var game = new School().Enrol(8, 97, 102, 105);
        game.PutItem("95_2", 2, 7);
        game.PutItem("85_1", 4, 5);

        game.Revisit();
        game.Pupil.FollowTutorial();
        Assert.Equal([97], game.Pupil.SeenSteps);

        game.Supply(game.Cards[0]);
        game.RunFor(1);
        game.Tap("DoneButton");
        game.RunUntil(() => game.Lesson != 0);
        game.Pupil.FollowTutorial();
        Assert.Equal([97, 102, 105], game.Pupil.SeenSteps);
    }

    /// <summary>Whichever part comes last completes the occasion.</summary>
    [Theory]
    [InlineData(87, "80_4", "85_1")]
    [InlineData(87, "85_1", "80_4")]
    [InlineData(98, "90_1", "95_1")]
    [InlineData(98, "95_1", "90_1")]
    public void AMachineIsTaughtAsSoonAsAllOfItIsThere(int lesson, string first, string last)
    {
        using var game = new School().Enrol(8, lesson);
        game.PutItem(first, 2, 5);
        game.RunFor(2);
        Assert.Equal(0, game.Lesson);
        game.PutItem(last, 4, 5);
        game.RunUntil(() => game.Lesson == lesson);
    }

    /// <summary>
    /// The step is requested three times: arrow, arrow, hand. The check at the top of the loop
    /// shows that two finished arrow rounds leave the arrow uncompleted; only finishing the hand
    /// completes it.
    /// </summary>
    [Fact]
    public void Any_screen_can_have_its_button_pointed_at_and_the_arrow_returns_until_the_hand_was_followed()
    {
        using var game = new School().Enrol(5, 119, 120);
        object button = SceneController.Instance!.BoardScreenView.InventoryButton;
        foreach (var step in (TutorialStepId[])[TutorialStepId.ButtonByArrow, TutorialStepId.ButtonByArrow, TutorialStepId.ButtonByHand])
        {
            Assert.False(game.Player.IsTutorialStepCompleted(TutorialStepId.ButtonByArrow));
            RibbonRoom.Lessons.RequestStep(step, button);
            game.RunFor(1);
            Assert.Equal((int)step, game.Lesson);
            RibbonRoom.Lessons.NotifyStepDone(step);
            game.RunFor(1);
        }
        Assert.True(game.Player.IsTutorialStepCompleted(TutorialStepId.ButtonByArrow));
    }

    /// <summary>She first tries whether the thing at hand can go elsewhere.</summary>
    private static void Stray(School game)
    {
        // Does nothing when the guide points at something other than an item, such as a button, or
        // when the board is full. On a full board the try at the inventory is left out as well.
        if (
            game.Guide.Target?.GetComponent<ItemController>() is not { } item
            || game.Board.GetFreePositions().LastOrDefault() is not { } free
        )
            return;
        foreach (var place in (string[])[$"{free.Coordinate.x},{free.Coordinate.y}", "InventoryButton"])
        {
            // The item's position is read anew for each drag, since the try before may have moved
            // it.
            game.Drag(Camera.WorldToScreen(item.Node.WorldPosition), game.GetScreenPosition(place));
            game.RunFor(1);
        }
    }

    private static School Begin(Lesson lesson)
    {
        var game = Enrol(lesson);
        lesson.Occasion(game);
        return game;
    }

    /// <summary>
    /// The journal is started before enrolment. The steps passed to Enrol are those still to be
    /// learned; what a test leaves out counts as completed.
    /// </summary>
    private static School Enrol(Lesson lesson)
    {
        var game = new School(lesson.Profile);
        game.StartReportJournal();
        return game.Enrol(lesson.Level, [.. lesson.Shown, .. lesson.AlsoLearned ?? []]);
    }

    private static void AssertLearned(School game, Lesson lesson)
    {
        // The step for any later box is the one that comes again and again.
        Assert.All(lesson.Shown, step => Assert.Equal(step != 4000, game.Player.IsTutorialStepCompleted(step)));
        Assert.Empty(game.GivenUp);
        Assert.Equal(SceneController.State.GAMEPLAY_ACTIVE, GameComponent.SceneState);
        // Whatever it has held back is free again.
        Assert.DoesNotContain(Node.Root.GetComponentsInChildren<AutoClosingWidget>(), handler => !handler.Enabled);
        Assert.DoesNotContain(Node.Root.GetComponentsInChildren<Button>(activeOnly: true), button => !button.Enabled);
        Assert.All(game.Board.Items, item =>
        {
            Assert.Equal(DraggableItem.InteractionStatus.ACTIVE, item.DraggableItem.CurrentInteractionStatus);
            Assert.Equal(SortingLayerManager.BoardItem, item.SortingData.LayerName);
        });
    }

    private static void Spawn(School game, ItemController spawner)
    {
        game.TapOn(spawner);
        game.TapOn(spawner);
    }

    /// <summary>
    /// Kinds are written as set and level, so two "12_2" become an item of set 12 at level 3. The
    /// cells 2,5 and 3,5 have to be free.
    /// </summary>
    private static void Merge(School game, string kind)
    {
        game.PutItem(kind, 2, 5);
        game.PutItem(kind, 3, 5);
        game.Drag("2,5", "3,5");
    }

    /// <summary>
    /// One cell stays free, and the taps on the spawner fill it, so the board is full when the
    /// lesson opens.
    /// </summary>
    private static void FillBoard(School game)
    {
        game.Fill("11_3", leaveFree: 1);
        Spawn(game, game.FindItem(3, 3)!);
    }
}
