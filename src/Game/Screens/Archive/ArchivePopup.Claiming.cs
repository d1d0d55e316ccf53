namespace RibbonRoom;

public partial class ArchivePopup
{
    private void ArchiveItems(ArchiveTaskModel model)
    {
        if (ItemChains.GetArchiveReward(_itemLink.LinkID) is not { } reward)
            return;
        var leaving = RemoveItemsFromSave(model);
        EventBusRaiser.RaiseUpdateRewardsArea();
        EventBusRaiser.SaveAndRaiseInventoryUpdated();
        var gift = reward.GrantReward(_itemLink.GetReportName());
        ItemChains.MarkArchiveTaskRemoved(_itemLink.LinkID);
        EventBus<ReportEvents.ArchiveTaskCompleted>.Raise(new(_itemLink, _board.BoardEntity));
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(_taskIcon));
        EventBusRaiser.SaveBoard();
        FlyItemsToTaskIcon(leaving, _taskIcon!.WorldPosition, gift).FireAndForget();
    }

    /// <summary>Answers the items that still stand on the board; their views stay until they have flown.</summary>
    private List<ItemController> RemoveItemsFromSave(ArchiveTaskModel model)
    {
        var record = _board.BoardEntity;
        List<BoardPosition> leaving = [];
        // An order from the old days keeps what was gathered for it.
        var wanted = record.BoardTask.ActiveTasks.SelectMany(task => task.GetRequiredItems()).Select(item => item.SetID);
        foreach (var set in model.GetRemovedItemSetIds().Except(wanted).ToList())
        {
            leaving.AddRange(_board.Positions.Where(position => position.Item?.ItemRuntimeData?.ItemEntity?.SetID == set));
            record.RemoveAllItemsOfSet(set);
        }

        foreach (var position in model.GetRemainingSpawnerSetIds().SelectMany(set => ItemChains.RemoveSpareSpawners(_board.Positions, set)))
        {
            record.Positions.Find(saved => saved.Index == position.Coordinate)?.Clear();
            leaving.Add(position);
        }

        return [.. leaving.Select(position => position.Item).OfType<ItemController>().Distinct()];
    }

    // Outlives the popup, which closes at once.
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
