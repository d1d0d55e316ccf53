namespace RibbonRoom;

public sealed class BoardPosition(BoardPositionEntity saved, CellController cell)
{
    public BoardPositionEntity SavedPosition { get; } = saved;
    public CellController Cell { get; } = cell;

    /// <summary>The view of the item. For example, a sold item has already left the save while its view still disappears.</summary>
    public ItemController? Item { get; private set; }

    public Coordinate Coordinate => SavedPosition.Index;
    public bool IsFree => Item == null && SavedPosition is { Item: null, Cell.IsLocked: false };

    /// <summary>Sets the view of the item that is saved on this position.</summary>
    public void SetItemView(ItemController item) => Item = item;

    /// <summary>Removes the view, but not the saved item.</summary>
    public void ClearItemView() => Item = null;
}
