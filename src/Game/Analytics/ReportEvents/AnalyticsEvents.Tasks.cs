/*
 * Carries the showing and completing of customer, time-limited, special and archive tasks. The
 * events that bring a PlayerSave are IPlayerEvents; the others hold only the task data and are
 * plain IBusEvents.
 */
namespace RibbonRoom.AnalyticsEvents;

public record struct TaskCompleted(TaskAnalyticsReport Report, PlayerSave PlayerSave, CustomerTask CustomerTask) : IPlayerEvent;

public record struct TaskShown(TaskAnalyticsReport Report, PlayerSave PlayerSave, CustomerTask CustomerTask) : IPlayerEvent;

public record struct TimeLimitedTaskShown(CustomerTask CustomerTask) : IBusEvent;

public record struct TimeLimitedTaskCompleted(CustomerTask CustomerTask) : IBusEvent;

public record struct SpecialTaskItemLevelReached(SpecialTaskData SpecialTaskData, int ItemLevel) : IBusEvent;

public record struct ArchiveTaskCompleted(ItemChainVersion ArchivedItemChainVersion, PlayerSave PlayerSave) : IPlayerEvent;
