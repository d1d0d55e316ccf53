namespace RibbonRoom.AnalyticsEvents;

public record struct SpecialTaskCompleted(SpecialTaskData SpecialTaskData, DailyRewardData Reward) : IBusEvent;

public record struct SpecialTaskAccepted(SpecialTaskData SpecialTaskData) : IBusEvent;

public record struct TaskCompleted(TaskAnalyticsReport Report, PlayerSave PlayerSave, CustomerTask CustomerTask) : IBusEvent;

public record struct TaskShown(TaskAnalyticsReport Report, PlayerSave PlayerSave, CustomerTask CustomerTask) : IBusEvent;

public record struct TimeLimitedTaskShown(CustomerTask CustomerTask) : IBusEvent;

public record struct TimeLimitedTaskCompleted(CustomerTask CustomerTask) : IBusEvent;

public record struct SpecialTaskItemLevelReached(SpecialTaskData SpecialTaskData, int ItemLevel) : IBusEvent;

public record struct ArchiveTaskCompleted(ItemChainVersion ArchivedItemChainVersion, PlayerSave PlayerSave) : IBusEvent;

public record struct GeneratedTaskConfigLoaded(
    bool IsDefault,
    int ConfigVersion,
    int FirstLevelWithGeneratedTasks,
    int MinSurplusItemsToCreateTask,
    int RequiredItemCountOfSurplusItemTask,
    float GemValueOf100Energy,
    int GlobalTaskResetVersion,
    int GlobalCountdownResetVersion
) : IBusEvent;

public record struct TaskSlotCountdownStartedOrEnded(
    string StartOrEndText,
    int CountdownSeconds,
    string StartReason,
    string EndReason,
    int SlotId,
    int PlayerLevel,
    string TaskDifficulty
) : IBusEvent;
