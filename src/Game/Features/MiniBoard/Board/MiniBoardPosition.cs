namespace RibbonRoom;

public sealed class MiniBoardPosition(MiniBoardPositionEntity saved, MiniBoardCellController cell)
{
    public MiniBoardPositionEntity SavedPosition { get; } = saved;
    public MiniBoardCellController Cell { get; } = cell;
    public MiniBoardItemController? Item { get; set; }

    public Coordinate Coordinate => SavedPosition.Index;
}
