namespace RibbonRoom;

/// <summary>Events about customers' tasks and their rewards.</summary>
public static partial class TaskEvents
{
    /// <summary>The player has completed a task. Not raised for special tasks.</summary>
    public record struct CustomerTaskCompleted(CustomerTask Task) : IEvent;

    public record struct SeasonPassPointsArrived(bool IsFirstPiece, bool IsLastPiece) : IEvent;

    public record struct BoardWeekPointsArrived(bool IsFirstPiece, bool IsLastPiece) : IEvent;

    /// <summary>The rewards of tasks have changed, so their cards must be updated.</summary>
    public record struct TaskRewardsChanged : IEvent;

    /// <summary>The customer of the completed task has left, and the next tasks are shown.</summary>
    public record struct NextTasksShown(CustomerTask CompletedTask) : IEvent;

    public record struct PlayerOrEventLevelUpFinished(UserEntity UserEntity, bool IsOnEventBoard) : IEvent;

    public record struct PlayerOrEventLevelUpStarted : IEvent;

    public record struct ScrollToTaskStripEntry(Node? EntryNode = null, bool IgnoresTutorial = false) : IEvent;

    public record struct UpdateTasksAfterItemChainChange : IEvent;

    public record struct TaskCardsInitialized : IEvent;
}
