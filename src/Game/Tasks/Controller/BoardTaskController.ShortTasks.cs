namespace RibbonRoom;

public partial class BoardTaskController
{
    private long _lastShortTaskDoneAt;

    public bool LockSpawningShortTask { get; private set; }

    /// <summary>Adds a short task made of items that the player already has.</summary>
    public void SpawnShortTask(BalanceBoardTaskConfigModel taskConfig)
    {
        if (LockSpawningShortTask || _boardEntity == null || GetBoard() is not { } board)
            return;
        LogManager.Log("SpawnDynamicTask started");
        var picked = taskConfig.SelectTaskItems(board.Positions, _boardEntity.User.Level, out int coinReward);
        if (picked.Count == 0)
            return;
        var task = BoardTaskItem.CreateShort(
            [.. picked.Select(item => new BoardTaskGoal(item.Key.SetID, item.Key.Level, item.Value))],
            coinReward,
            Ads is { } ads ? ads.InterstitialMinimumCanBeShownTimeMs - CurrentGame.Session.LastAdShownAt : 0
        );
        TaskServices.MarkGoalsSeen(task);
        _boardEntity.BoardTask.ActiveTasks.Add(task);
        _boardEntity.BoardTask.DailyShortTaskCount++;
        CurrentGame.Session.ShortTaskCount++;
        EventBusRaiser.SaveBoard();
        ShowNewcomers();
        LogManager.Log("SpawnDynamicTask completed");
    }

    // Once an ordinary generated task is done, no more of them come in this run; one of their own begins the wait for the next.
    private void TimeShortTasks(BoardTaskItem served)
    {
        if (served.BoardTaskType == BoardTaskType.GemIndex)
            LockSpawningShortTask = true;
        else if (served.BoardTaskType == BoardTaskType.Short)
            (_lastShortTaskDoneAt, LockSpawningShortTask) = (DateUtils.CurrentMillisecond(), false);
    }

    // Such tasks are offered only to players who see ads, while the next one would be allowed.
    private void CheckShortTaskSpawn()
    {
        if (
            LockSpawningShortTask
            || _eventEntity != null
            || Ads is not { } ads
            || CurrentGame.Session.LastAdShownAt == 0
            || CurrentGame.Balance.BalanceBoardTaskConfig is not { } config
        )
            return;
        long now = DateUtils.CurrentMillisecond();
        if (
            now - _lastShortTaskDoneAt >= config.ShortTaskIntervalSeconds * 1000L
            && ads.InterstitialMinimumCanBeShownTimeMs <= now
            && IsShortTaskValidToSpawn(config)
        )
            SpawnShortTask(config);
    }

    private bool IsShortTaskValidToSpawn(BalanceBoardTaskConfigModel config) =>
        CurrentGame.IsBoardShown
        && GameState == SceneController.State.GAMEPLAY_ACTIVE
        && _boardEntity!.User.Level >= config.ShortTaskMinLevel
        && _boardEntity.BoardTask.DailyShortTaskCount < config.DailyShortTaskLimit
        && _boardEntity.BoardTask.ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Short) < config.ConcurrentShortTaskLimit
        && CurrentGame.Session.ShortTaskCount < config.SessionShortTaskLimit
        && !TutorialController.IsDailyChallengeTutorial();
}
