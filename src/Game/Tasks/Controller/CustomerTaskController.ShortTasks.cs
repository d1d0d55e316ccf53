/*
 * Creates short tasks from items on the board and decides when one may appear. AddShortTaskIfDue
 * checks the block, the ad timing and the interval, then CanAddShortTask checks the game state and
 * limits, and only then does AddShortTaskForItemsOnBoard build and store the task. That last
 * method checks no limits itself, so a direct call skips them. BlockOrAllowShortTasks sets the
 * block and the completion time that these checks read.
 */
namespace RibbonRoom;

public partial class CustomerTaskController
{
    private long _lastShortTaskCompletedMs;

    public bool AreShortTasksBlocked { get; private set; }

    /// <summary>Adds a short task, which requires only items that are already on the board.</summary>
    public void AddShortTaskForItemsOnBoard(BoardTasksConfig taskConfig)
    {
        var board = GetBoardController();
        if (AreShortTasksBlocked || _board == null || board == null)
            return;
        LogManager.Log("SpawnDynamicTask started");
        // Empty positions yield null here, which OfType drops below, so only items in unlocked
        // cells can become goals.
        var accessibleItems = board
            .Grid.Positions.Where(position => !position.Cell.CellEntity.IsLocked)
            .Select(position => position.Item?.Entity);
        var countsByItem = taskConfig.PickFewItemsForShortTask(accessibleItems.OfType<ItemEntity>(), _board.User.Level, out int coinReward);
        // Leaves before any counter, task list or save is touched, so a failed pick uses up none
        // of the limits.
        if (countsByItem.Count == 0)
            return;
        List<TaskGoal> goals = [.. countsByItem.Select(item => new TaskGoal(item.Key.SetID, item.Key.Level, item.Value))];
        long intervalMs = AdController is { } ads
            ? ads.InterstitialRules.NextInterstitialTimeMs - CurrentGame.ProgramSession.LastAdShownAt
            : 0;
        var task = CustomerTask.CreateShortTask(goals, coinReward, intervalMs);
        FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        // Must precede ShowNewCustomers, which looks for cardless tasks in this list. If cards
        // can't be added at that moment, the task stays here and a later call can still find it.
        _board.SavedTasks.ActiveTasks.Add(task);
        _board.SavedTasks.DailyShortTaskCount++;
        CurrentGame.ProgramSession.AddedShortTaskCount++;
        EventRaiser.RequestPlayerDataSave();
        ShowNewCustomers();
        LogManager.Log("SpawnDynamicTask completed");
    }

    // Completing a generated task blocks short tasks until the game restarts. Completing a short task unblocks them, and starts the
    // interval until the next one.
    private void BlockOrAllowShortTasks(CustomerTask completedTask)
    {
        if (completedTask.BoardTaskType == BoardTaskType.GemIndex)
            AreShortTasksBlocked = true;
        else if (completedTask.BoardTaskType == BoardTaskType.Short)
        {
            AreShortTasksBlocked = false;
            _lastShortTaskCompletedMs = DateUtils.GetCurrentUnixMilliseconds();
        }
    }

    // Players who have seen no ad in this program session get no short tasks.
    private void AddShortTaskIfDue()
    {
        if (AreShortTasksBlocked || _board!.IsEventBoard)
            return;
        bool hasPlayerSeenAd = CurrentGame.ProgramSession.LastAdShownAt != 0;
        if (AdController is not { } ads || !hasPlayerSeenAd)
            return;
        var config = CurrentGame.Balance.BoardTasksConfig;
        if (config == null)
            return;
        long now = DateUtils.GetCurrentUnixMilliseconds();
        // Until a short task is completed the stored time is 0, so the interval counts as over.
        // With 90 seconds configured, 89,999 ms is too early and 90,000 ms is enough.
        bool isIntervalOver = now - _lastShortTaskCompletedMs >= config.ShortTaskIntervalSeconds * 1000L;
        bool canAdFollowTask = ads.InterstitialRules.NextInterstitialTimeMs <= now;
        if (isIntervalOver && canAdFollowTask && CanAddShortTask(config))
            AddShortTaskForItemsOnBoard(config);
    }

    /// <summary>
    /// The limits are exclusive: with a daily limit of 3, a count of 2 passes and 3 fails, so a
    /// limit of 0 permits none.
    /// </summary>
    private bool CanAddShortTask(BoardTasksConfig config) =>
        CurrentGame.IsBoardShown
        && SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE
        && _board!.User.Level >= config.ShortTaskMinLevel
        && _board.SavedTasks.DailyShortTaskCount < config.DailyShortTaskLimit
        && _board.SavedTasks.ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Short) < config.ConcurrentShortTaskLimit
        && CurrentGame.ProgramSession.AddedShortTaskCount < config.SessionShortTaskLimit
        && !TutorialController.IsDailyChallengeStepActive();
}
