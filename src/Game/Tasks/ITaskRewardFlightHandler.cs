namespace RibbonRoom;

/// <summary>A feature whose points fly out of a finished task.</summary>
public interface ITaskRewardFlightHandler
{
    /// <returns>Nothing if the task holds none of the feature's points.</returns>
    TaskRewardFlight? PlanTaskReward(BoardTaskItem task);
}

/// <summary>When a feature's pieces leave: after coins, gems and experience, before extra items.</summary>
public enum TaskRewardPlace
{
    Season,
    RecurringEvent,
}

/// <summary>What a feature lets fly out of a task.</summary>
/// <param name="Amount">In all; each piece carries its share.</param>
/// <param name="Target">Asked as a piece leaves the card, since icons come and go.</param>
/// <param name="Arrived">Runs for every piece that arrives.</param>
public sealed record TaskRewardFlight(
    TaskRewardPlace Place,
    int Amount,
    Sprite? Picture,
    Func<Node?> Target,
    Action<RewardPiece> Arrived,
    RewardBurst Burst
);
