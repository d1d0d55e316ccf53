namespace RibbonRoom;

/// <summary>One position of the shown board: its cell, its item and its saved state.</summary>
public sealed class MiniBoardPosition(MiniBoardPositionEntity saved, MiniBoardCellController cell)
{
    public MiniBoardPositionEntity SavedPosition { get; } = saved;
    public MiniBoardCellController Cell { get; } = cell;
    public MiniBoardItemController? Item { get; set; }

    public Coordinate Coordinate => SavedPosition.Index;
    public bool IsFree => Item == null && !SavedPosition.Cell.IsLocked;
}
