namespace RibbonRoom;

// Removes items from the board. An item first leaves the save. If it is sold, delivered or used as a charge, its view is destroyed after an
// animation.
public partial class BoardController : IEventReceiver<BoardEvents.ItemSold>, IEventReceiver<BoardEvents.UndoItemSale>
{
    public void RemoveItem(ItemController item)
    {
        item.GetBoardPosition().SavedPosition.RemoveItemAndItemUnderCloud();
        ShowItemRemoval(item);
    }

    /// <summary>Removes the view of an item that has left the save. Another item may already be saved on its position.</summary>
    private void ShowItemRemoval(ItemController item, bool isStoredInInventory = false)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, isStoredInInventory, IsSold: false));
        RemoveItemView(item.GetBoardPosition());
        FollowUp.Run(HighlightDeliverableItems);
    }

    public void RemoveItemAt(Coordinate coordinate)
    {
        if (GetBoardPosition(coordinate) is not { } position)
            return;
        position.SavedPosition.RemoveItemAndItemUnderCloud();
        RemoveItemView(position);
    }

    /// <inheritdoc cref="DestroyItemView"/>
    private void RemoveItemView(BoardPosition position)
    {
        FollowUp.Run(() => DestroyItemView(position));
        SavePlayerDataAndRaiseItemRemovalFinished();
    }

    /// <summary>Destroys the view of an item that has left the save. Another item may already be saved on the same position.</summary>
    /// <param name="keepsSelection">
    /// True if another item takes the place of the destroyed item immediately, so that the cell stays selected.
    /// </param>
    public void DestroyItemView(BoardPosition position, bool keepsSelection = false)
    {
        if (position.Item is { } item)
            ReturnItemToPool(item);
        if (keepsSelection || SelectedPosition != position)
            return;
        SelectedItemInfoController?.SelectItemAndRaiseEvent(null);
        ClearSelection();
    }

    /// <summary>Destroys all matching items without a reward.</summary>
    public void RemoveItemsOfSet(int itemSetId) => RemoveItemsWhere(item => item.Entity.SetID == itemSetId);

    public void RemoveItemsWhere(Func<ItemController, bool> shouldDestroy)
    {
        foreach (var item in Items.Where(shouldDestroy).ToList())
            RemoveItemAt(item.Entity.BoardIndex);
        HighlightDeliverableItems();
    }

    public void OnEvent(BoardEvents.ItemSold e) => CountSoldItem();

    private void CountSoldItem()
    {
        if (IsTutorialStepDone(TutorialStepId.StoreItem) && IsTutorialStepDone(TutorialStepId.OpenBag))
            NotifyTutorialThatStepIsDone(TutorialStepId.RemoveItem);
        CountBoardActionInSession(CountedBoardAction.Remove);
    }

    public void OnEvent(BoardEvents.UndoItemSale e) => ShowItemFromOutside(e.ItemEntity, ItemOrigin.FromBin, SellButtonController?.Node);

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
        if (item.GetBoardPosition() is { } position && position.Item == item)
            position.ClearItemView();
        try
        {
            item.DestroyItem();
        }
        catch (Exception failure)
        {
            // A view that cannot be reset must not be used for another item.
            LogManager.LogFailedAction("An item cannot be returned to the pool", failure);
            item.Node.Destroy();
        }
    }

    private void SavePlayerDataAndRaiseItemRemovalFinished()
    {
        SavePlayerData();
        EventBus<BoardEvents.ItemRemovalFinished>.Raise(new());
    }
}
