/*
 * Adds the task events to the nested types of ReportEvents, all of them plain values that
 * implement IEvent. Events of ordinary tasks bring a TaskReport and the BoardEntity, while
 * time-limited ones bring only the BoardTaskItem.
 */
namespace RibbonRoom;

public static partial class ReportEvents
{
    public record struct SpecialTaskCompleted(SpecialTaskData SpecialTaskData, DailyRewardData Reward) : IEvent;

    public record struct SpecialTaskAccepted(SpecialTaskData SpecialTaskData) : IEvent;

    public record struct TaskCompleted(TaskReport Report, BoardEntity BoardEntity, BoardTaskItem BoardTaskItem) : IEvent;

    public record struct TaskShown(TaskReport Report, BoardEntity BoardEntity, BoardTaskItem BoardTaskItem) : IEvent;

    public record struct TimeLimitedTaskShown(BoardTaskItem BoardTaskItem) : IEvent;

    public record struct TimeLimitedTaskCompleted(BoardTaskItem BoardTaskItem) : IEvent;

    public record struct SpecialTaskItemLevelReached(SpecialTaskData SpecialTaskData, int ItemLevel) : IEvent;

    public record struct ArchiveTaskCompleted(ItemLinkModel Link, BoardEntity BoardEntity) : IEvent;

    /// <summary>
    /// A snapshot of the task settings that were loaded, where IsDefault tells whether they are the
    /// default ones.
    /// </summary>
    public record struct BoardTaskConfigLoaded(
        bool IsDefault,
        int ControlVersion,
        int DynamicTaskInitialLevel,
        int BoardSweepTriggerSurplus,
        int SweeperTaskRequestCount,
        float EnergyGemIndex,
        int GlobalResetTasksVersion,
        int GlobalResetCountdownVersion
    ) : IEvent;

    /// <summary>
    /// Start and end of a countdown share this event. StartOrEnd is a text and not a flag, and both
    /// reasons are non-nullable, so a sender has to pass a text for each in either case.
    /// </summary>
    public record struct TaskSlotCountdownChanged(
        string StartOrEnd,
        int DurationSeconds,
        string StartReason,
        string EndReason,
        int SlotId,
        int Level,
        string Difficulty
    ) : IEvent;
}
