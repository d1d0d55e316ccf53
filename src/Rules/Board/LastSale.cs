namespace RibbonRoom;

/// <summary>Removes sold items from the save. The player can undo the last sale until the next action.</summary>
public sealed class LastSale
{
    private ItemEntity? _soldItem;

    public bool CanUndo => _soldItem != null;

    /// <summary>The cell from which the item was sold.</summary>
    public Coordinate? CellOfSoldItem => _soldItem?.BoardIndex;

    public void SellItem(BoardPositionEntity position)
    {
        _soldItem = position.Item;
        position.RemoveItemAndItemUnderCloud();
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Puts the sold item back on the board.</summary>
    public ItemEntity Undo(BoardPositionEntity freePosition)
    {
        var item = _soldItem!;
        BoardPositionEntity.SetItems((freePosition, item));
        EventRaiser.RequestPlayerDataSave();
        EndUndoPeriod();
        return item;
    }

    public void EndUndoPeriod()
    {
        if (!CanUndo)
            return;
        _soldItem = null;
        EventBus<BoardEvents.UndoPeriodEnded>.Raise(new());
    }
}
