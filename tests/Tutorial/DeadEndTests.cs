/*
 * Puts a pupil into situations where she can serve nobody and checks that the right lessons come
 * at once and in order. DeadEnds describes the situations, Rows pairs their names with two
 * profiles, and the theory plays a first lesson, arranges the dead end and compares the steps
 * seen. Further tests cover a lesson that is turned away and a bag that was only just explained.
 * Arranging must come after the first lesson, as it is the short distance between the two that is
 * tested.
 */
using Tests.TasksTests;

namespace Tests.TutorialTests;

/// <summary>Whoever could serve nobody without a lesson gets it at once, however short ago the last one was.</summary>
public sealed class DeadEndTests
{
    /// <summary>
    /// WayOut lists the tutorial steps expected, in order. Arrange builds the situation, and IsOver
    /// tells afterwards whether the pupil is really out of it; where it simply returns true, only
    /// the steps are judged.
    /// </summary>
    private sealed record DeadEnd(int Level, int[] WayOut, Action<School> Arrange, Func<School, bool> IsOver);

    private static readonly Dictionary<string, DeadEnd> DeadEnds = new()
    {
        ["an empty spawner"] = new(
            6,
            [40],
            game =>
            {
                // Only one use is left, so the spawning that follows empties the spawner. The way
                // out must make it ready again.
                game.FindItem(3, 3)!.Entity.CurrentCapacity = 1;
                Spawn(game);
            },
            game => game.FindItem(3, 3)!.CanSpawnNow(isFree: true)
        ),
        ["a full board"] = new(6, [41, 42], FillBoard, HasRoom),
        ["a full board, who knows the bag"] = new(6, [43, 44], FillBoard, _ => true),
        ["a full board and a full bag"] = new(
            6,
            [43, 44],
            game =>
            {
                // The bag is filled directly, up to its own limit, before the board is, so that
                // putting something away is no way out either.
                var bag = game.Player.Inventory;
                while (!bag.IsFull())
                    bag.InventoryItems.Add(new ItemEntity { SetID = 12, Level = 4 });
                FillBoard(game);
            },
            game =>
            {
                // The second lesson has brought the item back, but now she knows.
                game.TapOn(game.Board.Items.First(item => item.Entity is { SetID: 11, Level: 3 }));
                // Selling one of the items that filled the board frees a cell, and the room is
                // checked only after that.
                game.RunFor(0.5f);
                game.Tap("SellButtonController");
                game.RunFor(1);
                return HasRoom(game);
            }
        ),
        ["a wish that only a closed box can make, at level 4"] = Box(4, 49, 202, 31),
        ["a wish that only a closed box can make, at level 5"] = Box(5, 66, 203, 42),
        ["a wish that only a closed box can make, at level 6"] = Box(6, 71, 204, 51),
        ["a wish that only a closed box can make, at level 7"] = Box(7, 83, 205, 86),
        ["a wish that only a closed box can make, at level 8"] = Box(8, 85, 206, 96),
        ["a wish that only a closed box can make, at level 10"] = Box(10, 4000, 207, 151),
        ["a wish that only a machine can make that has never run"] = new(
            7,
            [87],
            game =>
            {
                // All wishes are turned to set 86 first, so that no other card offers a way out.
                Wish(game, 86);
                game.PutItem("85_1", 2, 5);
                game.PutItem("80_4", 4, 5);
            },
            _ => true
        ),
    };

    public static TheoryData<string, string> Rows
    {
        get
        {
            // Eleven situations with two profiles make 22 rows. Only names are passed, as a
            // DeadEnd holds delegates, while strings let the test runner list the rows one by one.
            TheoryData<string, string> rows = [];
            foreach (var name in DeadEnds.Keys)
            {
                rows.Add(name, "default");
                rows.Add(name, "group-a");
            }
            return rows;
        }
    }

    [Theory]
    [MemberData(nameof(Rows))]
    public void Right_after_another_lesson_the_pupil_is_led_out_of(string name, string profile)
    {
        var deadEnd = DeadEnds[name];
        using var game = new School(profile).Enrol(deadEnd.Level, 45, 46);
        // The bubbled item calls up lessons 45 and 46, which makes them the lesson that has just
        // been given.
        game.PutItem("11_4 bubbled", 3, 5);
        game.Pupil.FollowTutorial();
        Assert.Equal([45, 46], game.Pupil.SeenSteps);

        // Besides the way out, steps 50, 67 and 72 are made open again. The exact comparison below
        // fails if one of them is shown as well.
        foreach (var step in (int[])[.. deadEnd.WayOut, 50, 67, 72])
            game.Player.ResetTutorialStep(step);
        deadEnd.Arrange(game);
        // No time is let pass after the first lesson, so any pause kept between lessons would hold
        // back the way out.
        game.Pupil.FollowTutorial();

        Assert.Equal([45, 46, .. deadEnd.WayOut], game.Pupil.SeenSteps);
        Assert.True(deadEnd.IsOver(game), game.DescribeState());
    }

    [Theory]
    [InlineData("default")]
    [InlineData("group-a")]
    public void Who_turns_away_from_her_portrait_still_hears_of_the_first_box(string profile)
    {
        using var game = new School(profile);
        game.Start();
        // The lesson at step 21 is left by key twice. After the first time play goes on to step
        // 149, after the second step 30 must still be reached, and that last call is itself the
        // check.
        for (var visit = 0; visit < 2; visit++)
        {
            game.Pupil.PlayUntilStep(21);
            game.RunFor(1);
            game.PressKey(Key.Escape);
            if (visit == 0)
                game.Pupil.PlayUntilStep(149);
        }

        game.Pupil.PlayUntilStep(30);
    }

    [Fact]
    public void Who_has_just_been_shown_the_bag_uses_it_before_she_is_told_to_remove_things()
    {
        using var game = new School().Enrol(6, 41, 42, 43, 44);
        FillBoard(game);
        game.Pupil.FollowTutorial();
        Assert.Equal([41, 42], game.Pupil.SeenSteps);

        // Using the bag has freed a cell, and this fills it. The board is asserted to be full
        // again, so steps 43 and 44 are missing because they wait, not because there is room.
        Spawn(game);
        game.Pupil.FollowTutorial();
        Assert.False(HasRoom(game));
        Assert.Equal([41, 42], game.Pupil.SeenSteps);
    }

    /// <summary>Nobody on the strip wants anything but what the new box of the level will make.</summary>
    private static DeadEnd Box(int level, int lesson, int box, int wish) =>
        new(
            level,
            [lesson],
            game =>
            {
                // The wish comes before the box. At level 4, for example, all tasks ask for set
                // 31, then box 202 is awarded, and lesson 49 must get that box onto the board.
                Wish(game, wish);
                game.Award(box);
            },
            game => game.Board.Items.Any(item => item.Entity.SetID == box)
        );

    private static void Wish(School game, int setID)
    {
        // Replaces the goals of all active tasks, so no earlier wish is left that could still be
        // served.
        foreach (var task in game.Player.BoardTask.ActiveTasks)
            task.Goals = [new(setID, 3, 1)];
    }

    private static bool HasRoom(School game) => !game.Board.IsFull();

    private static void FillBoard(School game)
    {
        // One cell is left free and filled by spawning, so the board becomes full through the
        // pupil's own move.
        game.Fill("11_3", leaveFree: 1);
        Spawn(game);
    }

    private static void Spawn(School game)
    {
        // The item at 3, 3 is looked up for each tap, and there must be one: a null result is not
        // handled here.
        game.TapOn(game.FindItem(3, 3)!);
        game.TapOn(game.FindItem(3, 3)!);
    }
}
