using System.Runtime.Serialization;

namespace RibbonRoom;

public partial class SavedTasksEntity
{
    public List<CustomerTask> ActiveTasks = [];
    public List<CustomerTask> LeftoverDoubleTasks = [];
    public List<CustomerTask> LeftoverActiveTasks = [];
    public List<int> CompletedTasks = [];

    /// <summary>All designed tasks up to this number are completed, even if the list of completed tasks doesn't contain them.</summary>
    public int CompletedMaxTaskNoInRow;
    public int TaskSegment;

    [JsonProperty("DailyDynamicTaskCount")]
    public int DailyShortTaskCount;
    public int TotalCompletedTaskCount;
    public int XpRating;
    public int TaskRating;
    public int CurrentGroupId;
    public List<SkillRatingGroup> GroupRatings = [];

    /// <summary>True if tasks are generated, false if they come from the list of designed tasks.</summary>
    public bool DynamicTaskEnabled;
    public SpecialTaskEntity? SpecialTaskEntity = new();
    public TimeLimitedTaskEntity? TimeLimitedTaskEntity;
    public int BackupTaskCount;
    public bool BackupsInitialized;
    public bool PendingLevelUpTaskGeneration;

    [SavedTime(SavedTimeKind.Timer)]
    public long BackupRefillEndTime;
    public int BackupRefillDurationIndex;
    public bool HasHadCooldownSinceLastReset;
    public List<TaskSlotCooldown> SlotCooldowns = [];
    public List<IntroTaskBatch> PendingIntroBatches = [];
    public List<int> UnlockedItemSetIds = [];
    public int LastProcessedControlVersion;
    public int CurrentLevelConfigVersion;
    public int LastProcessedLevel;
    public int LastLevelXPRequirement;
    public int LastAppliedGlobalResetTasksVersion;
    public int LastAppliedGlobalResetCountdownVersion;
    public Dictionary<string, int> AppliedResetTasksVersions = [];
    public Dictionary<string, int> AppliedResetCountdownVersions = [];
    public Dictionary<string, int> AppliedXpRolloutVersions = [];
    public int LastAppliedXpSettingsVersion;
    public int LastAppliedGlobalXpRolloutVersion;
    public Dictionary<string, int> AppliedPurgeLevelVersions = [];
    public float CurrentLevelTotalTaskGemValue;
    public int CurrentLevelTaskCount;
    public long CurrentLevelBoardTimeMs;

    [SavedTime(SavedTimeKind.Timer)]
    public long BoardTimeTrackingStartMs;
    public bool LevelStartConfigEnabled;
    public int DynamicXpFromLevel;
    public List<LevelTaskStatistics> PendingRatingUpdates = [];
    public Dictionary<TaskDifficulty, int> CustomGemListIndices = [];
    public List<int>? ItemCountBagRemaining;
    public int ItemCountBagLevelBucket;
    public List<int>? ItemSetBagRemaining;
    public int ItemSetBagLevelBucket;
    public int LastProcessedBucketLevel;

    public SavedTasksEntity() { }

    public SavedTasksEntity(bool enableSpecialTask)
    {
        SpecialTaskEntity = enableSpecialTask ? new() : null;
        TimeLimitedTaskEntity = new();
    }

    [OnDeserialized]
    private void RepairNullCollections(StreamingContext context)
    {
        ActiveTasks ??= [];
        LeftoverDoubleTasks ??= [];
        LeftoverActiveTasks ??= [];
        CompletedTasks ??= [];
        GroupRatings ??= [];
        SlotCooldowns ??= [];
        PendingIntroBatches ??= [];
        UnlockedItemSetIds ??= [];
        AppliedResetTasksVersions ??= [];
        AppliedResetCountdownVersions ??= [];
        AppliedXpRolloutVersions ??= [];
        AppliedPurgeLevelVersions ??= [];
        PendingRatingUpdates ??= [];
        CustomGemListIndices ??= [];
    }
}
