namespace RibbonRoom;

/// <summary>The kinds of element that the strip holds.</summary>
public enum ScrollableItemType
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

/// <summary>Describes an element that the strip is asked to make.</summary>
public abstract class ScrollableInfoBase(ScrollableItemType type)
{
    public ScrollableItemType ScrollableItemType { get; } = type;

    public int Order { get; set; }

    public int InternalOrder { get; set; }
}

/// <summary>Describes a task card.</summary>
public abstract class TaskInfoBase(ScrollableItemType type, BoardTaskItem task) : ScrollableInfoBase(type)
{
    public BoardTaskItem BoardTaskItem { get; } = task;
}

/// <summary>Describes the card of a story chapter that was just accepted.</summary>
public sealed class SpecialTaskInfo(BoardTaskItem task) : TaskInfoBase(ScrollableItemType.SpecialTask, task);

/// <summary>Describes the card of a timed task that was just created.</summary>
public sealed class TimeLimitedTaskInfo(BoardTaskItem task) : TaskInfoBase(ScrollableItemType.TimeLimitedTask, task);

/// <summary>Describes the icon that offers a story chapter.</summary>
public sealed class SpecialTaskIconInfo(SpecialTaskData data) : ScrollableInfoBase(ScrollableItemType.SpecialTaskIcon)
{
    public SpecialTaskData SpecialTaskData { get; } = data;
}

/// <summary>Describes the icon of an item link that is being archived.</summary>
public sealed class ArchiveTaskInfo(BoardData boardData, ItemLinkModel itemLink) : ScrollableInfoBase(ScrollableItemType.ArchiveTask)
{
    public BoardData BoardData { get; } = boardData;

    public ItemLinkModel ItemLink { get; } = itemLink;
}
