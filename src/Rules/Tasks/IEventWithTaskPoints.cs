namespace RibbonRoom;

/// <summary>An event whose points the player gets for completing tasks.</summary>
public interface IEventWithTaskPoints : IFeatureHandler, IPlayerActionHandler
{
    RecurringEventState EventState { get; }

    /// <summary>
    /// The points that the event adds to a task, depending on the task's coin reward. Each key is the highest coin reward that gets these
    /// points, in ascending order.
    /// </summary>
    IEnumerable<KeyValuePair<int, int>>? EventPointsByCoinRewardLimit { get; }

    /// <summary>
    /// True if tasks already get points while the event is in the state <c>StartTime</c>: after the player has started the event, or during
    /// its tutorial.
    /// </summary>
    bool AddsPointsToTasksBeforeEventIsActive => false;

    bool GrantsPointsForTasks => true;

    /// <summary>Called when the player has completed a task with points of this event.</summary>
    void OnTaskWithPointsCompleted(CustomerTask task, int points);

    void IPlayerActionHandler.OnTaskCompleted(CompletedTask completed)
    {
        var canEarnPoints = EventState is RecurringEventState.StartTime or RecurringEventState.Active;
        if (!completed.CanGrantFeaturePoints || !canEarnPoints)
            return;
        if (completed.Task.FeatureExtraTaskInfo?.TryGetPointsOfFeature(ID, out var points) == true)
            OnTaskWithPointsCompleted(completed.Task, points);
    }

    void AddMissingPointsToTasks(List<CustomerTask>? tasks) => tasks?.ForEach(AddPointsToTaskIfMissing);

    /// <summary>Adds the event's points to the current tasks, and updates their cards.</summary>
    void ShowPointsOnTasks(List<CustomerTask>? tasks)
    {
        AddMissingPointsToTasks(tasks);
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
    }

    /// <summary>Removes the event's points from the current tasks, because the event has ended, and updates their cards.</summary>
    void RemovePointsFromTasks(List<CustomerTask>? tasks)
    {
        tasks?.ForEach(task => task.FeatureExtraTaskInfo?.RemovePoints(ID));
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
    }

    void AddPointsToTimeLimitedTaskIfAllowed(CustomerTask task, int points) => AddPointsToTimeLimitedTask(task, points);

    /// <summary>Adds the event's points to a task that has none yet.</summary>
    void AddPointsToTaskIfMissing(CustomerTask task)
    {
        int existingPoints = task.FeatureExtraTaskInfo?.GetPointsOfFeature(ID) ?? 0;
        if (existingPoints <= 0 && CanAddPointsToTask(task))
            AddPointsToTask(task);
    }

    sealed void AddPointsToTask(CustomerTask task) => SetPointsOfTask(task, GetEventPointsOfTask(task));

    void AddPointsToTimeLimitedTask(CustomerTask task, int points)
    {
        if (CanAddPointsToTask(task))
            SetPointsOfTask(task, points);
    }

    /// <summary>Returns 0 on weekdays on which timed tasks grant no event points.</summary>
    int GetPointsOfTimeLimitedTask()
    {
        var player = CurrentGame.Player;
        var config = CurrentGame.Balance.TimeLimitedTaskConfig;
        if (player == null || config == null)
            return 0;
        bool areEventsActiveToday = config.GetTodaysRewardRules()?.IsEventActive == true;
        return areEventsActiveToday ? config.GetEventPointsOfCurrentTask(player, ID) : 0;
    }

    int GetEventPointsOfTask(int coinReward)
    {
        int points = 0;
        foreach (var (threshold, value) in EventPointsByCoinRewardLimit ?? [])
        {
            points = value;
            if (threshold >= coinReward)
                break;
        }
        return points;
    }

    sealed int GetEventPointsOfTask(CustomerTask task) =>
        task.BoardTaskType == BoardTaskType.TimeLimited ? GetPointsOfTimeLimitedTask() : GetEventPointsOfTask(task.CoinReward);

    /// <summary>
    /// The tasks of an event board get no points. While it is shown, the tasks of the main board wait, too: they get their points when the
    /// player returns to them.
    /// </summary>
    bool CanAddPointsToTask(CustomerTask task) =>
        CurrentGame.View?.Board is not { IsEventBoard: true }
        && (
            EventState == RecurringEventState.Active
            || (EventState == RecurringEventState.StartTime && AddsPointsToTasksBeforeEventIsActive)
        )
        && GrantsPointsForTasks
        && GetEventPointsOfTask(task) > 0;

    private void SetPointsOfTask(CustomerTask task, int points)
    {
        var info = task.FeatureExtraTaskInfo ??= new();
        info.RemovePoints(ID);
        if (points > 0)
            info.AddPoints(ID, points);
    }
}
