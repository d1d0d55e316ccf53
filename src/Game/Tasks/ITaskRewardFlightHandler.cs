namespace RibbonRoom;

/// <summary>A feature whose points fly out of a finished task.</summary>
public interface ITaskRewardFlightHandler
{
    /// <returns>Nothing if the task holds none of the feature's points.</returns>
    TaskRewardFlight? GetTaskRewardFlight(BoardTaskItem task);
}

/// <summary>When a feature's pieces leave: after coins, gems and experience, before extra items.</summary>
public enum TaskRewardFlightOrder
{
    Season,
    RecurringEvent,
}

/// <summary>What a feature lets fly out of a task.</summary>
/// <param name="Amount">In all; each piece carries its share.</param>
/// <param name="GetTarget">Asked as a piece leaves the card, since icons come and go.</param>
/// <param name="OnPieceLanded">Runs for every piece that arrives.</param>
public sealed record TaskRewardFlight(
    TaskRewardFlightOrder Order,
    int Amount,
    Sprite? Sprite,
    Func<Node?> GetTarget,
    Action<RewardPiece> OnPieceLanded,
    RewardBurst Burst
);
