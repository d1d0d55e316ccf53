namespace RibbonRoom;

/// <summary>One cell of a mini board.</summary>
public sealed class MiniBoardCellController : CellControllerBase
{
    public void Initialize(BaseMiniBoardController board, CellEntity cellEntity)
    {
        Initialize(board, cellEntity, board.Handler.Content.Cells);
        ResetFrameSorting();
    }
}
