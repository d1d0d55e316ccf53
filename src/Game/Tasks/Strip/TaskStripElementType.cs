namespace RibbonRoom;

/// <summary>The kinds of element that the strip holds.</summary>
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
