namespace RibbonRoom;

public sealed class MiniBoardCellController : CellControllerBase
{
    public void Initialize(MiniBoardProgressionController board, BoardCellEntity cellEntity)
    {
        Initialize(board, cellEntity, board.Handler.Content.Cells);
        ResetSelectionFrameSorting();
    }
}
