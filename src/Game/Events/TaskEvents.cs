namespace RibbonRoom;

/// <summary>What several hear about customers and what they pay.</summary>
public static partial class TaskEvents
{
    /// <summary>A customer has got what she wanted; none of a story's.</summary>
    public record struct TaskServed(BoardTaskItem Task) : IEvent;

    public record struct SeasonPassPointsArrived(bool IsFirst, bool IsLast) : IEvent;

    public record struct BoardWeekPointsArrived(bool IsFirst, bool IsLast) : IEvent;

    /// <summary>What customers pay has changed: their cards show it anew.</summary>
    public record struct TaskRewardsChanged : IEvent;

    /// <summary>She has gone, and whoever follows her is there.</summary>
    public record struct NextTasksShown(BoardTaskItem CompletedTask) : IEvent;

    public record struct LevelUpClosed(UserEntity UserEntity, bool IsEventBoard) : IEvent;

    public record struct LevelUpStarted : IEvent;

    public record struct ScrollToTaskStripElement(Node? Item = null, int Index = 0, bool IsForced = false) : IEvent;

    public record struct UpdateTasksAfterChainChange : IEvent;

    public record struct BoardTasksSpawned : IEvent;
}
