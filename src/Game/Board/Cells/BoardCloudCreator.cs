namespace RibbonRoom;

/// <summary>All cells that are unlocked at the same player level share one cloud.</summary>
public partial class BoardCloudCreator : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (e.IsEventBoard)
            return;
        var board = Node.GetComponentInParents<BoardController>()!;
        var lockedCells = board.Grid.Positions.Select(position => position.Cell.CellEntity).Where(cell => cell.IsLocked);
        var cellsByUnlockLevel = lockedCells.GroupBy(cell => cell.UnlockLevel);

        // The clouds are created from top to bottom, because a lower cloud must be drawn over the lower edge of the cloud above it.
        foreach (var cells in cellsByUnlockLevel.OrderBy(cells => cells.Max(cell => cell.BoardIndex.y)))
        {
            var cloud = ViewFactory.Create<BoardCloud>("BoardCloud", Node);
            cloud.Initialize(board, unlockLevel: cells.Key, [.. cells.Select(cell => cell.BoardIndex)]);
        }
    }
}
