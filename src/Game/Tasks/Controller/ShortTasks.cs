namespace RibbonRoom;

/// <summary>
/// Adds short tasks, which require only items that are already on the board. They appear when an ad would be allowed, because an ad follows
/// them.
/// </summary>
public sealed class ShortTasks(BoardSession board, BoardGrid grid, ITaskCustomers customers)
{
    private long _lastCompletedMs;

    public bool AreBlocked { get; private set; }

    private static AdController? AdController => AdController.Instance;

    /// <summary>
    /// Completing a generated task blocks short tasks until the game restarts. Completing a short task unblocks them, and starts the
    /// interval until the next one.
    /// </summary>
    public void OnTaskCompleted(CustomerTask completedTask)
    {
        if (completedTask.BoardTaskType == BoardTaskType.GemIndex)
            AreBlocked = true;
        else if (completedTask.BoardTaskType == BoardTaskType.Short)
        {
            AreBlocked = false;
            _lastCompletedMs = DateUtils.GetCurrentUnixMilliseconds();
        }
    }

    // Players who have seen no ad in this program session get no short tasks.
    public void AddTaskIfDue()
    {
        if (AreBlocked || board.IsEventBoard)
            return;
        bool hasPlayerSeenAd = CurrentGame.ProgramSession.LastAdShownAt != 0;
        if (AdController is not { } ads || !hasPlayerSeenAd)
            return;
        var config = CurrentGame.Balance.BoardTasksConfig;
        if (config == null)
            return;
        long now = DateUtils.GetCurrentUnixMilliseconds();
        bool isIntervalOver = now - _lastCompletedMs >= config.ShortTaskIntervalSeconds * 1000L;
        bool canAdFollowTask = ads.InterstitialRules.NextInterstitialTimeMs <= now;
        if (isIntervalOver && canAdFollowTask && CanAddTask(config))
            AddTaskForItemsOnBoard(config);
    }

    private bool CanAddTask(BoardTasksConfig config) =>
        CurrentGame.IsBoardShown
        && GameComponent.SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE
        && board.User.Level >= config.ShortTaskMinLevel
        && board.SavedTasks.DailyShortTaskCount < config.DailyShortTaskLimit
        && board.SavedTasks.ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Short) < config.ConcurrentShortTaskLimit
        && CurrentGame.ProgramSession.PlayerSession.AddedShortTaskCount < config.SessionShortTaskLimit
        && Tutorials.ActiveStep is not { AllowsShortTasks: false };

    public void AddTaskForItemsOnBoard(BoardTasksConfig taskConfig)
    {
        if (AreBlocked)
            return;
        LogManager.Log("SpawnDynamicTask started");
        var accessibleItems = grid
            .Positions.Where(position => !position.Cell.CellEntity.IsLocked)
            .Select(position => position.Item?.Entity);
        var countsByItem = taskConfig.PickFewItemsForShortTask(accessibleItems.OfType<ItemEntity>(), board.User.Level, out int coinReward);
        if (countsByItem.Count == 0)
            return;
        List<TaskGoal> goals = [.. countsByItem.Select(item => new TaskGoal(item.Key.SetID, item.Key.Level, item.Value))];
        long intervalMs = AdController is { } ads
            ? ads.InterstitialRules.NextInterstitialTimeMs - CurrentGame.ProgramSession.LastAdShownAt
            : 0;
        var task = CustomerTask.CreateShortTask(goals, coinReward, intervalMs);
        FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        board.SavedTasks.ActiveTasks.Add(task);
        board.SavedTasks.DailyShortTaskCount++;
        CurrentGame.ProgramSession.PlayerSession.AddedShortTaskCount++;
        EventRaiser.RequestPlayerDataSave();
        customers.ShowNewCustomers();
        LogManager.Log("SpawnDynamicTask completed");
    }
}
