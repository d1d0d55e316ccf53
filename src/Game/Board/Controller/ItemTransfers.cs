namespace RibbonRoom;

/// <summary>
/// Shows items that move between the board and the inventory, the rewards area or the sell button. They have already moved in the save.
/// </summary>
public sealed class ItemTransfers(
    BoardSession session,
    BoardGrid grid,
    ItemPlacer placer,
    ItemViews itemViews,
    ItemMarks itemMarks,
    ItemSelection selection,
    SpawnerControl spawnerControl,
    BoardActionReports reports,
    BoardTutorial tutorial
)
{
    /// <summary>Shows an item that was moved to the board in the save.</summary>
    public void ShowItemFromOutside(ItemEntity entity, ItemOrigin origin, Node? sourceNode)
    {
        if (grid.GetBoardPosition(entity.BoardIndex) is not { Item: null } position || position.SavedPosition.Item != entity)
            return;
        placer.ShowSavedItem(position, origin, sourceNode);
        session.SavePlayerData();
    }

    public void ShowItemStoredInInventory(BoardEvents.AddItemToInventory e)
    {
        Log.RunAndLogErrors(() => reports.CountBoardActionInSession(CountedBoardAction.PutInBag));
        Log.RunAndLogErrors(tutorial.NotifyOfStoredItem);
        Log.RunAndLogErrors(() =>
            reports.ReportItemAction(
                ItemPointerInput.BoardActionType.Drag,
                e.Item.Entity.BoardIndex,
                BoardActionReports.InventoryNameForAnalytics,
                e.ItemData
            )
        );
        spawnerControl.UnblockAutoSpawners();
        placer.ShowItemRemoval(e.Item, isStoredInInventory: true);
    }

    public void CountSoldItem()
    {
        tutorial.NotifyOfSoldItem();
        reports.CountBoardActionInSession(CountedBoardAction.Remove);
    }

    /// <summary>Destroys an item that was sold. The sell button has already cleared its cell.</summary>
    public void RemoveSoldItem(ItemController item)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, IsStoredInInventory: false, IsSold: true));
        itemViews.DestroyView(item);
        // The selection is cleared, so that the next item on this cell is not selected automatically.
        if (selection.SelectedPosition is { Item: null })
            selection.ClearSelection();
        placer.SavePlayerDataAndRaiseItemRemovalFinished();
        itemMarks.HighlightDeliverableItems();
    }
}
