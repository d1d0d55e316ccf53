/*
 * Checks how designed, generated and timed tasks fill a player's places for open tasks, and how XP
 * is adjusted when the balance or the task mode changes. A test first shapes the task list, the
 * board data or the saved state. Many then call Load, which runs Initialize on the board's task
 * state, and read the open numbers through Open. What is set before Load acts as the saved game,
 * and what is set after it acts on tasks that are already open. xUnit builds a new instance for
 * each test case, so edits to the fields do not carry over.
 */
namespace Tests.TasksTests;

public sealed class TaskFillingTests : IDisposable
{
    /// <summary>
    /// Field initializers run in textual order, so the engine exists before LoadMainBoard runs.
    /// Keep this field first.
    /// </summary>
    private readonly HeadlessEngine _bench = new();
    private readonly BoardData _boardData = BoardDataLoader.LoadMainBoard();
    private readonly LevelData _levels;
    private readonly BoardEntity _board;
    /// <summary>
    /// Numbers past 10 repeat the four tasks from 7 on: 11 maps to 7, 14 to 10 and 15 to 7 again.
    /// The 5 XP per task differ from the 99 XP of the saved tasks in the tests, which shows where
    /// an open task got its values.
    /// </summary>
    private readonly BoardTaskData _list = new()
    {
        Mod = 4,
        StartIndex = 7,
        TaskList =
        [
            .. Enumerable.Range(1, 10).Select(number => new BoardTaskItem(number, preCondition: false, 1, [new(11, 2, 1)], 0, 5, 1)),
        ],
    };

    public TaskFillingTests()
    {
        // The expected numbers in the tests count on three places, whatever the loaded board data
        // says.
        _boardData.MaxActiveTaskCount = 3;
        _levels = _boardData.GetLevelData();
        _board = new BoardEntity(_boardData);
    }

    private BoardTaskEntity State => _board.BoardTask;

    /// <summary>
    /// Evaluated anew on each use, so it can be compared before and after a call that opens or
    /// closes tasks.
    /// </summary>
    private IEnumerable<int> Open => State.ActiveTasks.Select(task => task.TaskNo);

    public void Dispose() => _bench.Dispose();

    /// <summary>
    /// With 9 completed only task 10 opens, although two more places are free, because the loop
    /// begins only after the last task of the list is done.
    /// </summary>
    [Theory]
    [InlineData(0, new[] { 1, 2, 3 })]
    [InlineData(9, new[] { 10 })]
    [InlineData(10, new[] { 11, 12, 13 })]
    [InlineData(14, new[] { 15, 16, 17 })]
    public void The_list_fills_the_free_places_and_then_loops(int completed, int[] expected)
    {
        State.CompletedMaxTaskNoInRow = completed;
        Load();
        Assert.Equal(expected, Open);
    }

    /// <summary>The block's first task waits for level 7, its last for level 10; in each round all wait for four levels more.</summary>
    [Theory]
    [InlineData(10, 12, new[] { 11, 12 })]
    [InlineData(14, 16, new[] { 15, 16 })]
    public void EachRoundOfTheLoopWaitsForHigherLevels(int completed, int level, int[] expected)
    {
        CurrentGame.Balance.BalanceBoardTaskConfig.LoopLevelConditionActive = true;
        // The level equals the number, so a repeated task needs its own number as level: 11 copies
        // 7 and needs 7 + 4, 15 copies 7 in the second round and needs 7 + 8. At level 12, task 13
        // is therefore held back although a place is free.
        _list.TaskList.ForEach(task => task.LevelCondition = task.TaskNo);
        (State.CompletedMaxTaskNoInRow, _board.User.Level) = (completed, level);
        Load();
        Assert.Equal(expected, Open);
        Assert.Equal(expected, State.ActiveTasks.Select(task => task.LevelCondition));
    }

    /// <summary>
    /// Task 2 is both open and set aside, and task 5 is in both old lists. Each may come back only
    /// once, which leaves the third place for task 1.
    /// </summary>
    [Fact]
    public void WhatAnOlderGameHadSetAsideIsOpenAgainOnce()
    {
        static BoardTaskItem Task(int number) => new(number, preCondition: false, 1, [new(12, 7, 1)], 0, 99, 99);
        (State.ActiveTasks, State.LeftoverActiveTasks, State.LeftoverDoubleTasks) = ([Task(2)], [Task(2), Task(5)], [Task(5)]);
        Load();
        Assert.Equal([2, 5, 1], Open);
    }

    [Theory]
    [InlineData(4, 0)]
    [InlineData(5, 1)]
    public void An_extra_task_asks_for_an_item_from_its_level_on(int level, int items)
    {
        using var bench = new HeadlessEngine();
        // Equal limits leave 10 as the only sum, which the one item below meets exactly. An empty
        // result can then only come from the unlock level.
        var plan = new BalanceBoardTaskConfigModel { CoinMin = 10, CoinMax = 10 };
        plan.ItemValueList.Add(
            new()
            {
                SetID = 11,
                Level = 2,
                CoinVal = 10,
                UnlockLevel = 5,
            }
        );
        Assert.Equal(items, plan.SelectTaskItems(level, out _).Count);
    }

    [Fact]
    public void A_gate_holds_everything_back_until_it_is_done()
    {
        _list.TaskList[0].PreCondition = true;
        Load();
        Assert.Equal([1], Open);
        // The completed task is handed over while it is still first in ActiveTasks, yet three
        // tasks come back, so it must not take up a place.
        Assert.Equal([2, 3, 4], State.FillFreeTaskPlaces(_board, 1, State.ActiveTasks[0])!.Select(task => task.TaskNo));
    }

    [Fact]
    public void The_strip_gets_a_task_even_when_all_wait_for_a_higher_level()
    {
        // Tasks 2 to 10 are now out of reach at level 1. Exactly one of them still has to open, as
        // otherwise no task would be left to earn XP with.
        _list.TaskList.Skip(1).ToList().ForEach(task => task.LevelCondition = 9);
        Load();
        Assert.Equal([1], Open);
        Assert.Equal(2, State.FillFreeTaskPlaces(_board, 1, State.ActiveTasks[0])!.Single().TaskNo);
    }

    [Fact]
    public void Loading_renews_open_tasks_and_keeps_one_whose_definition_is_gone()
    {
        // With Mod at 4, number 40 would map to task 8 and be renewed. At 0 it has no definition,
        // so it has to keep its 99 XP.
        _list.Mod = 0;
        State.ActiveTasks =
        [
            new(2, preCondition: false, 1, [new(12, 7, 1)], 0, 99, 99),
            new(40, preCondition: false, 1, [new(12, 7, 1)], 0, 99, 99),
        ];
        Load();
        Assert.Equal([(2, 5), (40, 99), (1, 5)], State.ActiveTasks.Select(task => (task.TaskNo, task.XP)));
    }

    [Fact]
    public void A_story_task_and_the_first_designed_task_do_not_take_each_other_along()
    {
        // The story task also has number 1 and takes none of the three places, so four tasks are
        // open after loading. Completing by number alone would hit both, hence the type in the
        // call below.
        State.ActiveTasks.Add(new(_boardData.StoryData!.SpecialTaskDataList[0]));
        Load();
        Assert.Equal([1, 1, 2, 3], Open);
        State.CompleteActiveTask(1, BoardTaskType.Default);
        Assert.True(State.HasActiveTask(BoardTaskType.Special));
    }

    [Fact]
    public void Generated_tasks_survive_a_load_without_the_handler()
    {
        (State.DynamicTaskEnabled, State.ActiveTasks) = (true, [new() { TaskNo = 77, BoardTaskType = BoardTaskType.GemIndex }]);
        // Generation is on but no provider is set. The saved task must stay, and the list must not
        // fill the two free places.
        Load();
        Assert.Equal([77], Open);
    }

    [Fact]
    public void Switching_generation_off_resumes_the_list_where_the_player_stands()
    {
        // The player has 50 of the 100 XP the level used to need, so the total must land near the
        // middle of level 2's range in the designed list.
        int[] range = _levels.GetTotalXPRangeOfLevel(2);
        (_board.User.Level, _board.User.LevelXP, State.LastLevelXPRequirement) = (2, 50, 100);
        (State.DynamicTaskEnabled, State.GeneratedTaskHandlerProvider) = (true, () => new GeneratedTaskHandler(new()));
        State.ActiveTasks =
        [
            new() { TaskNo = 77, BoardTaskType = BoardTaskType.GemIndex },
            new()
            {
                TaskNo = 88,
                BoardTaskType = BoardTaskType.TimeLimited,
                XP = 9,
            },
        ];

        Load();

        Assert.False(State.DynamicTaskEnabled);
        Assert.InRange(_board.User.TotalXP, (range[0] + range[1]) / 2 - 3, (range[0] + range[1]) / 2 + 3);
        // At 5 XP per task, the total divided by 5 gives the number of tasks that count as done,
        // and the list goes on with the next one.
        Assert.Equal((_board.User.TotalXP / 5, _board.User.TotalXP - range[0]), (State.CompletedMaxTaskNoInRow, _board.User.LevelXP));
        Assert.Equal([88, State.CompletedMaxTaskNoInRow + 1], Open.Take(2));
        // The timed task outlives the switch but loses its 9 XP, while generated task 77 is
        // dropped.
        Assert.Equal(0, State.ActiveTasks[0].XP);
    }

    [Fact]
    public void One_item_does_not_meet_two_goals_and_jelly_meets_none()
    {
        var task = new BoardTaskItem(1, preCondition: false, 1, [new(21, 3, 1), new(21, 3, 1)], 0, 1, 1);
        // Both names refer to the same positions, so changing an item through cells changes what
        // the task sees on the board.
        var cells = _board.Positions = [new() { Cell = new(new Coordinate(0, 0)) }, new() { Cell = new(new Coordinate(0, 1)) }];
        cells[0].Item = new ItemEntity { SetID = 21, Level = 3 };
        cells[1].Item = new ItemEntity
        {
            SetID = 21,
            Level = 3,
            IsJelly = true,
        };

        Assert.False(task.CanBeCompleted(_board));
        // One goal is met by the free item, so just one entry is missing, given as set and level.
        Assert.Equal([21, 3], task.FindMissingItems(_board).Single());
        cells[1].Item!.IsJelly = false;
        Assert.True(task.CanBeCompleted(_board));
    }

    [Fact]
    public void A_new_balance_pulls_the_xp_into_the_level_once_and_retires_gated_tasks()
    {
        Load();
        int[] range = _levels.GetTotalXPRangeOfLevel(3);
        var user = _board.User;
        (user.Level, user.TotalXP, user.LevelXP, user.BalanceTestEntity) = (3, 9000, 9000, new());
        // Tasks 2 and 3 keep level condition 1 and are retired by the call below. Task 1 has none
        // now and stays.
        State.ActiveTasks[0].LevelCondition = 0;

        _list.AdaptToNewBalanceGroup(_board, _levels);

        // The end of the range is exclusive: range[1] - 1 is the highest total that still belongs
        // to level 3.
        Assert.Equal((range[1] - 1, range[1] - range[0] - 1), (user.TotalXP, user.LevelXP));
        Assert.Equal([1], Open);
        user.TotalXP = range[0] - 7;
        // The XP were already adjusted above, so this second call must leave the total 7 short of
        // the level start.
        _list.ClampXpToLevelRange(_board, _levels, user.TotalXP);
        Assert.Equal(7, _list.CalculateMissingXp(_levels, _board));
    }

    [Fact]
    public void Ordered_timed_tasks_take_turns_and_random_ones_do_not_repeat()
    {
        var data = _boardData.TimeLimitedTaskData;
        data.TimeLimitedTaskConfig.IsRandom = false;
        Assert.Equal([0, 1, 2, 3, 0], Picks(5));

        data.TimeLimitedTaskConfig.IsRandom = true;
        var picks = Picks(40);
        Assert.DoesNotContain(picks.Zip(picks.Skip(1)), pair => pair.First == pair.Second);

        // A new picker is made for each task, so the order can only carry on through the task
        // index kept in the board's state.
        List<int> Picks(int count) =>
            [
                .. Enumerable
                    .Range(0, count)
                    .Select(_ =>
                    {
                        new TimeLimitedTaskPicker(data, _board).CreateTask();
                        return State.TimeLimitedTaskEntity!.TaskIndex;
                    }),
            ];
    }

    [Fact]
    public void A_timed_task_pays_only_what_its_weekday_allows_and_needs_a_weekday()
    {
        var data = _boardData.TimeLimitedTaskData;
        // Today's rule is edited, not that of a fixed weekday, so the result does not depend on
        // the day of the run.
        data.GetRewardRulesOfToday()!.DayCurrencyRewardings = [new() { CurrencyType = CurrencyType.GEM, IsActive = true }];
        var task = new TimeLimitedTaskPicker(data, _board).CreateTask()!;
        Assert.True(task is { CoinReward: 0, GemReward: > 0 });

        data.TimeLimitedTaskConfig.DayRewardings = [];
        Assert.Null(new TimeLimitedTaskPicker(data, _board).CreateTask());
    }

    [Fact]
    public void The_built_in_tasks_grow_smoothly_from_level_to_level()
    {
        var list = TaskPlan.LoadTaskData(_levels);
        // An item counts as the level 1 items it is worth, doubling with each level: two items of
        // level 4 count as 2 << 3 = 16.
        var sizes = list
            .TaskList.GroupBy(task => task.LevelCondition)
            .OrderBy(level => level.Key)
            .Select(level => level.Average(task => task.GetSavedGoals().Sum(goal => goal.Quantity << (goal.ItemLevel - 1))))
            .ToList();

        Assert.All(sizes.Zip(sizes.Skip(1)), pair => Assert.InRange(pair.Second / pair.First, 0.75, 1.9));
        Assert.InRange(sizes[^1] / sizes[0], 5, 25);
        // The first round of the loop covers 1893 to 3092, so 3093 starts the second one and maps
        // to 1892 - 1200 + 1 = 693.
        Assert.Equal((1892, 693), (list.TaskList.Count, list.GetTaskDefinition(1893 + 1200)!.TaskNo));

        // What a level brings is wanted in that level.
        foreach (var set in Newtonsoft.Json.Linq.JObject.Parse(Assets.ReadText("tasks/plan.json"))["Sets"]!)
        {
            // Min throws on an empty sequence, so a set that no task asks for fails the test as
            // well.
            var wanting = list.TaskList.Where(task => task.GetSavedGoals().Exists(goal => goal.ItemSet == (int)set["Set"]!));
            Assert.InRange(wanting.Min(task => task.LevelCondition), 1, (int)set["FromLevel"]!);
        }
    }

    /// <summary>
    /// Call it after the state is arranged, since Initialize works on the saved tasks, level and
    /// progress it finds.
    /// </summary>
    private void Load() => State.Initialize(_list, _levels, _boardData, _board, eventEntity: null);
}
