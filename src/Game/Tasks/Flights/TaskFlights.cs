/*
 * Plays the two flight phases of a completed task: the items go to the card, then the rewards go
 * from the card to their counters. FlyItemsToTaskCard detaches each item from player input and
 * runs one FlightToTaskCard per item. FlyTaskRewards plans a list of reward flights, starts all
 * their pieces at once with individual delays, and returns both the time for the coins and a task
 * for the last landing. The plan must keep the coins at index 0, because the coin time is read
 * from there.
 */
namespace RibbonRoom;

/// <summary>Animates the delivered items to their task card, and the rewards, which are already granted, from there to their counters.</summary>
public sealed class TaskFlights(
    BoardSession session,
    BoardGrid grid,
    BoardActionReports reports,
    ItemSelection selection,
    MergeParticleController mergeEffects,
    Node boardNode
)
{
    private const int MinFlyingXpIcons = 5;

    /// <summary>
    /// A missing XPShowConfig counts as not shown.
    /// </summary>
    private static bool AreTaskXpRewardsShown => CurrentGame.Balance.LevelRewardsConfig.XPShowConfig is { ShowBoardTask: true };

    /// <summary>
    /// Animates the delivered items from their cells to the task card. The animation also counts as completed if an item is destroyed on
    /// the way.
    /// </summary>
    public Task FlyItemsToTaskCard(List<Coordinate> coordinates, TaskCardController card)
    {
        // Cells that no longer show an item are dropped here, and goal indices are counted over
        // the remaining ones.
        var positions = coordinates.ConvertAll(grid.GetBoardPosition).FindAll(position => position?.Item != null);
        List<Task> flights = [];
        foreach (var (goalIndex, position) in positions.Index())
        {
            var item = PrepareItemForFlightToTaskCard(position!);
            flights.Add(new FlightToTaskCard(item, card, goalIndex).Play());
        }
        // The flights were all started in the loop, so they overlap. Without any flights this
        // completes at once.
        return Task.WhenAll(flights);
    }

    /// <summary>
    /// Ends dragging, selection and pointer input before the flight, so that the player cannot grab
    /// or move an item that is already delivered.
    /// </summary>
    private ItemController PrepareItemForFlightToTaskCard(BoardPosition position)
    {
        var item = position.Item!;
        item.Jelly.RemoveFromSave()?.Invoke();
        if (item.Locks.IsDragged)
            item.Drag.Cancel();
        item.Animations.FinishAll();
        if (selection.SelectedPosition == position)
            position.Cell.Deselect();
        item.Locks.LeaveCell();
        item.SetPointerEnabled(false);
        reports.ReportItemAction(
            ItemPointerInput.BoardActionType.Task,
            position.Coordinate,
            BoardActionReports.TaskCardNameForAnalytics,
            item.Data
        );
        return item;
    }

    /// <summary>Animates a task's rewards. On an event board, only event points and extra items fly.</summary>
    public TaskRewardAnimation FlyTaskRewards(CustomerTask task, Node sourceNode)
    {
        var isLevelingUp = session.User.IsLevelUpPending();
        // Only a static task may have no coin reward. Any other task without coins is invalid, and its rewards are shown without flights.
        var isInvalidTaskWithoutCoins = !session.IsEventBoard && task is { CoinReward: 0, IsStaticTask: false };
        if (isInvalidTaskWithoutCoins)
        {
            CurrentGame.CurrencyCounters?.ShowGemChange(task.GemReward);
            CurrentGame.CurrencyCounters?.ShowXPChange(task.XP, isLevelingUp: isLevelingUp);
            return new(SecondsUntilLastCoinFlies: 0, Completion: Task.CompletedTask);
        }
        // The XP counter is updated directly only when the plan below contains no XP pieces.
        // Otherwise the same XP would be shown twice.
        var isXpShownWithoutFlight = !session.IsEventBoard && !AreTaskXpRewardsShown;
        if (isXpShownWithoutFlight)
            CurrentGame.CurrencyCounters?.ShowXPChange(task.XP, isLevelingUp: isLevelingUp);

        var origin = sourceNode.WorldRect.Center;
        var flights = PlanRewardFlightsWithCoinsFirst(task);
        var completion = StartRewardFlights(flights, origin);
        mergeEffects.PlayTaskCompletionEffect(origin);
        // The first flight exists even without coins, but then has no pieces, which gives a wait
        // of 0 seconds.
        return new(GetSecondsUntilLastCoinFlies(coins: flights[0].FlyingPieces), completion);
    }

    /// <summary>Starts the flights of all rewards. The returned .NET task completes when the last reward has landed.</summary>
    private Task StartRewardFlights(List<RewardFlight> flights, Vector2 origin)
    {
        var completion = new TaskCompletionSource();
        var landings = new RewardFlightGroup(completion.SetResult);
        foreach (var flight in flights)
        foreach (var piece in flight.FlyingPieces)
            flight.StartPieceFlight(FlyingBoardReward.Create(boardNode, origin, landings.AddFlightAndGetLandedCallback()), piece);
        // Must follow the loop, because only then has every piece been registered with the group
        // that completes the returned task.
        landings.FinishAddingFlights();
        return completion.Task;
    }

    /// <summary>
    /// The last piece is taken as the latest one. With a configured time of 0.5 seconds and a last
    /// delay of 0.3, the result is 0.8.
    /// </summary>
    private static float GetSecondsUntilLastCoinFlies(List<FlyingRewardPiece> coins) =>
        coins.Count > 0 ? CurrentGame.GameConfig.TaskCoinAnimationParameters.Seconds + coins[^1].DelaySeconds : 0;

    /// <summary>
    /// Rewards that do not apply to the current board are added with quantity 0 instead of being
    /// left out, so the coins stay first and no piece flies for the others.
    /// </summary>
    private List<RewardFlight> PlanRewardFlightsWithCoinsFirst(CustomerTask task)
    {
        var config = CurrentGame.GameConfig;
        var flights = new List<RewardFlight>();
        AddFlight(session.IsEventBoard ? 0 : task.CoinReward, config.TaskCoinAnimationParameters, (flyingIcon, piece) =>
        {
            // Mutes every second coin, so pieces 0, 2 and 4 sound and 1 and 3 do not.
            flyingIcon.IsLandingSoundMuted = piece.Index % 2 == 1;
            flyingIcon.InitializeForCurrency(session, session.BoardData.CoinCollectable, piece, config.TaskCoinAnimationParameters);
        });
        AddFlight(
            session.IsEventBoard ? 0 : task.GemReward,
            config.TaskGemAnimationParameters,
            (flyingIcon, piece) =>
                flyingIcon.InitializeForCurrency(session, session.BoardData.GemCollectable, piece, config.TaskGemAnimationParameters),
            interval: session.BoardData.TaskGemIncrementDelay
        );
        // On an event board the task's XP value is paid as event points, so this flight and the XP
        // flight below never both have pieces.
        AddFlight(session.IsEventBoard ? task.XP : 0, config.TaskBoardEventPointAnimationParameters, (flyingIcon, piece) =>
            flyingIcon.InitializeForBoardWeekPoints(session, piece)
        );
        AddFlight(
            AreTaskXpRewardsShown && !session.IsEventBoard ? task.XP : 0,
            config.TaskXPAnimationParameters,
            (flyingIcon, piece) =>
                flyingIcon.InitializeForCurrency(session, session.BoardData.XPCollectable, piece, config.TaskXPAnimationParameters),
            minPieces: MinFlyingXpIcons
        );
        foreach (var flight in session.IsEventBoard ? [] : PlanFeatureRewardFlights(task))
            AddFlight(flight.TotalPoints, flight.Burst, (flyingIcon, piece) => flyingIcon.InitializeForFeaturePoints(piece, flight));
        // Only the first extra item flies. A missing or empty list gives quantity 0.
        AddFlight(
            task.ExtraItems is [var extra, ..] ? extra.Quantity : 0,
            config.TaskExtraRewardItemAnimationParameters,
            (flyingIcon, piece) => flyingIcon.InitializeForExtraRewardItem(piece, task, session.IsEventBoard)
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
            // The quantity is capped at MostPieces and then raised to minPieces, so the minimum
            // wins over both. With MostPieces 10, a quantity of 25 gives 10 pieces, while 3 XP
            // with a minimum of 5 give 5. A quantity of 0 gives none, whatever the minimum.
            var count = quantity > 0 ? Math.Max(minPieces, Math.Min(burst.MostPieces, quantity)) : 0;
            var pieces = FlyingRewardPiece.SplitIntoPieces(
                quantity,
                count,
                burst.Delay,
                interval ?? session.BoardData.TaskCoinIncrementDelay
            );
            flights.Add(new([.. pieces], start));
        }
    }

    private IEnumerable<TaskRewardFlight> PlanFeatureRewardFlights(CustomerTask task)
    {
        var flights = new List<TaskRewardFlight>();
        // Features that return null for this task add no flight. Flights with an equal FlightOrder
        // keep the order in which they were collected.
        session.Features.NotifyFeatures<IFeatureWithTaskRewardFlight>(nameof(IFeatureWithTaskRewardFlight.GetTaskRewardFlight), feature =>
        {
            if (feature.GetTaskRewardFlight(task) is { } flight)
                flights.Add(flight);
        });
        return flights.OrderBy(flight => flight.FlightOrder);
    }

    private sealed record RewardFlight(List<FlyingRewardPiece> FlyingPieces, Action<FlyingBoardReward, FlyingRewardPiece> StartPieceFlight);
}
