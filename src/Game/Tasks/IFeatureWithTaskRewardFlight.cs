namespace RibbonRoom;

/// <summary>
/// A feature whose points the player gets for completing tasks. The points fly from the card of the completed task to the feature's icon.
/// </summary>
public interface IFeatureWithTaskRewardFlight
{
    /// <returns>Null if the task has no points for the feature.</returns>
    TaskRewardFlight? GetTaskRewardFlight(CustomerTask task);
}

/// <summary>The order in which the features' points leave the card: after coins, gems and XP, before extra items.</summary>
public enum TaskRewardFlightOrder
{
    Season,
    RecurringEvent,
}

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
