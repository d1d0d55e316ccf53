/*
 * Places an item on the current board in a requested state. The entity gets its jelly, box and
 * bubble states before the item is spawned, while charge and capacity are set afterwards because
 * they need the placed controller or its data. The order of the state words does not matter, and
 * unknown words are ignored.
 */
namespace Workbench;

public partial class PlayedGame
{
    /// <summary>Lays an item on a cell, in place of what was there.</summary>
    /// <param name="item">A kind such as "11_2", then any of jelly, boxed, bubbled, charged, full, empty or charging.</param>
    public ItemController Put(string item, int x, int y)
    {
        var words = item.Split(' ');
        var kind = StringUtils.ParseSetIDAndLevelItemInfo(words[0]);
        var entity = ItemEntityFactory.GetFromExtra(kind, new Coordinate(x, y));
        (entity.IsJelly, entity.IsBoxed) = (words.Contains("jelly"), words.Contains("boxed"));
        if (words.Contains("bubbled"))
            entity.SetBubbleData(true, DateUtils.CurrentMillisecond() + 60_000, "random");
        // Clears the cell first, so that the new item does not share it with the old one.
        if (ItemAt(x, y) != null)
            Board.DestroyItem(entity.BoardIndex, false, true);
        var placed = Board.SpawnItem(Board.FindItemData(kind.SetID, kind.Level)!, entity, Coordinate.empty, isCapacityUpdated: false);
        Board.SetItemOnBoard(entity.BoardIndex, placed, skipCellCheck: true, saveBoard: true, onInitialize: true);
        EventBusRaiser.BoardItemStatusChange(true);
        if (words.Contains("charged"))
            placed.SkipChargingState(false, true, false);
        // The cast throws if "full" is requested for an item that is not a perishable spawner.
        if (words.Contains("full"))
            entity.CurrentCapacity = DezovRules.CapacityOf((BoardItemPerishableSpawner)placed.Data);
        // Runs after "full" has set the capacity, so that the bar shows the new value.
        if (placed.Data is BoardItemPerishableSpawner)
            placed.SetBarFillAmount((int)entity.CurrentCapacity);
        if (words.Contains("charging"))
            entity.SetChestState(placed, ChestState.CHARGING, (BoardItemChestSpawner)placed.Data);
        // Unlike "full" and "charging", "empty" is skipped for an item with other data.
        if (words.Contains("empty") && placed.Data is BoardItemSpawnerData spawner)
        {
            entity.CurrentCapacity = 0;
            entity.CalculateNextChargingTime(spawner);
            entity.SetSpawnerState(placed, spawner, SpawnerState.NO_CAPACITY);
        }
        return placed;
    }
}
