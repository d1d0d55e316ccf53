namespace RibbonRoom;

public sealed class MiniBoardCellController : CellControllerBase
{
    public void Initialize(BaseMiniBoardController board, CellEntity cellEntity)
    {
        Initialize(board, cellEntity, board.Handler.Content.Cells);
        ResetFrameSorting();
    }
}
