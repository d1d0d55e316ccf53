namespace RibbonRoom;

/// <summary>What several hear about customers and what they pay.</summary>
public static partial class TaskEvent
{
    /// <summary>A customer has got what she wanted; none of a story's.</summary>
    public record struct TaskServed(BoardTaskItem Task) : IEvent;

    public record struct SeasonPassPointAnimationComplete(bool IsFirst, bool IsLast) : IEvent;

    public record struct BoardEventPointAnimationComplete(bool IsFirst, bool IsLast) : IEvent;

    /// <summary>What customers pay has changed: their cards show it anew.</summary>
    public record struct PayChanged : IEvent;

    /// <summary>She has gone, and whoever follows her is there.</summary>
    public record struct NextTasksShown(BoardTaskItem Served) : IEvent;

    public record struct LevelUpDismissed(UserEntity UserEntity, bool IsEvent) : IEvent;

    public record struct SetLevelUpOnItems : IEvent;

    public record struct FocusScrollableItem(Node? OptionalItem = null, int OptionalIndex = 0, bool Force = false) : IEvent;

    public record struct CheckTaskDiscoveryStatus : IEvent;

    public record struct BoardTasksSpawned : IEvent;
}
