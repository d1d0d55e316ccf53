/*
 * Gives active tasks the event points they lack, feature by feature, and announces each addition.
 */
namespace RibbonRoom;

public partial class BoardController
{
    private const string MissingEventPointsWarning = "WARNING: Feature info is updated on backup system";

    private void AddMissingEventPointsToTasks() =>
        Features.NotifyFeatures<IEventWithTaskPoints>(nameof(AddMissingEventPointsToTasks), feature =>
        {
            foreach (var task in SavedTasks.ActiveTasks)
            {
                // A task that already has points from this feature is skipped, so a repeated run
                // does not add them twice.
                if (!feature.CanAddPointsToTask(task) || task.HasEventPoints(feature.ID))
                    continue;
                feature.AddPointsToTask(task);
                EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
                LogManager.LogWarning(MissingEventPointsWarning);
            }
        });
}
