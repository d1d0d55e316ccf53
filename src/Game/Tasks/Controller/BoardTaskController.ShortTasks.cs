/*
 * Offers extra tasks built from items already on the board, timed around ads. SpawnShortTaskIfDue
 * is polled from UpdateEveryFrame, checks block, interval and ad time, then asks CanSpawnShortTask
 * about scene, level and limits before SpawnShortTask writes the task to the save. Completed tasks
 * feed back through UpdateShortTaskTiming, which sets the block or restarts the interval.
 */
namespace RibbonRoom;

public partial class BoardTaskController
{
    /// <summary>
    /// Starts at 0, so the interval counts as over until the first short task of this run is
    /// completed.
    /// </summary>
    private long _lastShortTaskCompletedMs;

    /// <summary>
    /// Set when a GemIndex task is completed. A short task that was already open then clears it
    /// again on its own completion.
    /// </summary>
    public bool AreShortTasksBlocked { get; private set; }

    /// <summary>Adds a short task made of items that the player already has.</summary>
    public void SpawnShortTask(BalanceBoardTaskConfigModel taskConfig)
    {
        // Limits and timing are not checked here, so a direct caller must respect them itself.
        if (AreShortTasksBlocked || _boardEntity == null || GetBoard() is not { } board)
            return;
        LogManager.Log("SpawnDynamicTask started");
        var picked = taskConfig.SelectTaskItems(board.Positions, _boardEntity.User.Level, out int coinReward);
        // If no fitting items are found, it ends before a counter rises, so the attempt costs
        // nothing of the limits.
        if (picked.Count == 0)
            return;
        var task = BoardTaskItem.CreateShortTask(
            [.. picked.Select(item => new BoardTaskGoal(item.Key.SetID, item.Key.Level, item.Value))],
            coinReward,
            AdController is { } ads ? ads.NextInterstitialTimeMs - CurrentGame.Session.LastAdShownAt : 0
        );
        TaskServices.MarkGoalsAsSeen(task);
        // The task and its daily count must be in the entity before SaveBoard. The cards are made
        // from ActiveTasks, so the task also has to be there before customers are shown.
        _boardEntity.BoardTask.ActiveTasks.Add(task);
        _boardEntity.BoardTask.DailyShortTaskCount++;
        CurrentGame.Session.ShortTaskCount++;
        EventBusRaiser.SaveBoard();
        ShowNewCustomers();
        LogManager.Log("SpawnDynamicTask completed");
    }

    // Once an ordinary generated task is done, no more of them come in this run; one of their own begins the wait for the next.
    private void UpdateShortTaskTiming(BoardTaskItem completedTask)
    {
        if (completedTask.BoardTaskType == BoardTaskType.GemIndex)
            AreShortTasksBlocked = true;
        else if (completedTask.BoardTaskType == BoardTaskType.Short)
            (_lastShortTaskCompletedMs, AreShortTasksBlocked) = (DateUtils.GetCurrentMilliseconds(), false);
    }

    // Such tasks are offered only to players who see ads, while the next one would be allowed.
    private void SpawnShortTaskIfDue()
    {
        if (
            AreShortTasksBlocked
            || _eventEntity != null
            || AdController is not { } ads
            || CurrentGame.Session.LastAdShownAt == 0
            || CurrentGame.Balance.BalanceBoardTaskConfig is not { } config
        )
            return;
        long now = DateUtils.GetCurrentMilliseconds();
        // The interval is configured in seconds and compared in milliseconds: 120 becomes 120000.
        if (
            now - _lastShortTaskCompletedMs >= config.ShortTaskIntervalSeconds * 1000L
            && ads.NextInterstitialTimeMs <= now
            && CanSpawnShortTask(config)
        )
            SpawnShortTask(config);
    }

    /// <summary>
    /// Needs _boardEntity, which UpdateEveryFrame has checked before polling. Each limit is
    /// exclusive: with a daily limit of 3, a task may spawn at counts 0 to 2. The day, the session
    /// and the tasks open at the same time are limited separately.
    /// </summary>
    private bool CanSpawnShortTask(BalanceBoardTaskConfigModel config) =>
        CurrentGame.IsBoardShown
        && SceneState == SceneController.State.GAMEPLAY_ACTIVE
        && _boardEntity!.User.Level >= config.ShortTaskMinLevel
        && _boardEntity.BoardTask.DailyShortTaskCount < config.DailyShortTaskLimit
        && _boardEntity.BoardTask.ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Short) < config.ConcurrentShortTaskLimit
        && CurrentGame.Session.ShortTaskCount < config.SessionShortTaskLimit
        && !TutorialController.IsDailyChallengeStepActive();
}
