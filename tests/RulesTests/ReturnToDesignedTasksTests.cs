/*
 * Checks how BoardTasks.LoadTasks brings a player from generated tasks back to the designed list.
 * LoadTasksHalfwayThroughLevel2 writes a save with one generated and one timed task, then loads it
 * with ten designed tasks. CurrentGame.GeneratedTasks decides whether the switch happens, so a
 * test that expects the switch must set it before that call.
 */
namespace RulesTests;

/// <summary>The save says that tasks are generated, but the config no longer generates any.</summary>
public sealed class ReturnToDesignedTasksTests : RulesTestBase
{
    /// <summary>
    /// Both task numbers lie outside the designed numbers 1 to 10, so a test can tell which tasks
    /// were kept.
    /// </summary>
    private const int XpPerTask = 5,
        GeneratedTaskNumber = 77,
        TimedTaskNumber = 88;

    /// <summary>
    /// Field initializers run before the base constructor, so this line runs before App.Start and
    /// must not need the player.
    /// </summary>
    private readonly LevelData _levels = Board.GetPlayerOrEventLevelData();

    private static SavedTasksEntity SavedTasks => Player.BoardTask;

    private static IEnumerable<int> ActiveTaskNumbers => SavedTasks.ActiveTasks.Select(task => task.TaskNo);

    private void LoadTasksHalfwayThroughLevel2()
    {
        const int XpOfGeneratedLevel = 100;
        SavedTasks.DynamicTaskEnabled = true;
        // The saved level needed 100 XP and the player has 50, which is the half that must survive
        // the change to the designed level.
        SavedTasks.LastLevelXPRequirement = XpOfGeneratedLevel;
        (Player.User.Level, Player.User.LevelXP) = (2, XpOfGeneratedLevel / 2);
        SavedTasks.ActiveTasks =
        [
            new() { TaskNo = GeneratedTaskNumber, BoardTaskType = BoardTaskType.GemIndex },
            new()
            {
                TaskNo = TimedTaskNumber,
                BoardTaskType = BoardTaskType.TimeLimited,
                XP = 9,
            },
        ];
        // Each task gives the same XP, so the total XP divided by 5 is the number of completed
        // tasks.
        var definitions = Enumerable
            .Range(1, 10)
            .Select(number => new CustomerTask(
                number,
                preCondition: false,
                levelCondition: 1,
                [new(11, 2, 1)],
                0,
                XpPerTask,
                coinReward: 1
            ));
        DesignedTaskData designedTasks = new()
        {
            TaskList = [.. definitions],
            Mod = 4,
            StartIndex = 7,
        };
        new BoardTasks(Player, designedTasks, _levels, Board).LoadTasks();
    }

    [Fact]
    public void GeneratedTasksAreKeptIfTheirHandlerIsNotLoaded()
    {
        LoadTasksHalfwayThroughLevel2();
        Assert.Equal([GeneratedTaskNumber, TimedTaskNumber], ActiveTaskNumbers);
        Assert.True(SavedTasks.DynamicTaskEnabled);
    }

    [Fact]
    public void PlayerStaysHalfwayThroughTheLevel()
    {
        CurrentGame.GeneratedTasks = new(new());
        LoadTasksHalfwayThroughLevel2();

        int[] xpRangeOfLevel2 = _levels.GetTotalXPAtLevelStartAndEnd(2);
        // The array holds the total XP at the start and at the end of level 2, so their average is
        // the halfway point.
        int middle = (xpRangeOfLevel2[0] + xpRangeOfLevel2[1]) / 2;
        // The player gets the XP of whole tasks.
        const int MaxDifference = (XpPerTask + 1) / 2;
        // A multiple of 5 is at most 2.5 away from any number. The integer division (5 + 1) / 2
        // rounds this up to 3.
        Assert.InRange(Player.User.TotalXP, middle - MaxDifference, middle + MaxDifference);
        // LevelXP counts from the start of the level, so it must change together with TotalXP.
        Assert.Equal(Player.User.TotalXP - xpRangeOfLevel2[0], Player.User.LevelXP);
    }

    [Fact]
    public void TaskListContinuesWithTheTaskForThePlayersXp()
    {
        CurrentGame.GeneratedTasks = new(new());
        LoadTasksHalfwayThroughLevel2();

        Assert.False(SavedTasks.DynamicTaskEnabled);
        // With 20 XP, for example, tasks 1 to 4 would be completed and task 5 would be next.
        int lastCompletedTask = Player.User.TotalXP / XpPerTask;
        Assert.Equal(lastCompletedTask, SavedTasks.CompletedMaxTaskNoInRow);
        // The next task of the list replaces the generated task.
        Assert.Equal([TimedTaskNumber, lastCompletedTask + 1], ActiveTaskNumbers.Take(2));
    }

    [Fact]
    public void OpenTimedTaskLosesItsXp()
    {
        // The XP of the timed task were calculated for generated tasks.
        CurrentGame.GeneratedTasks = new(new());
        LoadTasksHalfwayThroughLevel2();
        Assert.Equal(0, SavedTasks.ActiveTasks.Single(task => task.TaskNo == TimedTaskNumber).XP);
    }
}
