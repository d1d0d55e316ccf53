namespace RibbonRoom;

/// <summary>An event whose points ride on board tasks. It supplies its state, economy and looks; the rules are given here.</summary>
public interface ITaskEventPointsHandler : IFeatureHandler, ITaskRewardFlightHandler
{
    EventState EventState { get; set; }

    /// <summary>Coin thresholds in rising order, each with the points of a task that pays up to that many coins.</summary>
    IEnumerable<KeyValuePair<int, int>>? PointsByMaxCoinReward { get; }

    /// <summary>An event that is about to start already pays once it has been started, or while its lesson runs.</summary>
    bool CanGrantPointsBeforeStart => false;

    /// <summary>Whether finished tasks pay at all.</summary>
    bool GrantsPointsForTasks => true;

    bool ShouldShowPointsOnTaskCards() => true;

    Sprite? GetPointsSprite();

    Node? GetPointsFlightTarget();

    void OnPointsLanded(RewardPiece piece);

    /// <summary>How the points burst out of the task.</summary>
    RewardBurst GetPointsBurst() => MasterController.Instance.GameConfig.TaskRecurringEventPointAnimationParameters;

    TaskRewardFlight? ITaskRewardFlightHandler.GetTaskRewardFlight(BoardTaskItem task)
    {
        int points = 0;
        task.FeatureExtraTaskInfo?.TryGetPoints(ID, out points);
        if (points <= 0 || EventState != EventState.Active)
            return null;
        return new(
            TaskRewardFlightOrder.RecurringEvent,
            points,
            GetPointsSprite(),
            GetPointsFlightTarget,
            OnPointsLanded,
            GetPointsBurst()
        );
    }

    void AddMissingPointsToTasks(List<BoardTaskItem>? tasks) => tasks?.ForEach(AddPointsToTaskIfMissing);

    void TryAddPointsToTimeLimitedTask(BoardTaskItem task, int point) => AddPointsToTimeLimitedTask(task, point);

    /// <summary>Points that a task already carries stay as they are.</summary>
    void AddPointsToTaskIfMissing(BoardTaskItem task)
    {
        int existingPoints = 0;
        task.FeatureExtraTaskInfo?.TryGetPoints(ID, out existingPoints);
        if (existingPoints <= 0 && CanAddPointsToTask(task))
            SetPointsOfTask(task, GetPointsOfTask(task));
    }

    void AddPointsToTimeLimitedTask(BoardTaskItem task, int point)
    {
        if (CanAddPointsToTask(task))
            SetPointsOfTask(task, point);
    }

    /// <summary>None on the weekdays on which events do not ride on the timed task.</summary>
    int GetPointsOfTimeLimitedTask()
    {
        var player = CurrentGame.Player;
        var config = CurrentGame.Balance.BalanceTimeLimitedTask;
        if (player == null || config == null)
            return 0;
        bool areEventsActiveToday = config.GetRewardRulesOfToday()?.IsEventActive == true;
        return areEventsActiveToday ? config.GetActiveEventPoints(player, ID) : 0;
    }

    int GetPointsOfTask(int boardTaskCoinReward)
    {
        int points = 0;
        foreach (var (threshold, value) in PointsByMaxCoinReward ?? [])
        {
            points = value;
            if (threshold >= boardTaskCoinReward)
                break;
        }
        return points;
    }

    sealed int GetPointsOfTask(BoardTaskItem task) =>
        task.BoardTaskType == BoardTaskType.TimeLimited ? GetPointsOfTimeLimitedTask() : GetPointsOfTask(task.CoinReward);

    bool CanAddPointsToTask(BoardTaskItem task) =>
        CurrentGame.ShownBoard is not { IsEventBoard: true }
        && (EventState == EventState.Active || (EventState == EventState.StartTime && CanGrantPointsBeforeStart))
        && GrantsPointsForTasks
        && GetPointsOfTask(task) > 0;

    private void SetPointsOfTask(BoardTaskItem task, int points)
    {
        var info = task.FeatureExtraTaskInfo ??= new();
        info.RemovePoints(ID);
        if (points > 0)
            info.AddPoints(ID, points);
    }
}
