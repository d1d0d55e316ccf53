/*
 * Carries out the exchange that ArchivePopup offers when it was opened with a model. ArchiveItems
 * removes the items from the save, grants the reward, marks the task and requests a save, all
 * before anything moves on the screen. The views of the removed items then fly to the task icon
 * while the popup closes. After the flights the task icon is removed and the reward flies to its
 * counters.
 */
namespace RibbonRoom;

public partial class ArchivePopup
{
    private void ArchiveItems(ItemsToArchive model)
    {
        // Checked before the first change, so that items are not taken when there is no reward to
        // give for them.
        if (ItemChains.GetArchiveReward(_itemChainLink.LinkID) is not { } reward)
            return;
        var removedItems = RemoveItemsFromSave(model);
        EventBusRaiser.RaiseUpdateRewardsArea();
        EventBusRaiser.SaveAndRaiseInventoryUpdated();
        var grantedRewards = reward.GrantReward(_itemChainLink.GetReportedArchiveTaskName());
        ItemChains.MarkArchiveTaskRemoved(_itemChainLink.LinkID);
        EventBus<AnalyticsEvents.ArchiveTaskCompleted>.Raise(new(_itemChainLink, _board.BoardEntity));
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(_taskIcon));
        EventBusRaiser.SavePlayerData();
        // _taskIcon must be set here, which holds when Open was given the icon together with the
        // model. The position is read now and passed on as a plain vector, so the flight does not
        // need the icon itself.
        FlyItemsToTaskIcon(removedItems, _taskIcon!.WorldPosition, grantedRewards).FireAndForget();
    }

    /// <summary>
    /// Removes the outdated items from the save and returns the views of those on the board. The views stay until they have flown to the
    /// task icon.
    /// </summary>
    private List<ItemController> RemoveItemsFromSave(ItemsToArchive model)
    {
        var save = _board.BoardEntity;
        List<BoardPosition> clearedPositions = [];
        // Items that an open task still requires are not archived.
        var requiredSetIds = save.BoardTask.ActiveTasks.SelectMany(task => task.GetRequiredItems()).Select(item => item.SetID);
        // Except also drops duplicate set ids, and ToList completes the lazy query over the open
        // tasks before the save is changed.
        foreach (int setId in model.GetItemSetIdsToRemove().Except(requiredSetIds).ToList())
        {
            clearedPositions.AddRange(_board.Positions.Where(position => position.Item?.ItemRuntimeData?.ItemEntity?.SetID == setId));
            save.RemoveAllItemsOfSet(setId);
        }
        // Handles spawners whose set is not removed as a whole. The manager picks the positions to
        // clear, and each is then cleared in the save and added to the views that fly.
        foreach (int setId in model.GetSpawnerSetIdsToKeep())
        {
            foreach (var position in ItemChains.RemoveUnneededSpawners(_board.Positions, setId))
            {
                save.Positions.Find(saved => saved.Index == position.Coordinate)?.RemoveItemAndItemUnderCloud();
                clearedPositions.Add(position);
            }
        }
        // Distinct keeps a view that was collected twice from being animated and destroyed twice.
        return [.. clearedPositions.Select(position => position.Item).OfType<ItemController>().Distinct()];
    }

    // The flight continues after the popup has closed.
    private async Task FlyItemsToTaskIcon(List<ItemController> items, Vector2 iconPosition, GrantedRewards grantedRewards)
    {
        // Input is released as soon as the flights end, before the icon is removed and the reward
        // flies.
        using (ScreenInput.Block())
        {
            await Task.WhenAll(
                items.Select(item =>
                    FlyItemToIconLoop
                        .StartAnimation(item.Node, iconPosition)
                        .OnComplete(() => _board.DestroyItem(item))
                        .WaitForEnd(_board.DestroyToken)
                )
            );
        }

        // Follows the flights, so that the icon they fly to is not removed under them.
        ItemChains.MakeArchiveTasksReadyForRemoval();
        EventBus<BoardEvents.RemoveArchiveTask>.Raise(new(_itemChainLink.LinkID));
        EventBusRaiser.SavePlayerData();
        grantedRewards.FlyToCounters();
    }
}
