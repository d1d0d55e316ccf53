namespace RibbonRoom;

/// <summary>One place of the room in view: what stands there, and where that is saved.</summary>
public sealed class MiniBoardPosition(MiniBoardPositionEntity saved, MiniBoardCellController cell)
{
    public MiniBoardPositionEntity SavedPosition { get; } = saved;
    public MiniBoardCellController Cell { get; } = cell;
    public MiniBoardItemController? Item { get; set; }

    public Coordinate Index => SavedPosition.Index;
    public bool IsFree => Item == null && !SavedPosition.Cell.IsLocked;
}
