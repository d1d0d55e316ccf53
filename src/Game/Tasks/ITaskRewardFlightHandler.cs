namespace RibbonRoom;

/// <summary>A feature whose points fly out of a completed task.</summary>
public interface ITaskRewardFlightHandler
{
    /// <returns>Null if the task has no points for the feature.</returns>
    TaskRewardFlight? GetTaskRewardFlight(BoardTaskItem task);
}

/// <summary>The order in which the features' points leave the card: after coins, gems and XP, before extra items.</summary>
public enum TaskRewardFlightOrder
{
    Season,
    RecurringEvent,
}

/// <summary>The points of one feature that fly out of a task.</summary>
/// <param name="Amount">The total amount, which is divided among the flying pieces.</param>
/// <param name="GetTarget">Called when a piece leaves the card, because icons can appear and disappear.</param>
/// <param name="OnPieceLanded">Called for each piece that lands.</param>
public sealed record TaskRewardFlight(
    TaskRewardFlightOrder Order,
    int Amount,
    Sprite? Sprite,
    Func<Node?> GetTarget,
    Action<RewardPiece> OnPieceLanded,
    RewardBurst Burst
);
