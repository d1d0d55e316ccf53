/*
 * Tests the rules behind the tasks one by one: numbering in the designed list, the record of
 * completed tasks, skill ratings, saving and loading, timed tasks and the checksum of task slots.
 * Small helpers build a task list or a saved state with only the values that matter, so most tests
 * need no running game. SavedTasksEntity holds completed tasks in two ways, as the end of an
 * unbroken series from task 1 and as a list of numbers, and many of the tests check that the two
 * agree.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using static Tests.ItemCodes;

namespace Tests.TasksTests;

public class TaskStateTests
{
    /// <param name="repeatedTaskCount">The number of tasks that repeat after the last one.</param>
    /// <param name="firstRepeatedTaskNo">The number of the first task that repeats.</param>
    private static DesignedTaskData CreateTaskList(int repeatedTaskCount, int firstRepeatedTaskNo, params int[] xpOfEachTask) =>
        new()
        {
            Mod = repeatedTaskCount,
            StartIndex = firstRepeatedTaskNo,
            TaskList =
            [
                .. xpOfEachTask.Select(
                    (value, index) => new CustomerTask(index + 1, preCondition: false, 1, [new(MakeupSetId, 2, 1)], 0, value, 1)
                ),
            ],
        };

    /// <summary>The list has ten tasks, and repeats from task 7 on.</summary>
    [Theory]
    [InlineData(10, 10)]
    [InlineData(11, 7)]
    [InlineData(14, 10)]
    [InlineData(15, 7)]
    public void TaskNumbersBeyondTheListRepeatTheLastTasks(int taskNumber, int repeatedTaskNo)
    {
        // The repeated block is tasks 7 to 10. Task 11 starts it again at 7, task 14 is the fourth
        // of that round and gives 10, and task 15 begins the next round.
        var list = CreateTaskList(repeatedTaskCount: 4, firstRepeatedTaskNo: 7, xpOfEachTask: new int[10]);
        Assert.Equal(repeatedTaskNo, list.GetTaskDefinition(taskNumber)!.TaskNo);
    }

    [Fact]
    public void ListWithoutRepeatedTasksHasNoTaskBeyondItsEnd()
    {
        // The first repeated number is the same as in the test above, so only the count of 0 makes
        // the result null.
        var list = CreateTaskList(repeatedTaskCount: 0, firstRepeatedTaskNo: 7, xpOfEachTask: new int[10]);
        Assert.Null(list.GetTaskDefinition(11));
    }

    /// <summary>The tasks are completed at 10, 30 and 60 XP in total.</summary>
    [Theory]
    [InlineData(5, 1, 10)]
    [InlineData(15, 1, 10)]
    [InlineData(25, 2, 30)]
    [InlineData(60, 3, 60)]
    // Tasks 1 and 2 are equally close, so the earlier one is found.
    [InlineData(20, 1, 10)]
    // Task 4 stands for the end of the list.
    [InlineData(500, 4, 60)]
    public void FindsTheTaskWhoseCompletionIsClosestToThePlayersXp(int totalXp, int taskNo, int totalXpOfTask)
    {
        // The totals add up the XP of the tasks: 10, then 10 + 20 = 30, then 30 + 30 = 60. At 15
        // XP, task 1 is 5 away and task 2 is 15 away.
        var list = CreateTaskList(repeatedTaskCount: 0, firstRepeatedTaskNo: 0, xpOfEachTask: [10, 20, 30]);
        Assert.Equal((taskNo, totalXpOfTask), list.FindTaskClosestToTotalXp(totalXp));
    }

    [Fact]
    public void TheSearchForATaskByXpDoesNotLoopForeverIfRepeatedTasksGrantNoXp()
    {
        const int XpOfFirstTask = 10;
        // Tasks 2 and 3 add nothing however often they repeat, so 100 XP can't be reached. The
        // search must end with the 10 XP of the first task.
        var list = CreateTaskList(repeatedTaskCount: 2, firstRepeatedTaskNo: 2, xpOfEachTask: [XpOfFirstTask, 0, 0]);
        Assert.Equal(XpOfFirstTask, list.FindTaskClosestToTotalXp(100).CumulativeXP);
    }

    [Fact]
    public void RepeatedTaskHasAllValuesOfItsDefinition()
    {
        const int ListedTaskNo = 7,
            RepeatedTaskNo = 107;
        // Season points, XP, coins and amounts have different values, so a mix-up of two of them
        // in the copy would show.
        var definition = new CustomerTask(
            ListedTaskNo,
            preCondition: true,
            2,
            [new(MakeupSetId, 2, 1)],
            seasonPoint: 3,
            xp: 4,
            coinReward: 5
        )
        {
            ItemRewards = [new()],
        };

        // The copy must be made before the definition is changed below. The definition then gets
        // the numbers of the copy, which leaves no permitted difference between the two.
        var task = new CustomerTask(RepeatedTaskNo, definition, loopLevelIncrease: 0);

        (definition.SourceTaskNo, definition.TaskNo) = (ListedTaskNo, RepeatedTaskNo);
        Assert.Equal(JsonConvert.SerializeObject(definition), JsonConvert.SerializeObject(task));
    }

    [Fact]
    public void GeneratedTaskIsNotAddedToTheCompletedTasks()
    {
        var state = CreateStateWithCompletedTasks(1, 2, 3);
        // The result tells whether the task was recorded. A generated task is refused even though
        // 4 would be the next in the series.
        Assert.False(state.TryAddToCompletedTasks(4, BoardTaskType.GemIndex));
        Assert.Equal(3, state.GetCompletedDesignedTaskCount());
    }

    [Fact]
    public void TheUnbrokenSeriesOfCompletedTasksGrowsOnlyWhenItsNextTaskIsCompleted()
    {
        var state = CreateStateWithCompletedTasks(1, 2, 3);
        Assert.True(state.TryAddToCompletedTasks(5, BoardTaskType.Default));
        // Task 4 is missing.
        Assert.Equal(3, state.CompletedMaxTaskNoInRow);
        Assert.True(state.TryAddToCompletedTasks(4, BoardTaskType.Default));
        // Task 5 joins the series only when the list of completed tasks is compacted.
        Assert.Equal(4, state.CompletedMaxTaskNoInRow);
    }

    [Fact]
    public void TaskCompletedBeforeItsPredecessorCountsAsCompleted()
    {
        // Tasks 1 to 3 are now in the list and also covered by the series. The count of 5 below
        // shows that they are not counted twice.
        var state = CreateStateWithCompletedTasks(1, 2, 3);
        state.TryAddToCompletedTasks(5, BoardTaskType.Default);
        state.TryAddToCompletedTasks(4, BoardTaskType.Default);
        Assert.Equal(5, state.GetHighestCompletedTaskNumber());
        Assert.Equal(5, state.GetCompletedDesignedTaskCount());
    }

    [Fact]
    public void TaskIsAddedToTheCompletedTasksOnlyOnce()
    {
        var state = CreateStateWithCompletedTasks(1, 2, 3);
        Assert.True(state.TryAddToCompletedTasks(4, BoardTaskType.Default));
        // The number is already recorded, so the call returns false and the count stays at 4.
        Assert.False(state.TryAddToCompletedTasks(4, BoardTaskType.Default));
        Assert.Equal(4, state.GetCompletedDesignedTaskCount());
    }

    [Fact]
    public void RemovingACompletedTaskKeepsLaterTasksCompleted()
    {
        var state = CreateStateWithCompletedTasks(1, 2, 3);
        state.TryAddToCompletedTasks(4, BoardTaskType.Default);
        state.TryAddToCompletedTasks(5, BoardTaskType.Default);
        // The series reached 4 and so covers task 2. Removing 2 must open a hole without taking 3
        // and 4 along.
        state.RemoveFromCompletedTasks(2);
        Assert.Equal([1, 3, 4, 5], Enumerable.Range(1, 6).Where(state.IsTaskCompleted));
    }

    /// <summary>
    /// Works only for tasks 1 to n without a gap, because the end of the series is taken from their
    /// count. For 1, 2, 3 it is 3.
    /// </summary>
    private static SavedTasksEntity CreateStateWithCompletedTasks(params int[] tasks) =>
        new(enableSpecialTask: true) { CompletedMaxTaskNoInRow = tasks.Length, CompletedTasks = [.. tasks] };

    /// <summary>
    /// In the first case task 4 is missing and lower than the open task 9. In the second there is
    /// no gap, so the open task 4 is the answer.
    /// </summary>
    [Theory]
    [InlineData(new[] { 1, 2, 3, 5, 8 }, 9, 4)]
    [InlineData(new[] { 1, 2, 3 }, 4, 4)]
    public void FirstUncompletedTaskIsTheFirstGapInTheCompletedOnes(int[] completedTasks, int openTask, int firstUncompleted) =>
        Assert.Equal(firstUncompleted, FindFirstUncompletedTask(completedTasks, openTask));

    /// <summary>
    /// The first gap would be 3, but the open task 2 is lower. The list is unsorted, so its order
    /// must not matter.
    /// </summary>
    [Fact]
    public void OpenTaskCountsAsUncompletedEvenIfItIsSavedAsCompleted() =>
        Assert.Equal(2, FindFirstUncompletedTask([2, 1, 5], openTask: 2));

    [Fact]
    public void NoUncompletedTaskIsFoundIfNoTaskWasSkippedAndNoneIsOpen()
    {
        // The number after the last completed task is not reported as a gap; the result is
        // int.MaxValue, which is higher than any task number.
        const int None = int.MaxValue;
        Assert.Equal(None, FindFirstUncompletedTask([1, 2, 3], openTask: null));
    }

    /// <summary>
    /// Fills only the list of completed tasks and not the end of the series, so the answer has to
    /// come from the list and the open task.
    /// </summary>
    private static int FindFirstUncompletedTask(int[] completedTasks, int? openTask)
    {
        var state = new SavedTasksEntity(enableSpecialTask: true) { CompletedTasks = [.. completedTasks] };
        if (openTask is { } number)
            state.ActiveTasks = [new(number, preCondition: false, 1, [new(MakeupSetId, 2, 1)], 0, 1, 1)];
        return state.GetLowestUncompletedTaskNumber();
    }

    [Fact]
    public async Task CompactingReplacesConsecutiveCompletedTasksByTheirLastNumber()
    {
        using var game = new HeadlessGame();
        // 5 stands before 4, so the series 1 to 5 is found only if order is ignored. 8 does not
        // follow on 5 and stays in the list.
        var state = new SavedTasksEntity(enableSpecialTask: true) { CompletedTasks = [1, 2, 3, 5, 4, 8] };

        Assert.True(await state.TryShortenCompletedTaskList());
        Assert.Equal(5, state.CompletedMaxTaskNoInRow);
        Assert.Equal([8], state.CompletedTasks);
        // Nothing is left to shorten, and the result says so.
        Assert.False(await state.TryShortenCompletedTaskList());
    }

    [Fact]
    public void PlayerWhoReturnsToATaskConfigGroupGetsTheOldSkillRatingsBack()
    {
        const int OldGroup = 1,
            OtherGroup = 2,
            DefaultRating = 1000,
            OldXpRating = 1200,
            OldTaskRating = 900;
        using var game = new HeadlessGame();
        var state = new SavedTasksEntity(enableSpecialTask: true)
        {
            CurrentGroupId = OldGroup,
            XpRating = OldXpRating,
            TaskRating = OldTaskRating,
        };

        // The player has no ratings in the other group yet, so the defaults passed in apply. The
        // old ratings must be stored at this point, as the fields are about to change.
        state.SwitchSkillRatingGroup(OtherGroup, DefaultRating, DefaultRating);
        Assert.Equal(DefaultRating, state.GetSkillRatingForLevelXpRequirement());
        Assert.Equal(DefaultRating, state.GetSkillRatingForTasks());

        // The defaults are passed again, but the stored ratings of the old group take precedence
        // over them.
        state.SwitchSkillRatingGroup(OldGroup, DefaultRating, DefaultRating);
        Assert.Equal(OldXpRating, state.XpRating);
        Assert.Equal(OldTaskRating, state.TaskRating);
    }

    [Fact]
    public void NullListsInASaveAreReadAsEmpty()
    {
        var save = JObject.FromObject(new SavedTasksEntity(enableSpecialTask: true));
        // Lists become null whether filled or not, objects only if they are empty. Other fields
        // keep their values, so the comparison with a new state depends on the nulls alone.
        foreach (var field in save.Properties().Where(field => field.Value is JArray or JObject { Count: 0 }))
            field.Value = JValue.CreateNull();
        Assert.Equal(
            JsonConvert.SerializeObject(new SavedTasksEntity(enableSpecialTask: true)),
            JsonConvert.SerializeObject(save.ToObject<SavedTasksEntity>())
        );
    }

    /// <summary>
    /// Holds only a few fields, so the tests also show that a save which lacks the others can be
    /// loaded.
    /// </summary>
    private const string SaveJsonWithTask7ForTwoItems = """
        {"ActiveTasks":[{"TaskNo":7,"Goals":[{"ItemSet":11,"ItemLevel":3,"Quantity":2}]}],"LevelData":{}}
        """;

    [Fact]
    public void GoalsOfATaskAreTheSameAfterSavingAndLoading()
    {
        var state = JsonConvert.DeserializeObject<SavedTasksEntity>(SaveJsonWithTask7ForTwoItems)!;
        // Loads, saves and loads again: the goals must survive being written as well as being
        // read.
        var again = JsonConvert.DeserializeObject<SavedTasksEntity>(JsonConvert.SerializeObject(state))!;
        Assert.Equal(2, again.ActiveTasks.Single().GetSavedGoals().Single().Quantity);
    }

    [Fact]
    public void LoadedTaskCanBeCompleted()
    {
        var state = JsonConvert.DeserializeObject<SavedTasksEntity>(SaveJsonWithTask7ForTwoItems)!;
        // The completed task has to leave the open ones as well, which the next check shows.
        Assert.True(state.CompleteActiveTask(7, BoardTaskType.Default));
        Assert.Empty(state.ActiveTasks);
    }

    /// <summary>There are only a hundred numbers for short tasks.</summary>
    [Fact]
    public void ShortTaskGetsANumberThatNoOpenTaskHas()
    {
        const int FirstNumber = 1_000_000,
            OnlyFreeNumber = 1_000_042;
        // Takes 99 of the 100 numbers. With a single one left, the test gives the same result
        // every time, however the number is picked.
        var openTasks = Enumerable
            .Range(FirstNumber, 100)
            .Where(number => number != OnlyFreeNumber)
            .Select(number => new CustomerTask { TaskNo = number });
        Assert.Equal(OnlyFreeNumber, CustomerTask.PickUnusedNumberForShortTask([.. openTasks]));
    }

    /// <summary>
    /// The ranges are listed from high to low, so the tests fail if the config relies on their
    /// order.
    /// </summary>
    private static readonly TimeLimitedTaskConfig ConfigWithMaxPlayerLevels10And20 = new()
    {
        TaskBuckets = [new() { MaxLevel = 20 }, new() { MaxLevel = 10 }],
    };

    /// <summary>
    /// Level 5 fits both ranges and gets the lower one, at position 0 after sorting. Level 15 is
    /// above 10 and gets the next, at position 1.
    /// </summary>
    [Theory]
    [InlineData(5, 10, 0)]
    [InlineData(15, 20, 1)]
    public void TimedTaskComesFromTheLowestLevelRangeThatContainsThePlayersLevel(
        int playerLevel,
        int maxLevelOfRange,
        int positionAmongSortedRanges
    )
    {
        var found = ConfigWithMaxPlayerLevels10And20.GetTasksForPlayerLevel(playerLevel);
        Assert.Equal(maxLevelOfRange, found.Bucket!.MaxLevel);
        Assert.Equal(positionAmongSortedRanges, found.Position);
    }

    [Fact]
    public void TimedTaskComesFromTheHighestLevelRangeIfThePlayersLevelIsAboveAllRanges()
    {
        // The highest range still supplies the task, and the position of -1 marks that it does not
        // really contain the level.
        const int PositionIfLevelIsAboveAllRanges = -1;
        var found = ConfigWithMaxPlayerLevels10And20.GetTasksForPlayerLevel(25);
        Assert.Equal(20, found.Bucket!.MaxLevel);
        Assert.Equal(PositionIfLevelIsAboveAllRanges, found.Position);
    }

    /// <summary>
    /// The nine digits are the usual test input for CRC-32, with 0xCBF43926 as the known result. As
    /// an int that value is negative, so the cast needs unchecked.
    /// </summary>
    [Fact]
    public void Crc32OfTheStandardTestTextIsCorrect() => Assert.Equal(unchecked((int)0xCBF43926), Crc32.Compute("123456789"u8));

    [Fact]
    public void ChecksumOfTaskSlotsIsTheCrc32OfTheirSortedValues()
    {
        // Slots and gem numbers are given in falling order, while the expected text has them
        // rising. The same slots in another order therefore give the same checksum.
        var hardSlot = new TaskSlotConfig
        {
            DifficultyType = TaskDifficulty.Hard,
            SlotCount = 1,
            CustomGemList = [40, 30],
        };
        // Slots with a gem range appear as difficulty, count and range, here 1:2:10-20; the hard
        // slot has its list of gems in place of the range.
        var easySlots = new TaskSlotConfig
        {
            DifficultyType = TaskDifficulty.Easy,
            SlotCount = 2,
            GemMin = 10,
            GemMax = 20,
        };
        // Easy is saved as 1, and hard as 3.
        Assert.Equal(
            Crc32.Compute("1:2:10-20|3:1:[30,40]"u8),
            new TaskTierConfig { TaskTypes = [hardSlot, easySlots] }.ComputeTaskSlotChecksum()
        );
    }
}
