/*
 * Chooses which spawner to tap for the open tasks, and moves a spawner that has no free cell
 * around it. TrySpawnItem ranks the tasks, finds a spawner for a missing item and leaves the
 * tapping to TryTapSpawner. It stores the chosen task in _overview.CurrentTasks, which puts that
 * task first in the next ranking. Both moves fall back on TryMakeRoomOnBoard when cells are short.
 */
namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const int MaxTapsInARow = 4;

    /// <summary>Taps a spawner for the open task with the fewest missing items.</summary>
    private bool TrySpawnItem()
    {
        var ownedItems = _overview.MovableItems.Select(item => item.ToItemInfo()).ToList();

        // Current tasks come first whatever their effort. Each missing goal counts at least 1, so
        // goals that lack 0 and 3 level-one items add up to an effort of 4.
        var tasksByEffort =
            from task in _overview.UncompletedTasks
            let missingItems = BoardOverview.GetMissingItems(task, ownedItems)
            let effort = missingItems.Sum(goal => Math.Max(1, BoardOverview.CountMissingLevelOneItems(goal, ownedItems)))
            orderby _overview.CurrentTasks.Contains(task) descending, effort
            select (Task: task, MissingItems: missingItems);
        foreach (var (task, missingItems) in tasksByEffort)
        foreach (var goal in missingItems)
        {
            var spawner = _overview.FindSpawnerToTapForItemSet(goal.SetID);
            if (spawner == null)
                continue;
            // Keeps the player on this task in the next turns, even if another one becomes
            // cheaper.
            _overview.CurrentTasks = [task];
            // Lacking 1 level-one item gives 2 taps, 3 give 3, and 9 give 4.
            return TryTapSpawner(spawner, Math.Clamp(BoardOverview.CountMissingLevelOneItems(goal, ownedItems), 2, MaxTapsInARow));
        }
        return false;
    }

    private bool TryTapSpawner(ItemController spawner, int maxTaps)
    {
        // Below 3 free cells, making room is the whole move. If nothing can be stored or sold, 1
        // or 2 free cells are still enough to tap.
        if (_overview.FreeCellCount < MinFreeCellCount && TryMakeRoomOnBoard())
            return true;
        if (_overview.FreeCellCount == 0)
            return false;
        SelectAndTapItem(spawner, maxTaps);
        return true;
    }

    /// <summary>If a spawner puts its items on the cells around it, and all of these are full, moves the spawner.</summary>
    private bool TryMoveCrowdedSpawner()
    {
        int CountFreeNeighbors(Coordinate cell) => Board.Grid.GetFreeNeighborCoordinatesDiagonalsLast(cell).Count;

        var crowdedSpawner = _overview.MovableItems.FirstOrDefault(item =>
            BoardOverview.SpawnsAutomatically(item) && CountFreeNeighbors(item.Entity.BoardIndex) == 0
        );
        if (crowdedSpawner == null)
            return false;
        var roomiestPosition = Board.Grid.GetFreePositions().MaxBy(position => CountFreeNeighbors(position.Coordinate));
        // A free cell whose neighbors are all full would leave the spawner just as crowded.
        if (roomiestPosition == null || CountFreeNeighbors(roomiestPosition.Coordinate) == 0)
            return TryMakeRoomOnBoard();
        if (TryCloseSpeechBubbleOverItem(crowdedSpawner))
        {
            var newCell = roomiestPosition.Coordinate;
            _pointer.Drag(_pointer.GetItemPosition(crowdedSpawner), _game.GetCellScreenPosition(newCell.x, newCell.y));
        }
        return true;
    }
}
