namespace RibbonRoom;

/// <summary>
/// A feature whose points the player gets for completing tasks. The task's card shows the points. When the task is completed, they fly from
/// there to the feature's icon.
/// </summary>
public interface IFeatureWithTaskRewardFlight
{
    /// <param name="board">The main board.</param>
    /// <returns>Null if the card shows no points for the feature.</returns>
    TaskPointsOnCard? FindPointsOnCard(CustomerTask task, BoardData board);

    /// <returns>Null if the task has no points for the feature.</returns>
    TaskRewardFlight? GetTaskRewardFlight(CustomerTask task);
}

/// <summary>
/// The order of the features' points on the card, and the order in which they leave it: after coins, gems and XP, before extra items.
/// </summary>
public enum TaskRewardFlightOrder
{
    Season,
    RecurringEvent,
}

/// <summary>The points of one feature on the card of a task.</summary>
public sealed record TaskPointsOnCard(TaskRewardFlightOrder Order, int Points, Sprite? Sprite);

/// <summary>The points of one feature that fly from the card of a completed task.</summary>
/// <param name="TotalPoints">The total amount, which is divided among the flying pieces.</param>
/// <param name="GetFlightTarget">
/// Returns the target of a flying piece. It is called when the piece leaves the card, because the feature's icon can appear and disappear.
/// </param>
public sealed record TaskRewardFlight(
    TaskRewardFlightOrder FlightOrder,
    int TotalPoints,
    Sprite? Sprite,
    Func<Node?> GetFlightTarget,
    Action<FlyingRewardPiece> OnPieceLanded,
    TaskRewardBurstOptions Burst
);
