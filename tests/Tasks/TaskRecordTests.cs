/*
 * Checks the rules of the task records without playing: how task numbers map to the designed list,
 * how completed tasks are counted and compacted, and how ratings, timed tasks and checksums are
 * worked out. The records are built directly, or read from JSON where saving and loading matter.
 * Only the tests of compaction and of rating groups create a HeadlessEngine before they call the
 * record.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Tests.TasksTests;

public class TaskRecordTests
{
    /// <summary>
    /// Builds tasks numbered from 1 that differ only in number and XP, one for each value given.
    /// </summary>
    private static BoardTaskData List(int mod, int startIndex, params int[] xp) =>
        new()
        {
            Mod = mod,
            StartIndex = startIndex,
            TaskList = [.. xp.Select((value, index) => new BoardTaskItem(index + 1, preCondition: false, 1, [new(11, 2, 1)], 0, value, 1))],
        };

    /// <summary>
    /// Ten tasks of which 7 to 10 repeat: 7 + (taskNo - 7) % 4 gives 10 for task 14 and 7 again for
    /// task 15. With a block of 0 there is nothing beyond task 10, so the result is null.
    /// </summary>
    [Theory]
    [InlineData(4, 10, 10)]
    [InlineData(4, 11, 7)]
    [InlineData(4, 14, 10)]
    [InlineData(4, 15, 7)]
    [InlineData(0, 11, null)]
    public void Numbers_beyond_the_list_run_through_the_looped_block(int mod, int taskNo, int? definition) =>
        Assert.Equal(definition, List(mod, 7, new int[10]).GetTaskDefinition(taskNo)?.TaskNo);

    /// <summary>
    /// Tasks of 10, 20 and 30 XP end at totals of 10, 30 and 60. A target of 25 is 15 away from the
    /// first and 5 from the second; 20 is 10 away from both. For 500 the result is task 4, one past
    /// the list, while the total stays at 60.
    /// </summary>
    [Theory]
    [InlineData(5, 1, 10)]
    [InlineData(15, 1, 10)]
    [InlineData(20, 1, 10)]
    [InlineData(25, 2, 30)]
    [InlineData(60, 3, 60)]
    [InlineData(500, 4, 60)]
    public void The_closest_boundary_wins_and_a_tie_goes_to_the_earlier(int target, int taskNo, int xp) =>
        Assert.Equal((taskNo, xp), List(0, 0, 10, 20, 30).FindClosestTaskBoundary(target));

    /// <summary>
    /// Tasks 2 and 3 repeat and give no XP, so the total stays at 10 and never nears 100. The
    /// search has to notice this and stop.
    /// </summary>
    [Fact]
    public void A_looped_block_without_xp_does_not_hang_the_search() =>
        Assert.Equal(10, List(2, 2, 10, 0, 0).FindClosestTaskBoundary(100).CumulativeXP);

    [Fact]
    public void A_customer_pays_all_that_her_designed_task_names()
    {
        var designed = new BoardTaskItem(7, preCondition: true, 2, [new(11, 2, 1)], 3, 4, 5) { ItemRewards = [new()] };
        // The copy is made first. Only then does the designed task take on the two numbers in
        // which they may differ, so the JSON comparison shows any other value that was not carried
        // over.
        var task = new BoardTaskItem(107, designed, loopLevelIncrease: 0);
        (designed.SourceTaskNo, designed.TaskNo) = (7, 107);
        Assert.Equal(JsonConvert.SerializeObject(designed), JsonConvert.SerializeObject(task));
    }

    [Fact]
    public void The_prefix_grows_one_step_at_a_time_and_only_by_designed_tasks()
    {
        var state = new BoardTaskEntity(enableSpecialTask: true) { CompletedMaxTaskNoInRow = 3, CompletedTasks = [1, 2, 3] };

        // A task of type GemIndex is refused, so number 4 is still free for the designed task
        // below.
        Assert.False(state.AddToCompletedTasks(4, BoardTaskType.GemIndex));
        // Task 5 is recorded although 4 is missing, but the prefix has to stay at 3.
        Assert.True(state.AddToCompletedTasks(5, BoardTaskType.Default));
        Assert.Equal(3, state.CompletedMaxTaskNoInRow);
        Assert.True(state.AddToCompletedTasks(4, BoardTaskType.Default));
        Assert.False(state.AddToCompletedTasks(4, BoardTaskType.Default));

        // The prefix moves by one to 4, not on to 5. Highest number and count are both 5, since
        // task 5 is found in the list and tasks 1 to 3, held both in the list and in the prefix,
        // count once.
        Assert.Equal((4, 5, 5), (state.CompletedMaxTaskNoInRow, state.GetMaxCompletedTaskNo(), state.GetCompletedDesignedTaskCount()));

        state.RemoveCompletedTask(2);
        // Task 2 lies inside the prefix and must still read as open after its removal, while its
        // neighbours stay completed.
        Assert.Equal([1, 3, 4, 5], Enumerable.Range(1, 6).Where(state.IsTaskCompleted));
    }

    /// <summary>
    /// In the first row 4 is missing before 5 and is lower than the open 9. In the second, the open
    /// task 2 wins although it is also listed as done. Without a gap or an open task the result is
    /// int.MaxValue.
    /// </summary>
    [Theory]
    [InlineData(new[] { 1, 2, 3, 5, 8 }, 9, 4)]
    [InlineData(new[] { 2, 1, 5 }, 2, 2)]
    [InlineData(new[] { 1, 2, 3 }, 4, 4)]
    [InlineData(new[] { 1, 2, 3 }, null, int.MaxValue)]
    public void The_first_task_to_come_is_a_gap_or_an_open_one(int[] done, int? open, int first)
    {
        var state = new BoardTaskEntity(enableSpecialTask: true) { CompletedTasks = [.. done] };
        if (open is { } number)
            state.ActiveTasks = [new(number, preCondition: false, 1, [new(11, 2, 1)], 0, 1, 1)];
        Assert.Equal(first, state.GetMinUncompletedTaskNo());
    }

    [Fact]
    public async Task Compaction_folds_the_run_from_one_and_keeps_the_rest()
    {
        using var bench = new HeadlessEngine();
        // The list is out of order on purpose: 1 to 5 form a run only once 5 and 4 are sorted.
        // Task 8 stays listed because 6 and 7 are missing, and a second call finds nothing to
        // fold.
        var state = new BoardTaskEntity(enableSpecialTask: true) { CompletedTasks = [1, 2, 3, 5, 4, 8] };

        Assert.True(await state.CompactCompletedTasks());
        Assert.Equal(5, state.CompletedMaxTaskNoInRow);
        Assert.Equal([8], state.CompletedTasks);
        Assert.False(await state.CompactCompletedTasks());
    }

    [Fact]
    public void A_rating_group_gets_its_ratings_back_on_return()
    {
        using var bench = new HeadlessEngine();
        var state = new BoardTaskEntity(enableSpecialTask: true)
        {
            CurrentGroupId = 1,
            XpRating = 1200,
            TaskRating = 900,
        };

        // Group 2 is new and starts with the ratings passed in. On the return to group 1 the same
        // arguments must give way to the stored 1200 and 900.
        state.SwitchRatingGroup(2, 1000, 1000);
        Assert.Equal((1000, 1000), (state.GetActiveXpRating(), state.GetActiveTaskRating()));
        state.SwitchRatingGroup(1, 1000, 1000);
        Assert.Equal((1200, 900), (state.XpRating, state.TaskRating));
    }

    [Fact]
    public void A_record_without_its_lists_is_as_a_new_one()
    {
        var record = JObject.FromObject(new BoardTaskEntity(enableSpecialTask: true));
        // Sets arrays and empty objects to null, as a save might hold them. Reading must turn them
        // back into what a new record has.
        foreach (var field in record.Properties().Where(field => field.Value is JArray or JObject { Count: 0 }))
            field.Value = JValue.CreateNull();
        Assert.Equal(
            JsonConvert.SerializeObject(new BoardTaskEntity(enableSpecialTask: true)),
            JsonConvert.SerializeObject(record.ToObject<BoardTaskEntity>())
        );
    }

    [Fact]
    public void A_stored_record_keeps_its_goals()
    {
        var state = JsonConvert.DeserializeObject<BoardTaskEntity>(
            """
            {"ActiveTasks":[{"TaskNo":7,"Goals":[{"ItemSet":11,"ItemLevel":3,"Quantity":2}]}],"LevelData":{}}
            """
        )!;
        // The goals go through a load, a save and another load, so a loss in either direction
        // shows.
        var again = JsonConvert.DeserializeObject<BoardTaskEntity>(JsonConvert.SerializeObject(state))!;

        Assert.Equal(2, again.ActiveTasks.Single().GetSavedGoals().Single().Quantity);
        Assert.True(state.CompleteActiveTask(7, BoardTaskType.Default));
        Assert.Empty(state.ActiveTasks);
    }

    [Fact]
    public void A_dynamic_task_never_takes_the_number_of_an_open_one()
    {
        // Of a hundred numbers only 1000042 is left, so the check holds whatever order the search
        // takes.
        var open = Enumerable
            .Range(1000000, 100)
            .Where(number => number != 1000042)
            .Select(number => new BoardTaskItem { TaskNo = number });
        Assert.Equal(1000042, BoardTaskItem.PickFreeTaskNo([.. open]));
    }

    [Theory]
    [InlineData(5, 10, 0)]
    [InlineData(15, 20, 1)]
    [InlineData(25, 20, -1)]
    public void A_timed_task_comes_from_the_lowest_bucket_that_serves_the_level(int level, int maxLevel, int position)
    {
        // The buckets are given highest first, but the position counts them in rising order: 10 is
        // at 0 and 20 at 1. Level 25 is above both, so it gets the highest bucket with position
        // -1.
        var found = new TimeLimitedTaskConfig { TaskBuckets = [new() { MaxLevel = 20 }, new() { MaxLevel = 10 }] }.GetBucketForLevel(level);
        Assert.Equal((maxLevel, position), (found.Bucket!.MaxLevel, found.Position));
    }

    [Fact]
    public void The_task_version_is_the_standard_checksum_of_the_sorted_slots()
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

        // 0xCBF43926 is the well-known CRC-32 check value for the digits 1 to 9. It does not fit
        // into a positive int, hence unchecked.
        Assert.Equal(unchecked((int)0xCBF43926), TaskTierConfig.ComputeCrc32("123456789"u8));
        // The hard slot is given first but comes second in the text, and its gems 40 and 30 appear
        // as [30,40]. The checksum therefore does not depend on the order in the config.
        Assert.Equal(TaskTierConfig.ComputeCrc32("1:2:10-20|3:1:[30,40]"u8), tier.ComputeSlotChecksum());
    }
}
