/*
 * Exchanges outdated items for a reward after the player continues in the claim panel.
 * ExchangeItemsForReward changes the save first: inside one ChangeSaveOrRestore call the items are
 * removed, the reward is granted and the task is marked as completed. FlyItemsToTaskIcon then
 * animates the views of the removed items, so for a while the board shows items that have already
 * left the save. When the flights have ended, it makes completed tasks removable, asks for the
 * task icon to be removed and flies the reward to the counters.
 */
namespace RibbonRoom;

public partial class ArchiveItemsPopup
{
    private void ExchangeItemsForReward(ArchiveTask archiveTask)
    {
        // Without a reward for this version the method returns before anything is removed, and the
        // caller still closes the popup.
        if (ItemChains.ArchivedItemExchange.FindReward(_itemChainVersion.VersionId) is not { } reward)
            return;
        // The lambda hands back the removed views and the granted rewards because the flight needs
        // both after the save has changed.
        var (removedItems, grantedRewards) = CurrentGame.ChangeSaveOrRestore(() =>
        {
            var removed = RemoveItemsFromSave(archiveTask);
            CurrentGame.TaskStrip?.RewardsAreaController?.UpdateBeforeRewardsAreGranted();
            EventRaiser.SaveAndRaiseInventoryUpdated();
            var granted = reward.GrantReward(_itemChainVersion.GetArchiveTaskNameForAnalytics());
            MarkAndReportTaskCompleted();
            return (removed, granted);
        });
        CurrentGame.TaskStrip?.ScrollToEntry(_taskIcon);
        EventRaiser.RequestPlayerDataSave();
        // Not awaited, so that the caller can close the popup while the items are still flying.
        FlyItemsToTaskIcon(removedItems, _taskIcon!.WorldPosition, grantedRewards).FireAndForget();
    }

    private void MarkAndReportTaskCompleted()
    {
        ItemChains.ArchivedItemExchange.MarkTaskAsCompleted(_itemChainVersion.VersionId);
        EventBus<AnalyticsEvents.ArchiveTaskCompleted>.Raise(new(_itemChainVersion, _board.PlayerSave));
    }

    /// <summary>Removes the outdated items from the save and returns the views of those on the board.</summary>
    private List<ItemController> RemoveItemsFromSave(ArchiveTask archiveTask)
    {
        List<BoardPosition> clearedPositions = [];
        clearedPositions.AddRange(RemoveItemsOfArchivedSets(archiveTask));
        clearedPositions.AddRange(RemoveSurplusSpawners(archiveTask));
        // Positions without a view are dropped, and a view found at several positions is kept
        // once, so that it is flown and removed from the board a single time.
        return [.. clearedPositions.Select(position => position.Item).OfType<ItemController>().Distinct()];
    }

    private List<BoardPosition> RemoveItemsOfArchivedSets(ArchiveTask archiveTask)
    {
        var save = _board.PlayerSave;
        List<BoardPosition> clearedPositions = [];
        // Items that an open task still requires are not archived.
        var requiredSetIds = save.BoardTask.ActiveTasks.SelectMany(task => task.GetRequiredItems()).Select(item => item.SetID);
        // ToList settles the set ids before the loop changes the save, because requiredSetIds is a
        // lazy query over the active tasks. With sets 5, 6 and 7 to remove and an open task that
        // requires 6, the loop handles 5 and 7.
        foreach (int setId in archiveTask.GetItemSetIdsToRemove().Except(requiredSetIds).ToList())
        {
            // AddRange runs the query at once, so the positions are collected before the set
            // leaves the save.
            clearedPositions.AddRange(_board.Grid.Positions.Where(position => position.Item?.ItemRuntimeData?.ItemEntity?.SetID == setId));
            save.RemoveAllItemsOfSet(setId);
        }
        return clearedPositions;
    }

    private List<BoardPosition> RemoveSurplusSpawners(ArchiveTask archiveTask)
    {
        List<BoardPosition> clearedPositions = [];
        foreach (int setId in archiveTask.GetSpawnerSetIdsToKeep())
        {
            var itemsOnBoard = _board.Grid.Positions.Select(position => position.Item?.Entity).OfType<ItemEntity>();
            foreach (var spawner in new SpawnersToKeep(ItemChains).RemoveSurplusSpawnersAndGetThoseLeftOnBoard(itemsOnBoard, setId))
            {
                // Finds the grid position that holds the spawner. The entity must still be on the
                // grid, because the result is used without a null check.
                var position = _board.Grid.Positions.Find(position => position.Item?.Entity == spawner)!;
                // The saved position is matched by the grid coordinate. If there is no match the
                // save stays as it is, but the view still flies.
                _board.PlayerSave.Positions.Find(saved => saved.Index == position.Coordinate)?.RemoveItemAndItemUnderCloud();
                clearedPositions.Add(position);
            }
        }
        return clearedPositions;
    }

    // Flies the items to the task icon. The flight continues after the popup has closed.
    private async Task FlyItemsToTaskIcon(List<ItemController> items, Vector2 iconPosition, GrantedRewards grantedRewards)
    {
        using (InputBlocker.Block())
        {
            // The flights run at the same time. With no items WhenAll completes at once, and the
            // steps below still run.
            await Async.RunAndLogErrors(() =>
                Task.WhenAll(
                    items.Select(item =>
                        FlyItemToIconAnimation
                            .StartAnimation(item.Node, iconPosition)
                            .OnComplete(() => _board.Placer.RemoveItem(item))
                            .WaitForEnd(_board.DestroyToken)
                    )
                )
            );
        }

        // Runs after the flights, so that the icon stays in place as their target until they have
        // ended.
        ItemChains.ArchivedItemExchange.MarkCompletedTasksAsRemovable();
        EventBus<BoardEvents.RemoveArchiveTaskIcon>.Raise(new(_itemChainVersion.VersionId));
        EventRaiser.RequestPlayerDataSave();
        grantedRewards.FlyToCounters();
    }
}
