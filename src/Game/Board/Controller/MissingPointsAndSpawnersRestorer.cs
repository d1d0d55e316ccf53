/*
 * Repairs the main board's progress in two parts, both reached through Restore. Missing event
 * points are looked for on each call that passes the first check. The XP adjustment and the
 * spawner restoration run at most once per instance, guarded by _hasAdjustedXpAndRestoredSpawners.
 */
namespace RibbonRoom;

/// <summary>Restores missing XP, event points and spawners when the player opens or leaves the board screen.</summary>
public sealed class MissingPointsAndSpawnersRestorer(BoardSession session)
{
    private const string MissingEventPointsWarning = "WARNING: Feature info is updated on backup system";

    private bool _hasAdjustedXpAndRestoredSpawners;

    private void AddMissingEventPointsToTasks() =>
        session.Features.NotifyFeatures<IEventWithTaskPoints>(nameof(AddMissingEventPointsToTasks), feature =>
        {
            foreach (var task in session.SavedTasks.ActiveTasks)
            {
                // Tasks that already have points of this feature are skipped, so repeated calls do
                // not add them twice.
                if (!feature.CanAddPointsToTask(task) || task.HasEventPoints(feature.ID))
                    continue;
                feature.AddPointsToTask(task);
                EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
                LogManager.LogWarning(MissingEventPointsWarning);
            }
        });

    public void Restore()
    {
        if (session.IsEventBoard || !session.IsInitialized || !CurrentGame.IsBoardShown)
            return;
        AddMissingEventPointsToTasks();
        // A pending level-up only postpones this part: the flag stays false, and a later call
        // tries again.
        if (_hasAdjustedXpAndRestoredSpawners || session.User.IsLevelUpPending())
            return;
        // Set before the work starts, so an exception below does not lead to another attempt by
        // this instance.
        _hasAdjustedXpAndRestoredSpawners = true;
        GameRoot.Instance.BalanceGroupChange.AdjustXpToBalanceTestGroup(session.DesignedTasks, session.LevelTable, isScreenSwitch: true);
        RestoreMissingSpawners();
    }

    private void RestoreMissingSpawners()
    {
        var hasGrantedItems = new MissingSpawnerRestorer(
            session.PlayerSave,
            session.BoardData,
            CurrentGame.ItemChains
        ).RestoreMissingSpawners();
        if (hasGrantedItems)
            EventRaiser.RequestRewardsAreaUpdate();
        TutorialRewardOrder.ShowRewardForNextStep();
    }
}
