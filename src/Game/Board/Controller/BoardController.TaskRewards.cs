namespace RibbonRoom;

// Animates the rewards of a completed task, which have already been granted.
public partial class BoardController
{
    private const int MinXpPieces = 5;

    private static bool IsXpShownOnBoard => Balance.BalanceLevelRewardConfig.XPShowConfig is { ShowBoardTask: true };

    /// <summary>Starts the animation of a task's rewards. On an event board, only event points and extra items fly.</summary>
    public TaskRewardAnimation FlyTaskRewards(BoardTaskItem task, Node from)
    {
        var isLevelingUp = User.TempLevelUpReward != null;
        var hasNoFlyingRewards = !IsEventBoard && task is { CoinReward: 0, IsStaticTask: false };
        if (hasNoFlyingRewards)
        {
            CurrentGame.CurrencyCounters?.ShowGemChange(task.GemReward);
            CurrentGame.CurrencyCounters?.ShowXPChange(task.XP, isLevelingUp: isLevelingUp);
            return new(0, Task.CompletedTask);
        }
        if (!IsEventBoard && !IsXpShownOnBoard)
            CurrentGame.CurrencyCounters?.ShowXPChange(task.XP, isLevelingUp: isLevelingUp);

        var origin = from.WorldRect.Center;
        var completion = new TaskCompletionSource();
        var landings = new LandingCounter(completion.SetResult);
        var flights = PlanRewardFlights(task);
        foreach (var flight in flights)
        foreach (var piece in flight.Pieces)
            flight.StartPiece(FlyingCollectable.Create(Node, origin, landings.AddFlight()), piece);
        landings.FinishAddingFlights();
        MergeParticleController.PlayTaskSubmitEffect(origin);

        var coins = flights[0].Pieces;
        var secondsUntilLastCoinStarts =
            coins.Count > 0 ? Master.GameConfig.TaskCoinAnimationParameters.Seconds + coins[^1].DelaySeconds : 0;
        return new(secondsUntilLastCoinStarts, completion.Task);
    }

    /// <summary>Returns the flights of all rewards, with the coins first.</summary>
    private List<RewardFlight> PlanRewardFlights(BoardTaskItem task)
    {
        var config = Master.GameConfig;
        var flights = new List<RewardFlight>();
        Plan(IsEventBoard ? 0 : task.CoinReward, config.TaskCoinAnimationParameters, (flier, p) =>
        {
            flier.IsSoundMuted = p.Index % 2 == 1;
            flier.InitializeForCurrency(this, BoardData.CoinCollectable, p, config.TaskCoinAnimationParameters);
        });
        Plan(
            IsEventBoard ? 0 : task.GemReward,
            config.TaskGemAnimationParameters,
            (flier, p) => flier.InitializeForCurrency(this, BoardData.GemCollectable, p, config.TaskGemAnimationParameters),
            interval: BoardData.TaskGemIncrementDelay
        );
        Plan(IsEventBoard ? task.XP : 0, config.TaskBoardEventPointAnimationParameters, (flier, p) =>
            flier.InitializeForBoardEventPoint(this, p)
        );
        Plan(
            IsXpShownOnBoard && !IsEventBoard ? task.XP : 0,
            config.TaskXPAnimationParameters,
            (flier, p) => flier.InitializeForCurrency(this, BoardData.XPCollectable, p, config.TaskXPAnimationParameters),
            least: MinXpPieces
        );
        foreach (var flight in IsEventBoard ? [] : PlanFeatureRewardFlights(task))
            Plan(flight.Amount, flight.Burst, (flier, p) => flier.InitializeForFeaturePoint(p, flight));
        Plan(task.ExtraItems is [var extra, ..] ? extra.Quantity : 0, config.TaskExtraRewardItemAnimationParameters, (flier, p) =>
            flier.InitializeForExtraItem(p, task, IsEventBoard)
        );
        return flights;

        void Plan(int quantity, RewardBurst burst, Action<FlyingCollectable, RewardPiece> start, float? interval = null, int least = 0)
        {
            var count = quantity > 0 ? Math.Max(least, Math.Min(burst.MostPieces, quantity)) : 0;
            var pieces = RewardPiece.SplitAmount(quantity, count, burst.Delay, interval ?? BoardData.TaskCoinIncrementDelay);
            flights.Add(new([.. pieces], start));
        }
    }

    private IEnumerable<TaskRewardFlight> PlanFeatureRewardFlights(BoardTaskItem task)
    {
        var flights = new List<TaskRewardFlight>();
        Features.NotifyFeatures<ITaskRewardFlightHandler>(nameof(ITaskRewardFlightHandler.GetTaskRewardFlight), feature =>
        {
            if (feature.GetTaskRewardFlight(task) is { } flight)
                flights.Add(flight);
        });
        return flights.OrderBy(flight => flight.Order);
    }

    /// <summary>
    /// Opens a pending level-up popup. Usually the last flying star opens it, but there may be no star, or its flight may have been
    /// interrupted. Then the input would stay blocked.
    /// </summary>
    public void OpenPendingLevelUpPopup()
    {
        if (User.TempLevelUpReward != null)
            Master.UserXPController?.OpenLevelUpPopup();
    }

    private sealed record RewardFlight(List<RewardPiece> Pieces, Action<FlyingCollectable, RewardPiece> StartPiece);
}

/// <summary>The running animation of a task's rewards.</summary>
/// <param name="SecondsUntilLastCoinStarts">
/// The seconds until the last coin leaves the task card. After that, the customer can leave.
/// </param>
/// <param name="Completion">Completes when the last piece has arrived or was destroyed.</param>
public readonly record struct TaskRewardAnimation(float SecondsUntilLastCoinStarts, Task Completion);
