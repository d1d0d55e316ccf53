namespace RibbonRoom;

/// <summary>One place of the shown board: what stands there, and where that is saved.</summary>
public sealed class BoardPosition(BoardPositionEntity saved, CellController cell)
{
    public BoardPositionEntity Saved { get; } = saved;
    public CellController Cell { get; } = cell;
    public ItemController? Item { get; private set; }

    public Coordinate Index => Saved.Index;
    public bool IsFree => Item == null && !Saved.Cell.IsLocked;

    public void Put(ItemController item)
    {
        (Item, Saved.Item) = (item, item.Entity);
        item.Entity.BoardIndex = Index;
    }

    public void Clear()
    {
        Item = null;
        Saved.Clear();
    }
}
