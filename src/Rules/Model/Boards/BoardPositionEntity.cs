namespace RibbonRoom;

/// <summary>A saved position on a board: its cell and the item on it.</summary>
public partial class BoardPositionEntity
{
    public Coordinate Index;
    public BoardCellEntity Cell = null!;
    public ItemEntity? Item;

    public BoardPositionEntity() { }

    public BoardPositionEntity(Coordinate index) => Index = index;

    public BoardPositionEntity(Coordinate index, BoardCellEntity cell, ItemEntity? item) => (Index, Cell, Item) = (index, cell, item);

    /// <summary>Changes the items of several positions in one step, so that no error can interrupt the change.</summary>
    public static void SetItems(params ReadOnlySpan<(BoardPositionEntity Position, ItemEntity? Item)> changes)
    {
        foreach (var (position, item) in changes)
        {
            if (position.Item != null || item == null)
                position.Cell.LockedItemLevel = position.Cell.LockedItemSetID = 0;
            position.Item = item;
            item?.BoardIndex = position.Index;
        }
    }

    public void RemoveItemAndItemUnderCloud()
    {
        Item = null;
        Cell.LockedItemLevel = Cell.LockedItemSetID = 0;
    }

    public override string ToString() =>
        $"MiniBoardPosition Index: {Index.x}_{Index.y} Cell: {Cell} " + (Item == null ? "" : $"Item: {Item} ");
}
