/*
 * Checks that raising a version number in the config removes tasks or cooldowns, and does so only
 * once. CreateResets builds a new TaskResets for each call over the same save, config and tier, so
 * what has been applied must be remembered outside that object.
 */
namespace RulesTests;

/// <summary>The player has a generated task and an empty slot with a cooldown.</summary>
public sealed class TaskResetTests : RulesTestBase
{
    private readonly GeneratedTaskConfig _config = new();
    private readonly TaskTier _tier = new(new() { Level = new(9) }, new() { MinTaskRating = 900 });

    public TaskResetTests()
    {
        SavedTasks.ActiveTasks = [new() { BoardTaskType = BoardTaskType.GemIndex, GeneratedConfigKey = _tier.Key }];
        SavedTasks.SlotCooldowns.Add(new());
    }

    private static SavedTasksEntity SavedTasks => Player.BoardTask;

    private TaskResets CreateResets()
    {
        var openTasks = new OpenTaskList(SavedTasks);
        return new(SavedTasks, _config, _tier, new(SavedTasks, [], openTasks), openTasks);
    }

    /// <summary>
    /// The result tells which of the two resets took place: that of the tasks and that of the
    /// cooldowns.
    /// </summary>
    private (bool Tasks, bool Countdown) ApplyDueResets() => CreateResets().ApplyDueResets(hasLevelOrConfigChanged: true);

    [Fact]
    public void ResetInANewConfigIsAppliedOnce()
    {
        // Records the current versions for this tier. Without this call the player would count as
        // new to the tier, and the raised version would be adopted without a reset.
        ApplyDueResets();
        _config.GlobalResetTasksVersion = 1;
        Assert.Equal((true, false), ApplyDueResets());
        Assert.Empty(SavedTasks.ActiveTasks);
        Assert.Single(SavedTasks.SlotCooldowns);
        // The tasks are already gone, so this step shows that the countdown version has its own
        // effect and does not report a task reset again.
        _tier.Config.ResetCountdownVersion = 1;
        Assert.Equal((false, true), ApplyDueResets());
        Assert.Empty(SavedTasks.SlotCooldowns);
        Assert.Equal((false, false), ApplyDueResets());
    }

    [Fact]
    public void PlayerWhoIsNewToATierKeepsTheTasks()
    {
        (_config.GlobalResetTasksVersion, _tier.Config.ResetTasksVersion) = (1, 1);
        // The first call takes over version 1 without removing anything, so the second one finds
        // no newer version.
        Assert.Equal((false, false), ApplyDueResets());
        Assert.Equal((false, false), ApplyDueResets());
        Assert.Single(SavedTasks.ActiveTasks);
    }

    [Theory]
    [InlineData(900, true)]
    [InlineData(1200, false)]
    public void OnlyTasksOfTheConfiguredTierAreRemoved(int minRatingOfTier, bool areTasksRemoved)
    {
        // The active task carries the key of level 9 with a rating of 900. A configured tier with
        // 900 matches it, while 1200 at the same level does not.
        var tier = new TaskTierConfig { MinTaskRating = minRatingOfTier, PurgeLevelVersion = 1 };
        _config.BoardTaskLevelConfigList = [new() { Level = new(9), TierConfigs = [tier] }];
        Assert.Equal(areTasksRemoved, CreateResets().RemoveTasksOfTiersIfConfigRequiresIt());
        Assert.Equal(areTasksRemoved, SavedTasks.ActiveTasks.Count == 0);
        Assert.False(CreateResets().RemoveTasksOfTiersIfConfigRequiresIt());
    }
}
