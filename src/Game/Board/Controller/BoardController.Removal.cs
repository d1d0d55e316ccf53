namespace RibbonRoom;

// The ways off the board. What is sold, served or poured in leaves the record first, and its object when it has flown away.
public partial class BoardController
{
    /// <param name="isStored">It goes into the bag.</param>
    public void DestroyItem(ItemController item, bool isStored = false)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, isStored, IsSold: false));
        DestroyItemAt(item.Entity.BoardIndex);
        HighlightDeliverableCells();
    }

    /// <param name="keepsSelection">Something else takes its place at once.</param>
    public void DestroyItemAt(Coordinate coordinate, bool keepsSelection = false)
    {
        if (GetPosition(coordinate) is { } position)
            ClearPosition(position, keepsSelection);
        SaveAfterRemoval();
    }

    public void ClearPosition(BoardPosition position, bool keepsSelection = false)
    {
        if (position.Item is { } item)
            ReturnItemToPool(item);
        position.Clear();
        if (keepsSelection || SelectedPosition != position)
            return;
        InfoAreaController?.SelectItemAndNotify(null);
        ClearSelection();
    }

    /// <summary>Ends a sale, whose cell the sell button has cleared already.</summary>
    public void DestroySoldItem(ItemController item)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, IsStoredInInventory: false, IsSold: true));
        ReturnItemToPool(item);
        // What lands there next was not chosen by anyone.
        if (SelectedPosition is { Item: null })
            ClearSelection();
        SaveAfterRemoval();
        HighlightDeliverableCells();
    }

    /// <summary>Takes all such items off at once, with nothing in return.</summary>
    public void DestroyItems(Func<ItemController, bool> shouldDestroy)
    {
        foreach (var item in Items.Where(shouldDestroy).ToList())
            DestroyItemAt(item.Entity.BoardIndex);
        HighlightDeliverableCells();
    }

    private void ReturnItemToPool(ItemController item)
    {
        _spawners.Remove(item);
        item.DestroyItem();
    }

    private void SaveAfterRemoval()
    {
        Save();
        EventBus<BoardEvents.ItemRemovalFinished>.Raise(new());
    }
}
