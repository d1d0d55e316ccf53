namespace RibbonRoom.Model;

/// <summary>A spawner that lets its items out by itself, into the free cells around it.</summary>
public class BoardItemAutoSpawner : BoardItemSpawnerData
{
    public bool ProcessItemSpawn(ItemController itemController, BoardController board)
    {
        var entity = itemController.ItemRuntimeData.ItemEntity;
        float capacity = entity.CurrentCapacity;
        bool isReady =
            (UseBigCapacity && entity.SpawnerState != SpawnerState.NO_CAPACITY) || capacity >= GetConfigAdaptor().GetSmallCapacity();
        if (!isReady || capacity <= 0)
            return false;

        int count = Math.Min(board.GetAvailableNeighborCellPositions(entity.BoardIndex).Count, (int)MathF.Ceiling(capacity));
        if (count < 1)
            return false;
        board.SpawnAround(itemController, this, count);
        return true;
    }
}
