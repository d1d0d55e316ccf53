namespace RibbonRoom.Board;

// The ways off the board. An item is two things: its object on a position, and its entity in the record.
public partial class BoardController
{
    public void DestroyItem(ItemController item, bool inventoryAdd, bool saveBoard)
    {
        EventBus<BoardEvent.BoardItemRemoved>.Raise(new(item, inventoryAdd, IsItemSell: false));
        DestroyItem(item.Entity.BoardIndex, saveBoard, resetInfo: true);
        ArrangeCells();
    }

    public void DestroyItem(Coordinate boardIndex, bool saveBoard, bool resetInfo)
    {
        DestroyItemSceneObject(boardIndex, resetInfo);
        DestroyItemEntity(boardIndex);
        FinishRemoval(saveBoard);
    }

    public void DestroyItemSceneObject(Coordinate boardIndex, bool resetInfo)
    {
        var position = GetPosition(boardIndex);
        if (position?.Item is { } item)
            Recycle(item, keepPosition: false);
        if (resetInfo && SelectedPosition == position)
            ClearSelectedPosition(resetInfo: true, itemDestroy: true);
    }

    public void DestroyItemEntity(Coordinate boardIndex) => SavedAt(boardIndex).Clear();

    public void DestroyItemEntitySave(Coordinate boardIndex)
    {
        DestroyItemEntity(boardIndex);
        Save();
    }

    /// <summary>Ends a sale, whose cell the sell button has cleared already.</summary>
    public void DestroyItemViaSell(ItemController item)
    {
        EventBus<BoardEvent.BoardItemRemoved>.Raise(new(item, InventoryAdd: false, IsItemSell: true));
        Recycle(item, keepPosition: true);
        // What lands there next was not chosen by anyone.
        if (SelectedPosition is { Item: null })
            ClearSelectedPosition(resetInfo: false, itemDestroy: false);
        FinishRemoval(saveBoard: true);
        ArrangeCells();
    }

    /// <summary>Takes all such items off at once, with nothing in return.</summary>
    public void Sweep(Func<ItemController, bool> goes)
    {
        foreach (var item in Items.Where(goes).ToList())
            DestroyItem(item.Entity.BoardIndex, saveBoard: false, resetInfo: true);
        ArrangeCells();
        Save();
    }

    private void Recycle(ItemController item, bool keepPosition)
    {
        _spawnerList.Remove(item);
        item.DestroyItem(keepPosition);
    }

    private void FinishRemoval(bool saveBoard)
    {
        if (saveBoard)
            Save();
        EventBus<BoardEvent.BoardItemRemoveFinished>.Raise(new());
    }
}
