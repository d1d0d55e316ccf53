/*
 * Checks which tasks a saved game opens, when a task counts as completable, how XP follows a new
 * balance test group, and what the timed tasks and the built-in task list contain. The tests share
 * one pattern: they change the ten-task list, the board data or the save, call LoadTasks, and
 * compare the numbers in ActiveTaskNumbers. LoadTasks returns the BoardTasks object for tests that
 * go on to complete a task. The save is the shared state: BoardTasks, the timed task factory and
 * the XP methods work on the same _playerSave, so a change made before a call is what that call
 * finds.
 */
using static Tests.ItemCodes;

namespace Tests.TasksTests;

public sealed class TaskListTests : IDisposable
{
    /// <summary>
    /// The two values must differ, since tests tell by the XP whether an open task was refreshed
    /// from the list or kept as saved.
    /// </summary>
    private const int XpPerTask = 5,
        XpOfSavedTask = 99;

    /// <summary>
    /// Must stay above _boardData: field initializers run in textual order, so the game exists
    /// before the board data is loaded.
    /// </summary>
    private readonly HeadlessGame _game = new();
    private readonly BoardData _boardData = BoardDataLoader.LoadMainBoard();
    private readonly LevelData _levelData;
    private readonly PlayerSave _playerSave;

    /// <summary>After the last of the ten tasks, tasks 7 to 10 repeat.</summary>
    private readonly DesignedTaskData _designedTaskList = new()
    {
        Mod = 4,
        StartIndex = 7,
        TaskList =
        [
            .. Enumerable
                .Range(1, 10)
                .Select(number => new CustomerTask(
                    number,
                    preCondition: false,
                    levelCondition: 1,
                    [new(MakeupSetId, 2, 1)],
                    seasonPoint: 0,
                    XpPerTask,
                    coinReward: 1
                )),
        ],
    };

    public TaskListTests()
    {
        // The expected task numbers rely on three places, so the limit is fixed here and not taken
        // from the loaded data.
        _boardData.MaxActiveTaskCount = 3;
        _levelData = _boardData.GetPlayerOrEventLevelData();
        _playerSave = new PlayerSave(_boardData);
    }

    private SavedTasksEntity SavedTasks => _playerSave.BoardTask;

    private IEnumerable<int> ActiveTaskNumbers => SavedTasks.ActiveTasks.Select(task => task.TaskNo);

    /// <summary>
    /// Goal, XP and coins differ from those of the list's task with the same number, so a refreshed
    /// task can be recognized.
    /// </summary>
    private static CustomerTask CreateSavedTask(int taskNumber) =>
        new(taskNumber, preCondition: false, levelCondition: 1, [new(HairSetId, 7, 1)], seasonPoint: 0, XpOfSavedTask, coinReward: 99);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(0, new[] { 1, 2, 3 })]
    // Tasks 11 to 14 and 15 to 18 repeat the last four tasks of the list.
    [InlineData(10, new[] { 11, 12, 13 })]
    [InlineData(14, new[] { 15, 16, 17 })]
    public void TheNextThreeTasksAreOpen(int lastCompletedTask, int[] openTasks)
    {
        // Numbering goes on past the end of the list. After task 14 come 15, 16 and 17, which
        // stand for tasks 7, 8 and 9 in their second repetition.
        SavedTasks.CompletedMaxTaskNoInRow = lastCompletedTask;
        LoadTasks();
        Assert.Equal(openTasks, ActiveTaskNumbers);
    }

    [Fact]
    public void RepeatedTasksOpenOnlyAfterTheLastTaskOfTheList()
    {
        const int LastTaskOfList = 10;
        SavedTasks.CompletedMaxTaskNoInRow = LastTaskOfList - 1;
        LoadTasks();
        // Two places stay empty here: the repetition may not start while a task of the list itself
        // is still open.
        Assert.Equal([LastTaskOfList], ActiveTaskNumbers);
    }

    /// <summary>Task 7 needs level 7. Each repetition needs four levels more.</summary>
    [Theory]
    [InlineData(10, 12, new[] { 11, 12 })]
    [InlineData(14, 16, new[] { 15, 16 })]
    public void RepeatedTasksNeedHigherLevels(int lastCompletedTask, int playerLevel, int[] openTasks)
    {
        CurrentGame.Balance.BoardTasksConfig.LoopLevelConditionActive = true;
        // Giving each task its own number as level makes the sum easy to check: task 12 copies
        // task 8 and needs 8 + 4 = 12, task 16 copies it again and needs 8 + 2 * 4 = 16. The
        // player levels 12 and 16 thus let in two tasks and shut out the third.
        _designedTaskList.TaskList.ForEach(task => task.LevelCondition = task.TaskNo);
        (SavedTasks.CompletedMaxTaskNoInRow, _playerSave.User.Level) = (lastCompletedTask, playerLevel);
        LoadTasks();
        Assert.Equal(openTasks, ActiveTaskNumbers);
        Assert.Equal(openTasks, SavedTasks.ActiveTasks.Select(task => task.LevelCondition));
    }

    [Fact]
    public void TasksFromTheListsOfOldSavesAreNotDuplicated()
    {
        // Covers both kinds of overlap: task 2 is open and in a leftover list, task 5 is in both
        // leftover lists. Open tasks come first in the result, then the leftover ones.
        SavedTasks.ActiveTasks = [CreateSavedTask(2)];
        SavedTasks.LeftoverActiveTasks = [CreateSavedTask(2), CreateSavedTask(5)];
        SavedTasks.LeftoverDoubleTasks = [CreateSavedTask(5)];
        LoadTasks();
        // One more task from the list fills the third place.
        Assert.Equal([2, 5, 1], ActiveTaskNumbers);
    }

    private const int MinPlayerLevelForItem = 5;

    [Theory]
    [InlineData(MinPlayerLevelForItem - 1, 0)]
    [InlineData(MinPlayerLevelForItem, 1)]
    public void ShortTaskAsksForAnItemOnlyFromItsUnlockLevelOn(int playerLevel, int expectedItems)
    {
        const int CoinValueOfItem = 10;
        // The range allows just one sum, and the only item is worth exactly that. Below the unlock
        // level there is no candidate, so the result is empty and not an error.
        var plan = new BoardTasksConfig { CoinMin = CoinValueOfItem, CoinMax = CoinValueOfItem };
        plan.ItemValueList.Add(
            new()
            {
                SetID = MakeupSetId,
                Level = 2,
                CoinVal = CoinValueOfItem,
                UnlockLevel = MinPlayerLevelForItem,
            }
        );
        Assert.Equal(expectedItems, plan.PickFewItemsForShortTask(playerLevel, out _).Count);
    }

    [Fact]
    public void NextTasksOpenOnlyAfterAPreconditionTaskIsCompleted()
    {
        // The precondition sits on the first task, so it blocks tasks 2 and 3 from the two places
        // that are free at loading.
        _designedTaskList.TaskList[0].PreCondition = true;
        var tasks = LoadTasks();
        Assert.Equal([1], ActiveTaskNumbers);
        // Task 1 is still in ActiveTasks when it is passed as completed. Three new tasks are
        // expected all the same, so it must not be counted against the limit.
        var nextTasks = tasks.AddTasksUpToLimit(newLevel: 1, completedTask: SavedTasks.ActiveTasks[0]);
        Assert.Equal([2, 3, 4], nextTasks.Select(task => task.TaskNo));
    }

    /// <summary>Without a task, the player could never reach the higher level.</summary>
    [Fact]
    public void NextTaskOpensEvenIfAllRemainingTasksNeedAHigherLevel()
    {
        const int HigherLevel = 9;
        foreach (var task in _designedTaskList.TaskList.Where(task => task.TaskNo > 1))
            task.LevelCondition = HigherLevel;
        var tasks = LoadTasks();
        Assert.Equal([1], ActiveTaskNumbers);
        // Single also checks the upper bound: the exception to the level rule opens one task, not
        // enough to fill the three places.
        var nextTask = tasks.AddTasksUpToLimit(newLevel: 1, completedTask: SavedTasks.ActiveTasks[0]).Single();
        Assert.Equal(2, nextTask.TaskNo);
    }

    [Fact]
    public void SavedTaskGetsTheValuesOfTheTaskListIfItIsStillListed()
    {
        // While the list repeats, number 40 would stand for task 8, since 40 - 11 = 29 leaves 1
        // when divided by 4. Only without repetition is it a task that the list does not know.
        const int TaskBeyondTheList = 40;
        StopRepeatingTasksAfterTheEndOfTheList();
        SavedTasks.ActiveTasks = [CreateSavedTask(2), CreateSavedTask(TaskBeyondTheList)];
        LoadTasks();
        // One more task from the list fills the third place.
        Assert.Equal(
            [(2, XpPerTask), (TaskBeyondTheList, XpOfSavedTask), (1, XpPerTask)],
            SavedTasks.ActiveTasks.Select(task => (task.TaskNo, task.XP))
        );

        void StopRepeatingTasksAfterTheEndOfTheList() => _designedTaskList.Mod = 0;
    }

    [Fact]
    public void CompletingATaskOfTheListKeepsTheSpecialTaskWithTheSameNumber()
    {
        // Added on top of the limit: the special task takes none of the three places, so the list
        // still opens three tasks of its own.
        SavedTasks.ActiveTasks.Add(new(_boardData.StoryData!.SpecialTaskDataList[0]));
        LoadTasks();
        // Both the special task and the first task of the list have number 1.
        Assert.Equal([1, 1, 2, 3], ActiveTaskNumbers);
        // The number is ambiguous here, so the type has to decide which of the two tasks is
        // completed.
        SavedTasks.CompleteActiveTask(1, BoardTaskType.Default);
        Assert.True(SavedTasks.HasActiveTaskOfType(BoardTaskType.Special));
    }

    [Fact]
    public void TaskForTwoEqualItemsCannotBeCompletedWithOne()
    {
        var task = CreateTaskForTwoSportswearItems();
        PutSportswearOnBoard(itemCount: 1);
        Assert.False(task.CanBeCompleted(_playerSave));
    }

    [Fact]
    public void ItemInJellyDoesNotCountForATask()
    {
        var task = CreateTaskForTwoSportswearItems();
        PutSportswearOnBoard(itemCount: 2, isLastInJelly: true);
        Assert.False(task.CanBeCompleted(_playerSave));
        // The free item in row 0 meets one of the two goals, so only one item is reported,
        // although the board shows two.
        Assert.Equal(new(SportswearSetId, SportswearItemLevel), task.FindMissingItems(_playerSave).Single());

        PutSportswearOnBoard(itemCount: 2, isLastInJelly: false);
        Assert.True(task.CanBeCompleted(_playerSave));
    }

    private const int SportswearItemLevel = 3;

    private static CustomerTask CreateTaskForTwoSportswearItems()
    {
        // The goal is listed twice with quantity 1, not once with quantity 2. This checks that an
        // item used for one goal is not counted again for the next.
        var goal = new TaskGoal(SportswearSetId, SportswearItemLevel, 1);
        return new(1, preCondition: false, levelCondition: 1, [goal, goal], seasonPoint: 0, xp: 1, coinReward: 1);
    }

    private void PutSportswearOnBoard(int itemCount, bool isLastInJelly = false)
    {
        // Replaces the whole board, so a test can call this again without items left from the call
        // before.
        _playerSave.Positions =
        [
            .. Enumerable
                .Range(0, itemCount)
                .Select(row => new BoardPositionEntity
                {
                    Cell = new(new Coordinate(0, row)),
                    Item = new ItemEntity { SetID = SportswearSetId, Level = SportswearItemLevel },
                }),
        ];
        // Needs at least one item, as the last position is read by index. With two items, the one
        // in row 0 always stays free.
        _playerSave.Positions[^1].Item!.IsJelly = isLastInJelly;
    }

    [Fact]
    public void NewBalanceTestGroupLimitsTheXpToThePlayersLevel()
    {
        int[] xpRange = _levelData.GetTotalXPAtLevelStartAndEnd(3);
        const int MoreXpThanLevel3Has = 9000;
        var user = _playerSave.User;
        (user.Level, user.TotalXP, user.LevelXP) = (3, MoreXpThanLevel3Has, MoreXpThanLevel3Has);
        // The new entity has no mark that the XP were adjusted, so the call below has to adjust
        // them.
        user.BalanceTestEntity = new();

        _designedTaskList.AdaptProgressToNewBalanceTestGroup(_playerSave, _levelData);

        // The range ends where the next level starts. If level 3 ran from 100 to 160, the total
        // would become 159 and the XP within the level 59.
        Assert.Equal(xpRange[1] - 1, user.TotalXP);
        Assert.Equal(xpRange[1] - xpRange[0] - 1, user.LevelXP);
    }

    [Fact]
    public void NewBalanceTestGroupCompletesTheOpenTasksThatRequireAPlayerLevel()
    {
        LoadTasks();
        Assert.Equal([1, 2, 3], ActiveTaskNumbers);
        // Task 1 now needs no player level, so it stays open. The level that the other tasks need may take another amount of XP in the new
        // group.
        SavedTasks.ActiveTasks[0].LevelCondition = 0;

        _designedTaskList.AdaptProgressToNewBalanceTestGroup(_playerSave, _levelData);

        // Tasks 2 and 3 still need level 1 and are completed. Their places stay empty, since the
        // adaptation does not open new tasks.
        Assert.Equal([1], ActiveTaskNumbers);
    }

    [Fact]
    public void MissingXpAreNotAddedIfTheXpWereAlreadyAdjustedToTheBalanceTestGroup()
    {
        const int MissingXp = 7;
        LoadTasks();
        _playerSave.User.Level = 3;
        // Puts the total 7 XP below the start of the player's level, a state that the clamp would
        // normally correct.
        _playerSave.User.TotalXP = _levelData.GetTotalXPAtLevelStartAndEnd(3)[0] - MissingXp;
        // Without this mark, the XP would be raised to the start of level 3.
        _playerSave.User.BalanceTestEntity = new() { RolloutUserXpFixed = true };

        _designedTaskList.ClampXpToRangeOfPlayerLevel(_playerSave, _levelData);

        // The clamp must have changed nothing: had it raised the total to the level start, the
        // missing amount would be 0.
        Assert.Equal(MissingXp, _designedTaskList.CalculateXpToAddToMatchPlayerLevel(_levelData, _playerSave));
    }

    [Fact]
    public void TimedTasksComeInOrderAndThenStartOver()
    {
        _boardData.TimeLimitedTaskData.TimeLimitedTaskConfig.IsRandom = false;
        // The board data holds four timed tasks, so the fifth pick wraps around to index 0.
        Assert.Equal([0, 1, 2, 3, 0], CreateTimedTasksAndGetIndexes(5));
    }

    [Fact]
    public void RandomTimedTaskIsNeverTheSameAsThePreviousOne()
    {
        _boardData.TimeLimitedTaskData.TimeLimitedTaskConfig.IsRandom = true;
        // Forty picks give 39 neighboring pairs. If four tasks were drawn evenly with repeats
        // allowed, a run without any equal pair would turn up only about once in 75,000 runs, so a
        // pass is hardly luck.
        var picks = CreateTimedTasksAndGetIndexes(40);
        Assert.DoesNotContain(picks.Zip(picks.Skip(1)), pair => pair.First == pair.Second);
    }

    private List<int> CreateTimedTasksAndGetIndexes(int count)
    {
        List<int> indexes = [];
        for (int i = 0; i < count; i++)
        {
            // A new factory each time shows that the previous index is read from the save and not
            // remembered by the factory.
            new TimeLimitedTaskFactory(_boardData.TimeLimitedTaskData, _playerSave).CreateTask();
            indexes.Add(SavedTasks.TimeLimitedTaskEntity!.TaskIndex);
        }
        return indexes;
    }

    [Fact]
    public void TimedTaskGrantsOnlyTheRewardsOfItsWeekday()
    {
        var data = _boardData.TimeLimitedTaskData;
        // Changes the rules of the current day, so the test gives the same result on whichever
        // weekday it runs. Only gems are active, so coins must come out as 0.
        data.GetTodaysRewardRules()!.DayCurrencyRewardings = [new() { CurrencyType = CurrencyType.GEM, IsActive = true }];
        var task = new TimeLimitedTaskFactory(data, _playerSave).CreateTask()!;
        Assert.True(task is { CoinReward: 0, GemReward: > 0 });
    }

    [Fact]
    public void TimedTaskDoesNotComeOnAWeekdayWithoutRewards()
    {
        var data = _boardData.TimeLimitedTaskData;
        data.TimeLimitedTaskConfig.DayRewardings = [];
        // No rules for the day means no task at all, not a task without rewards, so callers have
        // to handle null.
        Assert.Null(new TimeLimitedTaskFactory(data, _playerSave).CreateTask());
    }

    [Fact]
    public void BuiltInTasksGrowSlowlyWithThePlayerLevel()
    {
        var list = DesignedTaskListBuilder.LoadTaskData(_levelData);
        // The average task size at each player level, in items of level 1.
        var sizes = list
            .TaskList.GroupBy(task => task.LevelCondition)
            .OrderBy(level => level.Key)
            .Select(level => level.Average(task => task.GetSavedGoals().Sum(goal => goal.Quantity << (goal.ItemLevel - 1))))
            .ToList();

        // Tasks may become a little smaller, but never twice as large.
        Assert.All(sizes.Zip(sizes.Skip(1)), pair => Assert.InRange(pair.Second / pair.First, 0.75, 1.9));
        // The step limits alone would still allow a flat or exploding curve over many levels, so
        // the total growth from first to last level is bounded too.
        Assert.InRange(sizes[^1] / sizes[0], 5, 25);
    }

    [Fact]
    public void BuiltInTaskListRepeatsItsLastTwelveHundredTasks()
    {
        var list = DesignedTaskListBuilder.LoadTaskData(_levelData);
        const int TaskCount = 1892;
        const int LoopLength = 1200;
        // This gives 693, so tasks 693 to 1892 repeat. The first repetition has the numbers 1893
        // to 3092 and the second starts at 3093, which must lead back to 693.
        const int FirstTaskOfLoop = TaskCount - LoopLength + 1;
        const int FirstTaskOfSecondRepetition = TaskCount + LoopLength + 1;
        Assert.Equal(TaskCount, list.TaskList.Count);
        Assert.Equal(FirstTaskOfLoop, list.GetTaskDefinition(FirstTaskOfSecondRepetition)!.TaskNo);
    }

    [Fact]
    public void BuiltInTasksAskForEachItemSetNoLaterThanItsUnlockLevel()
    {
        var list = DesignedTaskListBuilder.LoadTaskData(_levelData);
        foreach (var set in Newtonsoft.Json.Linq.JObject.Parse(Assets.ReadText("tasks/plan.json"))["Sets"]!)
        {
            var tasksForSet = list.TaskList.Where(task => task.GetSavedGoals().Exists(goal => goal.ItemSet == (int)set["Set"]!));
            // Compares the lowest level at which the set is asked for with the level that brings
            // it. A set without any task fails too, because Min throws on an empty sequence.
            Assert.InRange(tasksForSet.Min(task => task.LevelCondition), 1, (int)set["FromLevel"]!);
        }
    }

    /// <summary>
    /// Call it after the save and the list are arranged. It builds a new BoardTasks on the shared
    /// save, so results can be read from SavedTasks as well as from the returned object.
    /// </summary>
    private BoardTasks LoadTasks()
    {
        var tasks = new BoardTasks(_playerSave, _designedTaskList, _levelData, _boardData);
        tasks.LoadTasks();
        return tasks;
    }
}
