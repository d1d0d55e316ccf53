namespace RibbonRoom;

// Removes items from the board. Items that are sold, delivered or used as a charge are first removed from the save and destroyed after the
// animation.
public partial class BoardController : IEventReceiver<BoardEvents.ItemSold>, IEventReceiver<BoardEvents.UndoItemSale>
{
    public void RemoveItem(ItemController item, bool isStoredInInventory = false)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, isStoredInInventory, IsSold: false));
        RemoveItemAt(item.Entity.BoardIndex);
        HighlightDeliverableItems();
    }

    /// <param name="keepsSelection">
    /// True if another item takes the place of the destroyed item immediately, so that the cell stays selected.
    /// </param>
    public void RemoveItemAt(Coordinate coordinate, bool keepsSelection = false)
    {
        if (GetBoardPosition(coordinate) is { } position)
            RemoveItemFromPosition(position, keepsSelection);
        SavePlayerDataAndRaiseItemRemovalFinished();
    }

    public void RemoveItemFromPosition(BoardPosition position, bool keepsSelection = false)
    {
        if (position.Item is { } item)
            ReturnItemToPool(item);
        position.ClearItem();
        if (keepsSelection || SelectedPosition != position)
            return;
        SelectedItemInfoController?.SelectItemAndRaiseEvent(null);
        ClearSelection();
    }

    /// <summary>Destroys all matching items without a reward.</summary>
    public void RemoveItemsWhere(Func<ItemController, bool> shouldDestroy)
    {
        foreach (var item in Items.Where(shouldDestroy).ToList())
            RemoveItemAt(item.Entity.BoardIndex);
        HighlightDeliverableItems();
    }

    public void OnEvent(BoardEvents.ItemSold e)
    {
        if (IsTutorialStepDone(TutorialStepId.StoreItem) && IsTutorialStepDone(TutorialStepId.OpenBag))
            NotifyTutorialThatStepIsDone(TutorialStepId.RemoveItem);
        CountBoardActionInSession(CountedBoardAction.Remove);
    }

    public void OnEvent(BoardEvents.UndoItemSale e) => AddItemToFreeCell(e.ItemEntity, ItemOrigin.FromBin, SellButtonController?.Node);

    /// <summary>Destroys an item that was sold. The sell button has already cleared its cell.</summary>
    public void RemoveSoldItem(ItemController item)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, IsStoredInInventory: false, IsSold: true));
        ReturnItemToPool(item);
        // The selection is cleared, so that the next item on this cell is not selected automatically.
        if (SelectedPosition is { Item: null })
            ClearSelection();
        SavePlayerDataAndRaiseItemRemovalFinished();
        HighlightDeliverableItems();
    }

    private void ReturnItemToPool(ItemController item)
    {
        _spawners.Remove(item);
        item.DestroyItem();
    }

    private void SavePlayerDataAndRaiseItemRemovalFinished()
    {
        SavePlayerData();
        EventBus<BoardEvents.ItemRemovalFinished>.Raise(new());
    }
}
