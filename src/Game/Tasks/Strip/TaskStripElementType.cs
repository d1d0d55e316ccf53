namespace RibbonRoom;

/// <summary>The types of elements on the strip.</summary>
public enum TaskStripElementType
{
    DefaultTask,
    SpecialTaskIcon,
    SpecialTask,
    RewardArea,
    SeasonPassIcon,
    RecurringEvent,
    BoardEventIcon,
    TimeLimitedTask,
    DailyChallenge,
    ArchiveTask,
}
