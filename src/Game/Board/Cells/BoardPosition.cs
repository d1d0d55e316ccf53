namespace RibbonRoom;

public sealed class BoardPosition(BoardPositionEntity saved, CellController cell)
{
    public BoardPositionEntity SavedPosition { get; } = saved;
    public CellController Cell { get; } = cell;
    public ItemController? Item { get; private set; }

    public Coordinate Coordinate => SavedPosition.Index;
    public bool IsFree => Item == null && !SavedPosition.Cell.IsLocked;

    public void SetItem(ItemController item)
    {
        Item = item;
        SavedPosition.Item = item.Entity;
        item.Entity.BoardIndex = Coordinate;
    }

    public void ClearItem()
    {
        Item = null;
        SavedPosition.RemoveItemAndItemUnderCloud();
    }
}
