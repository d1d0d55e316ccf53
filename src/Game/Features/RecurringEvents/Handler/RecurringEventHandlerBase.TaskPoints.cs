/*
 * Adds the event's points to the active tasks and removes them again, for events that implement
 * IEventWithTaskPoints, and then raises TaskRewardsChanged.
 */
namespace RibbonRoom;

public abstract partial class RecurringEventHandlerBase
{
    public IEnumerable<KeyValuePair<int, int>> EventPointsByCoinRewardLimit => Config.BoardTaskEventPointEconomy;

    private void AddEventPointsToTaskRewards()
    {
        if (this is not IEventWithTaskPoints handler)
            return;
        handler.AddMissingPointsToTasks(playerSave.BoardTask.ActiveTasks);
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
    }

    private void RemoveEventPointsFromTaskRewards()
    {
        if (this is not IEventWithTaskPoints)
            return;
        // Points are removed by this event's ID, and tasks without extra info are skipped.
        playerSave.BoardTask.ActiveTasks?.ForEach(task => task.FeatureExtraTaskInfo?.RemovePoints(ID));
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
    }
}
