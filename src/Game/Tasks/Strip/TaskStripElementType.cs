/*
 * Kinds of strip element; a TaskStripElement whose type is never set counts as DefaultTask.
 */
namespace RibbonRoom;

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
