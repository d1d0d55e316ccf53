namespace Workbench;

public partial class PlayedGame
{
    /// <summary>Lays what the first open task wants on free cells of the board that is shown.</summary>
    public void Stock()
    {
        foreach (var goal in Board.BoardTask.ActiveTasks[0].GetGoals())
        {
            var cell = Board.GetAvailableCells()[0].BoardIndex;
            Put($"{goal.ItemSet}_{goal.ItemLevel}", cell.x, cell.y);
        }
    }
}
