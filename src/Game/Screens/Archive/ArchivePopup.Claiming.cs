namespace RibbonRoom;

public partial class ArchivePopup
{
    private void ArchiveItems(ArchiveTaskModel model)
    {
        if (ItemChains.GetArchiveReward(_itemLink.LinkID) is not { } reward)
            return;
        var removedItems = RemoveItemsFromSave(model);
        EventBusRaiser.RaiseUpdateRewardsArea();
        EventBusRaiser.SaveAndRaiseInventoryUpdated();
        var grantedRewards = reward.GrantReward(_itemLink.GetReportedArchiveTaskName());
        ItemChains.MarkArchiveTaskRemoved(_itemLink.LinkID);
        EventBus<ReportEvents.ArchiveTaskCompleted>.Raise(new(_itemLink, _board.BoardEntity));
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(_taskIcon));
        EventBusRaiser.SaveBoard();
        FlyItemsToTaskIcon(removedItems, _taskIcon!.WorldPosition, grantedRewards).FireAndForget();
    }

    /// <summary>
    /// Removes the archived items from the save and returns those on the board. Their views stay until they have flown to the task icon.
    /// </summary>
    private List<ItemController> RemoveItemsFromSave(ArchiveTaskModel model)
    {
        var save = _board.BoardEntity;
        List<BoardPosition> clearedPositions = [];
        // Items that an open task still requires are not archived.
        var requiredSetIds = save.BoardTask.ActiveTasks.SelectMany(task => task.GetRequiredItems()).Select(item => item.SetID);
        foreach (int setId in model.GetRemovedItemSetIds().Except(requiredSetIds).ToList())
        {
            clearedPositions.AddRange(_board.Positions.Where(position => position.Item?.ItemRuntimeData?.ItemEntity?.SetID == setId));
            save.RemoveAllItemsOfSet(setId);
        }
        foreach (int setId in model.GetRemainingSpawnerSetIds())
        {
            foreach (var position in ItemChains.RemoveSpareSpawners(_board.Positions, setId))
            {
                save.Positions.Find(saved => saved.Index == position.Coordinate)?.RemoveItemAndLockedItem();
                clearedPositions.Add(position);
            }
        }
        return [.. clearedPositions.Select(position => position.Item).OfType<ItemController>().Distinct()];
    }

    // The flight continues after the popup has closed.
    private async Task FlyItemsToTaskIcon(List<ItemController> items, Vector2 iconPosition, GrantedRewards grantedRewards)
    {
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

        ItemChains.MakeArchiveTasksReadyForRemoval();
        EventBus<BoardEvents.RemoveArchiveTask>.Raise(new(_itemLink.LinkID));
        EventBusRaiser.SaveBoard();
        grantedRewards.FlyToCounters();
    }
}
