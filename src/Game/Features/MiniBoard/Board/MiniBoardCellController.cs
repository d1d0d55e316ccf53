namespace RibbonRoom;

public sealed class MiniBoardCellController : CellControllerBase
{
    public void Initialize(BaseMiniBoardController board, BoardCellEntity cellEntity)
    {
        Initialize(board, cellEntity, board.MiniBoardHandler.Content.Cells);
        ResetSelectionFrameSorting();
    }
}
