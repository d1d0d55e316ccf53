namespace RibbonRoom;

/// <summary>An event whose points ride on board tasks. It supplies its state, economy and looks; the rules are given here.</summary>
public interface IEventPointsOnBoardTaskHandler : IFeatureHandler, ITaskRewardFlightHandler
{
    EventState EventState { get; set; }

    /// <summary>Coin thresholds in rising order, each with the points of a task that pays up to that many coins.</summary>
    IEnumerable<KeyValuePair<int, int>>? BoardTaskEventPointEconomy { get; }

    /// <summary>An event that is about to start already pays once it has been started, or while its lesson runs.</summary>
    bool IsStartedOrInTutorial => false;

    /// <summary>Whether finished tasks pay at all.</summary>
    bool ArePointsPaidByTasks => true;

    bool IsCurrencyShowOnBoardTask() => true;

    Sprite? GetBoardTaskEventSprite();

    Node? GetAnimationTarget();

    void PieceArrived(RewardPiece piece);

    /// <summary>How the points burst out of the task.</summary>
    RewardBurst GetBurst() => MasterController.Instance.GameConfig.TaskRecurringEventPointAnimationParameters;

    TaskRewardFlight? ITaskRewardFlightHandler.PlanTaskReward(BoardTaskItem task) =>
        EventState == EventState.Active && task.FeatureExtraTaskInfo?.TryGetTaskInfoItemPoint(ID, out int points) == true && points > 0
            ? new(TaskRewardPlace.RecurringEvent, points, GetBoardTaskEventSprite(), GetAnimationTarget, PieceArrived, GetBurst())
            : null;

    void TryAddEventPointsToActiveTasks(List<BoardTaskItem>? tasks) => tasks?.ForEach(AddEventPointsToActiveTasks);

    void TryAddEventPointsToActiveTimeTask(BoardTaskItem task, int point) => AddEventPointsToActiveTimeTask(task, point);

    /// <summary>Points that a task already carries stay as they are.</summary>
    void AddEventPointsToActiveTasks(BoardTaskItem boardTaskItem)
    {
        bool carriesPoints = boardTaskItem.FeatureExtraTaskInfo is { } info && info.TryGetTaskInfoItemPoint(ID, out int point) && point > 0;
        if (!carriesPoints && IsAddEventPointsToActiveTasks(boardTaskItem))
            ReplacePoints(boardTaskItem, GetBoardTaskEventPoint(boardTaskItem));
    }

    void AddEventPointsToActiveTimeTask(BoardTaskItem boardTaskItem, int point)
    {
        if (IsAddEventPointsToActiveTasks(boardTaskItem))
            ReplacePoints(boardTaskItem, point);
    }

    /// <summary>None on the weekdays on which events do not ride on the timed task.</summary>
    int GetTimeLimitedTaskEventPoint() =>
        CurrentGame.Player is { } board
        && CurrentGame.Balance.BalanceTimeLimitedTask is { } config
        && config.ReturnCurrentDayRewarding() is { IsEventActive: true }
            ? config.ReturnActiveEventPoint(board, ID)
            : 0;

    int GetBoardTaskEventPoint(int boardTaskCoinReward)
    {
        int points = 0;
        foreach (var (threshold, value) in BoardTaskEventPointEconomy ?? [])
        {
            points = value;
            if (threshold >= boardTaskCoinReward)
                break;
        }
        return points;
    }

    sealed int GetBoardTaskEventPoint(BoardTaskItem task) =>
        task.BoardTaskType == BoardTaskType.TimeLimited ? GetTimeLimitedTaskEventPoint() : GetBoardTaskEventPoint(task.CoinReward);

    bool IsAddEventPointsToActiveTasks(BoardTaskItem boardTaskItem) =>
        CurrentGame.ShownBoard is not { IsEventBoard: true }
        && (EventState == EventState.Active || (EventState == EventState.StartTime && IsStartedOrInTutorial))
        && ArePointsPaidByTasks
        && GetBoardTaskEventPoint(boardTaskItem) > 0;

    private void ReplacePoints(BoardTaskItem task, int points)
    {
        var info = task.FeatureExtraTaskInfo ??= new();
        info.RemoveExtraTaskItem(ID);
        if (points > 0)
            info.AddExtraItem(ID, points);
    }
}
