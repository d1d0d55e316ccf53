namespace RibbonRoom;

/// <summary>Shows and counts sold items, which have already left the save.</summary>
public sealed class ItemTransfers(
    ItemPlacer placer,
    ItemViews itemViews,
    ItemSelection selection,
    BoardActionReports reports,
    BoardTutorial tutorial
)
{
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
    }
}
