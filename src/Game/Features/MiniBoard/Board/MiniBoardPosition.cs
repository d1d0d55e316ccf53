namespace RibbonRoom;

/// <summary>One place of the room in view: what stands there, and where that is saved.</summary>
public sealed class MiniBoardPosition(MiniBoardPositionEntity saved, MiniBoardCellController cell)
{
    public MiniBoardPositionEntity Saved { get; } = saved;
    public MiniBoardCellController Cell { get; } = cell;
    public MiniBoardItemController? Item { get; set; }

    public Coordinate Index => Saved.Index;
    public bool IsFree => Item == null && !Saved.Cell.IsLocked;
}
