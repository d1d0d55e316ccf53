/*
 * Carries what analytics hears about tasks: special, item, time-limited and archive tasks as they
 * are shown, accepted or done, along with task settings and slot countdowns. The types only hold
 * values, so whoever raises an event must fill in every field itself.
 */
namespace RibbonRoom;

// Customers and what they ask for.
public static partial class ReportEvent
{
    public record struct SpecialTaskDone(SpecialTaskData SpecialTaskData, DailyRewardData Reward) : IEvent;

    public record struct SpecialTaskAccepted(SpecialTaskData SpecialTaskData) : IEvent;

    public record struct ItemTaskDone(TaskReport Report, BoardEntity BoardEntity, BoardTaskItem BoardTaskItem) : IEvent;

    public record struct ItemTaskShown(TaskReport Report, BoardEntity BoardEntity, BoardTaskItem BoardTaskItem) : IEvent;

    public record struct TimeLimitedTaskShown(BoardTaskItem BoardTaskItem) : IEvent;

    public record struct TimeLimitedTaskDone(BoardTaskItem BoardTaskItem) : IEvent;

    public record struct SpecialTaskMaxItemLevel(SpecialTaskData SpecialTaskData, int MaxItemLevel) : IEvent;

    public record struct ArchiveTaskDone(ItemLinkModel Link, BoardEntity BoardEntity) : IEvent;

    /// <summary>
    /// Several ints stand side by side, so swapped arguments still compile; name them at the call.
    /// </summary>
    public record struct BoardTaskConfig(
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
    /// Status, triggers and difficulty are plain strings, so the compiler cannot catch a misspelt
    /// value.
    /// </summary>
    public record struct TaskSlotCountdown(
        string Status,
        int Duration,
        string StartTrigger,
        string EndTrigger,
        int SlotId,
        int Level,
        string Difficulty
    ) : IEvent;
}
