/*
 * Ties a coordinate to its saved cell and an optional item; a null Item means that nothing lies
 * there.
 */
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

    /// <summary>
    /// Needs Cell to be set, which the constructors without a cell leave null. Zeroing both fields
    /// clears the item recorded in the cell.
    /// </summary>
    public void RemoveItemAndItemUnderCloud()
    {
        Item = null;
        Cell.LockedItemLevel = Cell.LockedItemSetID = 0;
    }

    public override string ToString() =>
        $"MiniBoardPosition Index: {Index.x}_{Index.y} Cell: {Cell} " + (Item == null ? "" : $"Item: {Item} ");
}
