/*
 * Offers short extra tasks built from items on the board, timed around ads. CheckDynamicTaskSpawn
 * tests the timing, IsDynamicTaskValidToSpawn tests the game state and limits, and
 * SpawnDynamicTask then creates, saves and shows the task. LockSpawningDynamicTask blocks this
 * path while a served short task is still being finished.
 */
namespace RibbonRoom;

public partial class BoardTaskController
{
    private long _lastDynamicTaskDoneAt;

    public bool LockSpawningDynamicTask { get; private set; }

    /// <summary>Adds a short task made of items that the player already has.</summary>
    public void SpawnDynamicTask(BalanceBoardTaskConfigModel taskConfig)
    {
        // Checked here too, because this method is public and can be called without
        // CheckDynamicTaskSpawn.
        if (LockSpawningDynamicTask || _boardEntity == null || GetBoard() is not { } board)
            return;
        LogManager.Log("SpawnDynamicTask started");
        var picked = taskConfig.SelectTaskItems(board.Positions, _boardEntity.User.Level, out int coinReward);
        if (picked.Count == 0)
            return;
        // The last argument is the time from the last ad to the earliest next one, in
        // milliseconds, or 0 without an ad controller.
        var task = BoardTaskItem.GetDynamicBoardTaskItem(
            [.. picked.Select(item => new BoardTaskGoal(item.Key.SetID, item.Key.Level, item.Value))],
            coinReward,
            Ads is { } ads ? ads.InterstitialMinimumCanBeShownTimeMs - Live.Session.LastAdShownAt : 0
        );
        TaskServices.MarkGoalsSeen(task);
        _boardEntity.BoardTask.ActiveTasks.Add(task);
        // The daily count belongs to the board and the other to the session. Both are raised
        // before saving, and both are compared with their limits before the next task.
        _boardEntity.BoardTask.DailyDynamicTaskCount++;
        Live.Session.DynamicTaskCount++;
        EventBusRaiser.SaveBoard();
        ShowNewcomers();
        LogManager.Log("SpawnDynamicTask completed");
    }

    // Once an ordinary generated task is done, no more of them come in this run; one of their own begins the wait for the next.
    private void TimeShortTasks(BoardTaskItem served)
    {
        if (served.BoardTaskType == BoardTaskType.GemIndex)
            LockSpawningDynamicTask = true;
        else if (served.BoardTaskType == BoardTaskType.Dynamic)
            (_lastDynamicTaskDoneAt, LockSpawningDynamicTask) = (DateUtils.CurrentMillisecond(), false);
    }

    // Such tasks are offered only to players who see ads, while the next one would be allowed.
    private void CheckDynamicTaskSpawn()
    {
        // A LastAdShownAt of 0 means that no ad time is recorded yet, so no task is offered.
        if (
            LockSpawningDynamicTask
            || _eventEntity != null
            || Ads is not { } ads
            || Live.Session.LastAdShownAt == 0
            || Live.Balance.BalanceBoardTaskConfig is not { } config
        )
            return;
        long now = DateUtils.CurrentMillisecond();
        if (
            now - _lastDynamicTaskDoneAt >= config.DynamicTaskIntervalSeconds * 1000L
            && ads.InterstitialMinimumCanBeShownTimeMs <= now
            && IsDynamicTaskValidToSpawn(config)
        )
            SpawnDynamicTask(config);
    }

    /// <summary>
    /// The counts must be below their limits before the task is added: with a limit of 3, a count
    /// of 2 allows one more and 3 does not. A limit of 0 turns these tasks off.
    /// </summary>
    private bool IsDynamicTaskValidToSpawn(BalanceBoardTaskConfigModel config) =>
        Live.IsBoardShown
        && GameState == SceneController.State.GAMEPLAY_ACTIVE
        && _boardEntity!.User.Level >= config.DynamicTaskMinLevel
        && _boardEntity.BoardTask.DailyDynamicTaskCount < config.DailyDynamicTaskLimit
        && _boardEntity.BoardTask.ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Dynamic) < config.ConcurrentDynamicTaskLimit
        && Live.Session.DynamicTaskCount < config.SessionDynamicTaskLimit
        && !TutorialController.IsDailyChallengeTutorial();
}
