namespace RibbonRoom;

// The state of the task generator, which only the main board has.
public partial class SavedTasksEntity
{
    /// <summary>True if tasks are generated, false if they come from the list of designed tasks.</summary>
    public bool DynamicTaskEnabled;

    /// <summary>True if the config generated tasks when the current level began. All tasks then grant the configured XP.</summary>
    public bool LevelStartConfigEnabled;

    /// <summary>The first level whose required XP is calculated from generated tasks, or 0 if there is none.</summary>
    public int DynamicXpFromLevel;

    /// <summary>True if the tasks of a new level are generated as soon as the level-up popup closes.</summary>
    public bool PendingLevelUpTaskGeneration;
    public bool BackupsInitialized;
    public int BackupTaskCount;

    [SavedTime(SavedTimeKind.Timer)]
    public long BackupRefillEndTime;
    public int BackupRefillDurationIndex;
    public bool HasHadCooldownSinceLastReset;
    public List<TaskSlotCooldown> SlotCooldowns = [];
    public List<IntroTaskBatch> PendingIntroBatches = [];
    public List<int> UnlockedItemSetIds = [];
    public int LastProcessedControlVersion;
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
    public Dictionary<TaskDifficulty, int> CustomGemListIndices = [];
    public List<int>? ItemCountBagRemaining;
    public int ItemCountBagLevelBucket;
    public List<int>? ItemSetBagRemaining;
    public int ItemSetBagLevelBucket;
    public int LastProcessedBucketLevel;

    /// <summary>Not used any more, but existing saves contain this field.</summary>
    public int CurrentLevelConfigVersion;

    /// <inheritdoc cref="CurrentLevelConfigVersion"/>
    public List<LevelTaskStatistics> PendingRatingUpdates = [];

    /// <summary>Replaces the designed tasks by generated ones.</summary>
    public void StartGeneratedTasks() => DynamicTaskEnabled = true;

    /// <summary>Goes back to designed tasks, and to the XP that the level table requires.</summary>
    public void StopGeneratedTasks()
    {
        DynamicTaskEnabled = false;
        BackupsInitialized = false;
        LevelStartConfigEnabled = false;
        LastLevelXPRequirement = 0;
        DynamicXpFromLevel = 0;
    }

    /// <summary>Decides how much XP tasks grant until the next level begins.</summary>
    public void SaveConfigStateAtLevelStart(bool areTasksGenerated) => LevelStartConfigEnabled = areTasksGenerated;

    /// <summary>Calculates the XP that levels need from generated tasks, although the open tasks may still be designed ones.</summary>
    /// <param name="firstLevel">The first level to which this applies.</param>
    public void StartXPOfGeneratedTasks(int firstLevel)
    {
        LevelStartConfigEnabled = true;
        DynamicXpFromLevel = firstLevel;
    }
}
