/*
 * Holds the fields that are saved as JSON for a board's tasks, while the class's other methods
 * work on them. Field initializers give a new board empty collections, and RepairNullCollections
 * restores them after loading, so other code can use the non-nullable ones without null checks.
 * GeneratedTaskHandlerProvider is the exception: it is left out of the JSON and has to be set
 * again after loading.
 */
using System.Runtime.Serialization;

namespace RibbonRoom;

/// <summary>The saved task state of one board: open and completed tasks, and the bookkeeping of generation and rating.</summary>
public partial class BoardTaskEntity
{
    public List<BoardTaskItem> ActiveTasks = [];
    public List<BoardTaskItem> LeftoverDoubleTasks = [];
    public List<BoardTaskItem> LeftoverActiveTasks = [];
    public List<int> CompletedTasks = [];

    /// <summary>Every designed task up to this number is completed, listed or not.</summary>
    public int CompletedMaxTaskNoInRow;
    public int TaskSegment;

    /// <summary>
    /// The JSON key differs from the field name. Changing it would lose the counts in existing
    /// saves.
    /// </summary>
    [JsonProperty("DailyDynamicTaskCount")]
    public int DailyShortTaskCount;
    public int TotalCompletedTaskCount;
    /// <summary>
    /// XpRating and TaskRating repeat the current group's entry in GroupRatings and serve as
    /// fallback while it has none.
    /// </summary>
    public int XpRating;
    public int TaskRating;
    public int CurrentGroupId;
    public List<GroupRatingData> GroupRatings = [];

    /// <summary>Tasks are generated; otherwise they come from the designed list.</summary>
    public bool DynamicTaskEnabled;
    public SpecialTaskEntity? SpecialTaskEntity = new();
    public TimeLimitedTaskEntity? TimeLimitedTaskEntity;
    public int BackupTaskCount;
    public bool BackupsInitialized;
    /// <summary>
    /// Raised when a level-up puts off generation; saved, so the pending work outlasts a restart.
    /// </summary>
    public bool PendingLevelUpTaskGeneration;
    public long BackupRefillEndTime;
    public int BackupRefillDurationIndex;
    public bool HasHadCooldownSinceLastReset;
    public List<BoardTaskSlotCooldown> SlotCooldowns = [];
    public List<IntroTaskBatch> PendingIntroBatches = [];
    public List<int> UnlockedItemSetIds = [];
    public int LastProcessedControlVersion;
    public int CurrentLevelConfigVersion;
    public int LastProcessedLevel;
    /// <summary>
    /// The divisor for level progress when the board returns to the designed list; below 1 it
    /// counts as no progress.
    /// </summary>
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
    public long BoardTimeTrackingStartMs;
    /// <summary>
    /// True if the config was on when the level began. Dynamic mode cannot be switched on without
    /// it.
    /// </summary>
    public bool LevelStartConfigEnabled;
    public int DynamicXpFromLevel;
    public List<PendingRatingUpdate> PendingRatingUpdates = [];
    public Dictionary<BoardTaskDifficultyType, int> CustomGemListIndices = [];
    /// <summary>
    /// Null is allowed for this bag and for ItemSetBagRemaining, so the repair after loading leaves
    /// both alone.
    /// </summary>
    public List<int>? ItemCountBagRemaining;
    public int ItemCountBagLevelBucket;
    public List<int>? ItemSetBagRemaining;
    public int ItemSetBagLevelBucket;
    public int LastProcessedBucketLevel;

    [JsonIgnore]
    public Func<GeneratedTaskHandler?>? GeneratedTaskHandlerProvider;

    /// <summary>
    /// Must be declared because the other constructor suppresses the implicit one. It leaves
    /// TimeLimitedTaskEntity null.
    /// </summary>
    public BoardTaskEntity() { }

    public BoardTaskEntity(bool enableSpecialTask)
    {
        SpecialTaskEntity = enableSpecialTask ? new() : null;
        TimeLimitedTaskEntity = new();
    }

    /// <summary>
    /// The serializer calls this once the object is filled. A key missing from the save keeps its
    /// initializer, but an explicit null can overwrite it. A new non-nullable collection needs a
    /// line here too. SpecialTaskEntity is not repaired, since null is a valid state that the
    /// constructor sets itself.
    /// </summary>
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
