namespace RibbonRoom;

// Animates the rewards of a completed task, which have already been granted.
public partial class BoardController
{
    private const int MinFlyingXpIcons = 5;

    private static bool AreTaskXpRewardsShown => Balance.LevelRewardsConfig.XPShowConfig is { ShowBoardTask: true };

    /// <summary>Animates a task's rewards. On an event board, only event points and extra items fly.</summary>
    public TaskRewardAnimation FlyTaskRewards(CustomerTask task, Node sourceNode)
    {
        var isLevelingUp = User.TempLevelUpReward != null;
        // Only a static task may have no coin reward. Any other task without coins is invalid, and its rewards are shown without flights.
        var isInvalidTaskWithoutCoins = !IsEventBoard && task is { CoinReward: 0, IsStaticTask: false };
        if (isInvalidTaskWithoutCoins)
        {
            CurrentGame.CurrencyCounters?.ShowGemChange(task.GemReward);
            CurrentGame.CurrencyCounters?.ShowXPChange(task.XP, isLevelingUp: isLevelingUp);
            return new(SecondsUntilLastCoinFlies: 0, Completion: Task.CompletedTask);
        }
        var isXpShownWithoutFlight = !IsEventBoard && !AreTaskXpRewardsShown;
        if (isXpShownWithoutFlight)
            CurrentGame.CurrencyCounters?.ShowXPChange(task.XP, isLevelingUp: isLevelingUp);

        var origin = sourceNode.WorldRect.Center;
        var flights = PlanRewardFlightsWithCoinsFirst(task);
        var completion = StartRewardFlights(flights, origin);
        MergeParticleController.PlayTaskCompletionEffect(origin);
        return new(GetSecondsUntilLastCoinFlies(coins: flights[0].FlyingPieces), completion);
    }

    /// <summary>Starts the flights of all rewards. The returned .NET task completes when the last reward has landed.</summary>
    private Task StartRewardFlights(List<RewardFlight> flights, Vector2 origin)
    {
        var completion = new TaskCompletionSource();
        var landings = new RewardFlightGroup(completion.SetResult);
        foreach (var flight in flights)
        foreach (var piece in flight.FlyingPieces)
            flight.StartPieceFlight(FlyingBoardReward.Create(Node, origin, landings.AddFlightAndGetLandedCallback()), piece);
        landings.FinishAddingFlights();
        return completion.Task;
    }

    private static float GetSecondsUntilLastCoinFlies(List<FlyingRewardPiece> coins) =>
        coins.Count > 0 ? GameRoot.GameConfig.TaskCoinAnimationParameters.Seconds + coins[^1].DelaySeconds : 0;

    private List<RewardFlight> PlanRewardFlightsWithCoinsFirst(CustomerTask task)
    {
        var config = GameRoot.GameConfig;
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
            flyingIcon.InitializeForBoardWeekPoints(this, piece)
        );
        AddFlight(
            AreTaskXpRewardsShown && !IsEventBoard ? task.XP : 0,
            config.TaskXPAnimationParameters,
            (flyingIcon, piece) => flyingIcon.InitializeForCurrency(this, BoardData.XPCollectable, piece, config.TaskXPAnimationParameters),
            minPieces: MinFlyingXpIcons
        );
        foreach (var flight in IsEventBoard ? [] : PlanFeatureRewardFlights(task))
            AddFlight(flight.TotalPoints, flight.Burst, (flyingIcon, piece) => flyingIcon.InitializeForFeaturePoints(piece, flight));
        AddFlight(
            task.ExtraItems is [var extra, ..] ? extra.Quantity : 0,
            config.TaskExtraRewardItemAnimationParameters,
            (flyingIcon, piece) => flyingIcon.InitializeForExtraRewardItem(piece, task, IsEventBoard)
        );
        return flights;

        void AddFlight(
            int quantity,
            TaskRewardBurstOptions burst,
            Action<FlyingBoardReward, FlyingRewardPiece> start,
            float? interval = null,
            int minPieces = 0
        )
        {
            var count = quantity > 0 ? Math.Max(minPieces, Math.Min(burst.MostPieces, quantity)) : 0;
            var pieces = FlyingRewardPiece.SplitIntoPieces(quantity, count, burst.Delay, interval ?? BoardData.TaskCoinIncrementDelay);
            flights.Add(new([.. pieces], start));
        }
    }

    private IEnumerable<TaskRewardFlight> PlanFeatureRewardFlights(CustomerTask task)
    {
        var flights = new List<TaskRewardFlight>();
        Features.NotifyFeatures<IFeatureWithTaskRewardFlight>(nameof(IFeatureWithTaskRewardFlight.GetTaskRewardFlight), feature =>
        {
            if (feature.GetTaskRewardFlight(task) is { } flight)
                flights.Add(flight);
        });
        return flights.OrderBy(flight => flight.FlightOrder);
    }

    /// <summary>Opens a pending level-up popup if no flying star has opened it. Otherwise, the input would stay blocked.</summary>
    public void OpenPendingLevelUpPopup()
    {
        if (User.TempLevelUpReward != null)
            GameRoot.LevelUpController?.OpenLevelUpPopup();
    }

    private sealed record RewardFlight(List<FlyingRewardPiece> FlyingPieces, Action<FlyingBoardReward, FlyingRewardPiece> StartPieceFlight);
}

/// <summary>The running animation of a task's rewards.</summary>
/// <param name="SecondsUntilLastCoinFlies">
/// The seconds until the last coin leaves the task card. After that, the customer can leave.
/// </param>
/// <param name="Completion">Completes when the last flying reward has arrived or was destroyed.</param>
public readonly record struct TaskRewardAnimation(float SecondsUntilLastCoinFlies, Task Completion);
