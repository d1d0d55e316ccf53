namespace RibbonRoom;

/// <summary>One place of the shown board, with the components that stand there.</summary>
public partial class BoardPosition
{
    public Coordinate Index;
    public CellController Cell = null!;
    public ItemController? Item;

    public BoardPosition() { }

    public BoardPosition(Coordinate index) => Index = index;

    public void Clear()
    {
        Item = null;
        Cell.CellEntity.LockedItemLevel = Cell.CellEntity.LockedItemSetID = 0;
    }
}
