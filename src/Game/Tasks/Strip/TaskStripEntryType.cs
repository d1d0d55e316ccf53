/*
 * Selects an entry's place in the row; AddFeatureIcon turns the default, DefaultTask, into
 * RecurringEvent.
 */
namespace RibbonRoom;

public enum TaskStripEntryType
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
