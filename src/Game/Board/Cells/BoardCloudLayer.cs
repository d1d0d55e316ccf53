namespace RibbonRoom;

/// <summary>Hangs one cloud over the locked cells of each unlock level.</summary>
public partial class BoardCloudLayer : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (e.IsEventBoard)
            return;
        var board = Node.GetComponentInParents<BoardController>()!;
        var locked = board.Positions.Select(position => position.Cell.CellEntity).Where(cell => cell.IsLocked);

        // Lower clouds lie over the undersides of those above them.
        foreach (var region in locked.GroupBy(cell => cell.UnlockLevel).OrderBy(region => region.Max(cell => cell.BoardIndex.y)))
            Views.Create<BoardCloud>("BoardCloud", Node).Initialize(board, region.Key, [.. region.Select(cell => cell.BoardIndex)]);
    }
}
