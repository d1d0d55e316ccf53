namespace RibbonRoom;

/// <summary>Creates the views of the board's items, and returns them to their pool.</summary>
public sealed class ItemViews(BoardGrid grid, BoardController board)
{
    public ItemController CreateView(BoardItemData data, ItemEntity entity)
    {
        var item = board.ObjectPool.TakeViewCopy(ObjectPoolKeys.ItemPoolKey)!.GetComponent<ItemController>()!;
        item.Node.SetParent(board.BoardItemsParent, keepWorldTransform: false);
        item.Node.Position = grid.GetLocalPosition(entity.BoardIndex);
        item.SetScale(0);
        try
        {
            item.Initialize(board, data, entity);
        }
        catch (Exception failure)
        {
            // If the initialization fails, only the item's picture is shown. Otherwise, an item that was just merged would be lost.
            Log.Exception(failure);
            item.InitializeAsPictureOnly(board, data, entity);
        }
        return item;
    }

    public void DestroyView(ItemController item)
    {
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
}
