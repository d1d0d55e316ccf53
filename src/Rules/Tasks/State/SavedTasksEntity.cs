using System.Runtime.Serialization;

namespace RibbonRoom;

/// <summary>The saved tasks of a board, and the state of the task generator.</summary>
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
    public SpecialTaskEntity? SpecialTaskEntity = new();
    public TimeLimitedTaskEntity? TimeLimitedTaskEntity;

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
