namespace RibbonRoom;

public static partial class AnalyticsEvents
{
    public record struct SpecialTaskCompleted(SpecialTaskData SpecialTaskData, DailyRewardData Reward) : IEvent;

    public record struct SpecialTaskAccepted(SpecialTaskData SpecialTaskData) : IEvent;

    public record struct TaskCompleted(TaskAnalyticsReport Report, PlayerSave PlayerSave, CustomerTask CustomerTask) : IEvent;

    public record struct TaskShown(TaskAnalyticsReport Report, PlayerSave PlayerSave, CustomerTask CustomerTask) : IEvent;

    public record struct TimeLimitedTaskShown(CustomerTask CustomerTask) : IEvent;

    public record struct TimeLimitedTaskCompleted(CustomerTask CustomerTask) : IEvent;

    public record struct SpecialTaskItemLevelReached(SpecialTaskData SpecialTaskData, int ItemLevel) : IEvent;

    public record struct ArchiveTaskCompleted(ItemChainVersion ArchivedItemChainVersion, PlayerSave PlayerSave) : IEvent;

    public record struct GeneratedTaskConfigLoaded(
        bool IsDefault,
        int ConfigVersion,
        int FirstLevelWithGeneratedTasks,
        int MinSurplusItemsForSweeperTask,
        int ItemsRequiredBySweeperTask,
        float GemValueOf100Energy,
        int GlobalTaskResetVersion,
        int GlobalCountdownResetVersion
    ) : IEvent;

    public record struct TaskSlotCountdownStartedOrEnded(
        string StartOrEndText,
        int CountdownSeconds,
        string StartReason,
        string EndReason,
        int SlotId,
        int PlayerLevel,
        string TaskDifficulty
    ) : IEvent;
}
