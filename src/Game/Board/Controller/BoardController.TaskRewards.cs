namespace RibbonRoom.Board;

using PieceType = AnimatedCollectableController.AnimatedItemType;

// A completed task's pay, already granted, flies out of its card in pieces.
public partial class BoardController : IEventReceiver<TaskEvent.TaskDoneBoardItemsMoveCompleted>
{
    private const int DelayEntry = 7,
        CapEntry = 8;
    private const int LeastXpPieces = 5;
    private const float RewardShowTimeOut = 3;

    private static bool IsXpShownOnBoard => Balance.BalanceLevelRewardConfig.XPShowConfig is { ShowBoardTask: true };

    public void OnEvent(TaskEvent.TaskDoneBoardItemsMoveCompleted e) =>
        SpawnAllAnimatedRewardsForTask(e.TargetSpawnItem, e.CompletedTask).Forget();

    private async Task SpawnAllAnimatedRewardsForTask(Node targetSpawnItem, BoardTaskItem task)
    {
        // An event's tasks pay only its points and items.
        if ((task.CoinReward == 0 || IsEventBoard) && !task.IsStaticTask)
        {
            EventBus<TaskEvent.TaskLastCoinOut>.Raise(new(task));
            if (!IsEventBoard)
            {
                LogManager.Log(
                    $"[TaskButton] SpawnAllAnimatedRewardsForTask: CoinReward=0 for task {task.TaskNo}, "
                        + "raising TaskDoneXPAndRewardAnimationsComplete as safety net"
                );
                Live.Counters?.CalculateGemChange(task.GemReward, false, false);
                Live.Counters?.CalculateXPChange(task.XP, false, false, User.TempLevelUpReward != null);
                EventBus<TaskEvent.TaskDoneXPAndRewardAnimationsComplete>.Raise(new());
                OpenWaitingLevelUp();
                return;
            }
        }
        BoardScrollableAreaController.PrepareForAfterBoardTaskCollectableAnimations(task);
        await Async.NextFrame(Life);

        var origin = targetSpawnItem.WorldRect.Center;
        var flights = PlanRewardFlights(task);
        AnimatedCollectableTracker.StartTracking(
            flights.Sum(flight => flight.Pieces.Count),
            () => OnAllAnimatedItemsCompleted(task),
            RewardShowTimeOut
        );
        if (task.XP > 0 && !IsXpShownOnBoard && !IsEventBoard)
            Live.Counters?.CalculateXPChange(task.XP, false, false, User.TempLevelUpReward != null);
        foreach (var flight in flights)
        foreach (var piece in flight.Pieces)
            flight.Start(AnimatedCollectableController.Create(Node, origin), piece);
        MergeParticleController.CreateSubmitTaskParticle(origin);
    }

    /// <summary>One plan serves both the flight and the count of arrivals to wait for, so the two cannot differ.</summary>
    private List<RewardFlight> PlanRewardFlights(BoardTaskItem task)
    {
        var config = Master.GameConfig;
        var pointsDelay = config.TaskSeasonPointAnimationParameters[DelayEntry];
        var flights = new List<RewardFlight>();
        Plan(PieceType.BOARD_TASK_COIN, IsEventBoard ? 0 : task.CoinReward, config.TaskCoinAnimationParameters, null, (flier, p) =>
        {
            flier.IsSilent = p.Index % 2 == 1;
            flier.InitializeTaskCoinAnimatedItem(this, BoardData.CoinCollectable, p.Delay, p.Amount, p.IsLast, task);
        });
        Plan(PieceType.BOARD_TASK_GEM, IsEventBoard ? 0 : task.GemReward, config.TaskGemAnimationParameters, null, (flier, p) =>
            flier.InitializeTaskGemAnimatedItem(this, BoardData.GemCollectable, p.Delay, p.Amount, p.IsLast)
        );
        Plan(
            PieceType.BOARD_TASK_BOARD_EVENT_POINT,
            IsEventBoard ? task.XP : 0,
            config.TaskBoardEventPointAnimationParameters,
            null,
            (flier, p) => flier.InitializeBoardEventPoint(this, p.Delay, p.Amount, p.IsLast, p.Index == 0)
        );
        Plan(PieceType.BOARD_TASK_XP, IsXpShownOnBoard && !IsEventBoard ? task.XP : 0, config.TaskXPAnimationParameters, null, (flier, p) =>
            flier.InitializeTaskXPAnimatedItem(this, BoardData.XPCollectable, p.Delay, p.Amount, p.IsLast)
        );
        foreach (var flight in IsEventBoard ? [] : FeatureFlights(task))
            Plan(
                PieceType.BOARD_RECURRING_EVENT_CURRENCY,
                flight.Amount,
                flight.Place == TaskRewardPlace.Season
                    ? config.TaskSeasonPointAnimationParameters
                    : config.TaskRecurringEventPointAnimationParameters,
                pointsDelay,
                (flier, p) => flier.InitializeFeaturePoint(this, p, flight)
            );
        var extraItems = task.ExtraItems is [var extra, ..] ? extra.Quantity : 0;
        Plan(PieceType.BOARD_TASK_EXTRA_ITEM, extraItems, config.TaskRecurringEventPointAnimationParameters, pointsDelay, (flier, p) =>
            flier.InitializeExtraItemReward(this, p.Delay, p.Amount, p.IsLast, task, IsEventBoard)
        );
        return flights;

        void Plan(
            PieceType type,
            int quantity,
            List<float> parameters,
            float? delay,
            Action<AnimatedCollectableController, RewardPiece> start
        )
        {
            var count =
                type == PieceType.BOARD_TASK_XP && quantity is > 0 and < LeastXpPieces
                    ? LeastXpPieces
                    : Math.Min((int)parameters[CapEntry], quantity);
            var interval = type == PieceType.BOARD_TASK_GEM ? BoardData.TaskGemIncrementDelay : BoardData.TaskCoinIncrementDelay;
            flights.Add(new RewardFlight([.. RewardPiece.Split(quantity, count, delay ?? parameters[DelayEntry], interval)], start));
        }
    }

    private IEnumerable<TaskRewardFlight> FeatureFlights(BoardTaskItem task)
    {
        var flights = new List<TaskRewardFlight>();
        Features.Tell<ITaskRewardFlightHandler>(nameof(ITaskRewardFlightHandler.PlanTaskReward), feature =>
        {
            if (feature.PlanTaskReward(task) is { } flight)
                flights.Add(flight);
        });
        return flights.OrderBy(flight => flight.Place);
    }

    private void OnAllAnimatedItemsCompleted(BoardTaskItem task)
    {
        LogManager.Log("Board task all animated items completed!");
        EventBus<TaskEvent.TaskDoneXPAndRewardAnimationsComplete>.Raise(new());
        OpenWaitingLevelUp();
    }

    // The last star to arrive opens the chest. Where none flies or it got lost, the chest opens here, or the input stays blocked for good.
    private void OpenWaitingLevelUp()
    {
        if (User.TempLevelUpReward != null)
            Master.UserXPController?.OpenLevelUpPopup();
    }

    private sealed record RewardFlight(List<RewardPiece> Pieces, Action<AnimatedCollectableController, RewardPiece> Start);
}
