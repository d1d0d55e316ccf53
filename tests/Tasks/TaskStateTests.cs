using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using static Tests.ItemCodes;

namespace Tests.TasksTests;

public class TaskStateTests
{
    /// <summary>Creates a list with one task for each XP value.</summary>
    /// <param name="loopLength">The number of tasks that repeat after the last one.</param>
    /// <param name="loopStart">The number of the first task that repeats.</param>
    private static BoardTaskData CreateList(int loopLength, int loopStart, params int[] xp) =>
        new()
        {
            Mod = loopLength,
            StartIndex = loopStart,
            TaskList =
            [
                .. xp.Select((value, index) => new BoardTaskItem(index + 1, preCondition: false, 1, [new(MakeupSetId, 2, 1)], 0, value, 1)),
            ],
        };

    [Theory]
    [InlineData(4, 10, 10)]
    [InlineData(4, 11, 7)]
    [InlineData(4, 14, 10)]
    [InlineData(4, 15, 7)]
    [InlineData(0, 11, null)]
    public void TaskNumbersBeyondTheListRepeatTheLoop(int loopLength, int taskNo, int? repeatedTaskNo) =>
        Assert.Equal(repeatedTaskNo, CreateList(loopLength, 7, new int[10]).GetTaskDefinition(taskNo)?.TaskNo);

    [Theory]
    // Completing the tasks takes 10, 30 and 60 XP in total. Without a loop, task 4 stands for the end.
    [InlineData(5, 1, 10)]
    [InlineData(15, 1, 10)]
    [InlineData(20, 1, 10)]
    [InlineData(25, 2, 30)]
    [InlineData(60, 3, 60)]
    [InlineData(500, 4, 60)]
    public void ClosestTaskBoundaryIsTheEarlierOneIfTwoAreEquallyClose(int totalXp, int taskNo, int xpOfBoundary) =>
        Assert.Equal((taskNo, xpOfBoundary), CreateList(0, 0, 10, 20, 30).FindTaskWithClosestTotalXp(totalXp));

    [Fact]
    public void SearchForATaskBoundaryEndsEvenIfTheRepeatedTasksGrantNoXp() =>
        Assert.Equal(10, CreateList(2, 2, 10, 0, 0).FindTaskWithClosestTotalXp(100).CumulativeXP);

    [Fact]
    public void RepeatedTaskHasAllValuesOfItsDefinition()
    {
        var definition = new BoardTaskItem(7, preCondition: true, 2, [new(MakeupSetId, 2, 1)], seasonPoint: 3, xp: 4, coinReward: 5)
        {
            ItemRewards = [new()],
        };

        var task = new BoardTaskItem(107, definition, loopLevelIncrease: 0);

        // The task differs from its definition only in the numbers.
        (definition.SourceTaskNo, definition.TaskNo) = (7, 107);
        Assert.Equal(JsonConvert.SerializeObject(definition), JsonConvert.SerializeObject(task));
    }

    [Fact]
    public void CompletedTasksWithoutAGapAreCountedAndGeneratedTasksAreIgnored()
    {
        var state = new BoardTaskEntity(enableSpecialTask: true) { CompletedMaxTaskNoInRow = 3, CompletedTasks = [1, 2, 3] };

        Assert.False(state.AddToCompletedTasks(4, BoardTaskType.GemIndex));
        Assert.True(state.AddToCompletedTasks(5, BoardTaskType.Default));
        Assert.Equal(3, state.CompletedMaxTaskNoInRow);
        Assert.True(state.AddToCompletedTasks(4, BoardTaskType.Default));
        Assert.False(state.AddToCompletedTasks(4, BoardTaskType.Default));

        Assert.Equal(4, state.CompletedMaxTaskNoInRow);
        Assert.Equal(5, state.GetMaxCompletedTaskNo());
        Assert.Equal(5, state.GetCompletedDesignedTaskCount());

        state.RemoveCompletedTask(2);
        Assert.Equal([1, 3, 4, 5], Enumerable.Range(1, 6).Where(state.IsTaskCompleted));
    }

    [Theory]
    [InlineData(new[] { 1, 2, 3, 5, 8 }, 9, 4)]
    [InlineData(new[] { 2, 1, 5 }, 2, 2)]
    [InlineData(new[] { 1, 2, 3 }, 4, 4)]
    [InlineData(new[] { 1, 2, 3 }, null, int.MaxValue)]
    public void FirstUncompletedTaskIsTheFirstGapOrAnOpenTask(int[] completedTasks, int? openTask, int firstUncompleted)
    {
        var state = new BoardTaskEntity(enableSpecialTask: true) { CompletedTasks = [.. completedTasks] };
        if (openTask is { } number)
            state.ActiveTasks = [new(number, preCondition: false, 1, [new(MakeupSetId, 2, 1)], 0, 1, 1)];
        Assert.Equal(firstUncompleted, state.GetMinUncompletedTaskNo());
    }

    [Fact]
    public async Task CompactingReplacesCompletedTasksWithoutAGapByTheLastNumber()
    {
        using var bench = new HeadlessEngine();
        var state = new BoardTaskEntity(enableSpecialTask: true) { CompletedTasks = [1, 2, 3, 5, 4, 8] };

        Assert.True(await state.CompactCompletedTaskNumbers());
        Assert.Equal(5, state.CompletedMaxTaskNoInRow);
        Assert.Equal([8], state.CompletedTasks);
        Assert.False(await state.CompactCompletedTaskNumbers());
    }

    [Fact]
    public void PlayerGetsTheOldRatingsBackInAFormerRatingGroup()
    {
        const int FirstRating = 1000;
        using var bench = new HeadlessEngine();
        var state = new BoardTaskEntity(enableSpecialTask: true)
        {
            CurrentGroupId = 1,
            XpRating = 1200,
            TaskRating = 900,
        };

        state.SwitchRatingGroup(2, FirstRating, FirstRating);
        Assert.Equal((FirstRating, FirstRating), (state.GetActiveXpRating(), state.GetActiveTaskRating()));
        state.SwitchRatingGroup(1, FirstRating, FirstRating);
        Assert.Equal((1200, 900), (state.XpRating, state.TaskRating));
    }

    [Fact]
    public void NullListsInASaveAreReadAsEmpty()
    {
        var save = JObject.FromObject(new BoardTaskEntity(enableSpecialTask: true));
        foreach (var field in save.Properties().Where(field => field.Value is JArray or JObject { Count: 0 }))
            field.Value = JValue.CreateNull();
        Assert.Equal(
            JsonConvert.SerializeObject(new BoardTaskEntity(enableSpecialTask: true)),
            JsonConvert.SerializeObject(save.ToObject<BoardTaskEntity>())
        );
    }

    [Fact]
    public void GoalsOfATaskAreTheSameAfterSavingAndLoading()
    {
        var state = JsonConvert.DeserializeObject<BoardTaskEntity>(
            """
            {"ActiveTasks":[{"TaskNo":7,"Goals":[{"ItemSet":11,"ItemLevel":3,"Quantity":2}]}],"LevelData":{}}
            """
        )!;
        var again = JsonConvert.DeserializeObject<BoardTaskEntity>(JsonConvert.SerializeObject(state))!;

        Assert.Equal(2, again.ActiveTasks.Single().GetSavedGoals().Single().Quantity);
        Assert.True(state.CompleteActiveTask(7, BoardTaskType.Default));
        Assert.Empty(state.ActiveTasks);
    }

    [Fact]
    public void NumberOfAGeneratedTaskIsNotUsedByAnOpenTask()
    {
        // Of a hundred possible numbers, all but one are taken.
        var openTasks = Enumerable
            .Range(1000000, 100)
            .Where(number => number != 1000042)
            .Select(number => new BoardTaskItem { TaskNo = number });
        Assert.Equal(1000042, BoardTaskItem.PickFreeTaskNo([.. openTasks]));
    }

    [Theory]
    [InlineData(5, 10, 0)]
    [InlineData(15, 20, 1)]
    [InlineData(25, 20, -1)]
    public void TimedTaskComesFromTheLowestBucketForThePlayersLevel(int level, int maxLevel, int position)
    {
        var found = new TimeLimitedTaskConfig { TaskBuckets = [new() { MaxLevel = 20 }, new() { MaxLevel = 10 }] }.GetBucketForLevel(level);
        Assert.Equal((maxLevel, position), (found.Bucket!.MaxLevel, found.Position));
    }

    [Fact]
    public void ChecksumOfTaskSlotsIsTheCrc32OfTheirSortedValues()
    {
        var tier = new TaskTierConfig
        {
            TaskTypes =
            [
                new()
                {
                    DifficultyType = BoardTaskDifficultyType.Hard,
                    SlotCount = 1,
                    CustomGemList = [40, 30],
                },
                new()
                {
                    DifficultyType = BoardTaskDifficultyType.Easy,
                    SlotCount = 2,
                    GemMin = 10,
                    GemMax = 20,
                },
            ],
        };

        // The published test value of CRC-32.
        Assert.Equal(unchecked((int)0xCBF43926), TaskTierConfig.ComputeCrc32("123456789"u8));
        // Each slot is described as difficulty, number of slots and gem values.
        Assert.Equal(TaskTierConfig.ComputeCrc32("1:2:10-20|3:1:[30,40]"u8), tier.ComputeSlotChecksum());
    }
}
