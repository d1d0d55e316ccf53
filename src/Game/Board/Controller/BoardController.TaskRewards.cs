namespace RibbonRoom;

// Animates the rewards of a completed task, which have already been granted.
public partial class BoardController
{
    private const int MinFlyingXpPieces = 5;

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
            return new(SecondsUntilLastCoinStarts: 0, Completion: Task.CompletedTask);
        }
        if (!IsEventBoard && !IsXpShownOnBoard)
            CurrentGame.CurrencyCounters?.ShowXPChange(task.XP, isLevelingUp: isLevelingUp);

        var origin = from.WorldRect.Center;
        var completion = new TaskCompletionSource();
        var landings = new LandingCounter(completion.SetResult);
        var flights = PlanRewardFlightsWithCoinsFirst(task);
        foreach (var flight in flights)
        foreach (var piece in flight.Pieces)
            flight.StartPiece(FlyingCollectable.Create(Node, origin, landings.AddFlightAndGetLandedCallback()), piece);
        landings.FinishAddingFlights();
        MergeParticleController.PlayTaskSubmitEffect(origin);

        var coins = flights[0].Pieces;
        var secondsUntilLastCoinStarts =
            coins.Count > 0 ? Master.GameConfig.TaskCoinAnimationParameters.Seconds + coins[^1].DelaySeconds : 0;
        return new(secondsUntilLastCoinStarts, completion.Task);
    }

    /// <summary>Returns the flights of all rewards, with the coins first.</summary>
    private List<RewardFlight> PlanRewardFlightsWithCoinsFirst(BoardTaskItem task)
    {
        var config = Master.GameConfig;
        var flights = new List<RewardFlight>();
        AddFlight(IsEventBoard ? 0 : task.CoinReward, config.TaskCoinAnimationParameters, (flyingIcon, piece) =>
        {
            flyingIcon.IsLandingSoundMuted = piece.Index % 2 == 1;
            flyingIcon.InitializeForCurrency(this, BoardData.CoinCollectable, piece, config.TaskCoinAnimationParameters);
        });
        AddFlight(
            IsEventBoard ? 0 : task.GemReward,
            config.TaskGemAnimationParameters,
            (flyingIcon, piece) =>
                flyingIcon.InitializeForCurrency(this, BoardData.GemCollectable, piece, config.TaskGemAnimationParameters),
            interval: BoardData.TaskGemIncrementDelay
        );
        AddFlight(IsEventBoard ? task.XP : 0, config.TaskBoardEventPointAnimationParameters, (flyingIcon, piece) =>
            flyingIcon.InitializeForBoardEventPoint(this, piece)
        );
        AddFlight(
            IsXpShownOnBoard && !IsEventBoard ? task.XP : 0,
            config.TaskXPAnimationParameters,
            (flyingIcon, piece) => flyingIcon.InitializeForCurrency(this, BoardData.XPCollectable, piece, config.TaskXPAnimationParameters),
            minPieces: MinFlyingXpPieces
        );
        foreach (var flight in IsEventBoard ? [] : PlanFeatureRewardFlights(task))
            AddFlight(flight.Amount, flight.Burst, (flyingIcon, piece) => flyingIcon.InitializeForFeaturePoint(piece, flight));
        AddFlight(
            task.ExtraItems is [var extra, ..] ? extra.Quantity : 0,
            config.TaskExtraRewardItemAnimationParameters,
            (flyingIcon, piece) => flyingIcon.InitializeForExtraItem(piece, task, IsEventBoard)
        );
        return flights;

        void AddFlight(
            int quantity,
            RewardBurst burst,
            Action<FlyingCollectable, RewardPiece> start,
            float? interval = null,
            int minPieces = 0
        )
        {
            var count = quantity > 0 ? Math.Max(minPieces, Math.Min(burst.MostPieces, quantity)) : 0;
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
    /// Opens a pending level-up popup. Usually the last flying star opens it. If there is no star, or its flight was interrupted, the popup
    /// must be opened here, because the input stays blocked until then.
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
/// <param name="Completion">Completes when the last flying reward has arrived or was destroyed.</param>
public readonly record struct TaskRewardAnimation(float SecondsUntilLastCoinStarts, Task Completion);
