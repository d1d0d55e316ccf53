namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const int MaxTapsInARow = 4;

    /// <summary>Contains the task that the player is working on, or nothing.</summary>
    private CustomerTask[] _currentTasks = [];

    private bool HasEnergy =>
        Board.EventEntity is { UseDefaultEnergy: false } boardWeek
            ? boardWeek.SpecialEnergy > 0
            : User.Energy > 0 || User.UnlimitedEnergyEntity.Active;

    private static ItemInfo GetItemWantedByMachine(ItemController machine) =>
        machine.ItemRuntimeData.ItemWantedByThisMachine?.ToItemInfo(machine.Entity.SetID) ?? default;

    private static int GetSpawnerSetId(int itemSetId) => CurrentGame.ItemChains.FindActiveChainVersionBySetId(itemSetId)?.SpawnerSetId ?? 0;

    private static bool CanSpawnItemSet(BoardItemData? spawner, int itemSetId) =>
        spawner
            ?.GetSpawnableItems()
            ?.Exists(entry => entry.Probability > 0 && entry.Item.SetID == ItemChainManager.GetSetIdBeforeArchiving(itemSetId)) == true;

    private static bool SpawnsMergeableItems(ItemController item) =>
        item.Data.GetSpawnableItems()!.Exists(entry => entry.Item is PlainBoardItem && !entry.Item.BelongsToSpawnerItemSet());

    private static bool SpawnsAutomatically(ItemController item) =>
        item.Data is AutoSpawnerBoardItem && !CurrentGame.Balance.ItemSetsConfigOfShownBoard.UseVariantItemDictionary;

    private bool CanSpawnItems(ItemController item) =>
        !SpawnsAutomatically(item)
        && item.Entity.CurrentCapacity >= 1
        && (HasEnergy || !item.NeedsEnergyToSpawn())
        && (item.Data is not RechargingSpawnerBoardItem || item.Entity.SpawnerState != SpawnerState.NO_CAPACITY);

    /// <summary>Taps a spawner for the open task with the fewest missing items.</summary>
    private bool TrySpawnItem()
    {
        var ownedItems = MovableItems.Select(item => item.ToItemInfo()).ToList();

        var tasksByEffort =
            from task in UncompletedTasks
            let missingItems = GetMissingItems(task, ownedItems)
            let effort = missingItems.Sum(goal => Math.Max(1, CountMissingLevelOneItems(goal, ownedItems)))
            orderby _currentTasks.Contains(task) descending, effort
            select (Task: task, MissingItems: missingItems);
        foreach (var (task, missingItems) in tasksByEffort)
        foreach (var goal in missingItems)
        {
            var spawner = FindSpawnerToTapForItemSet(goal.SetID);
            if (spawner == null)
                continue;
            _currentTasks = [task];
            return TryTapSpawner(spawner, (int)Math.Clamp(CountMissingLevelOneItems(goal, ownedItems), 2, MaxTapsInARow));
        }
        return false;
    }

    private static long CountMissingLevelOneItems(ItemInfo goal, List<ItemInfo> ownedItems)
    {
        var usableItems = ownedItems.Where(item => item.SetID == goal.SetID && item.Level <= goal.Level);
        return MergeRules.CountLevelOneItems(goal.Level) - usableItems.Sum(item => MergeRules.CountLevelOneItems(item.Level));
    }

    private bool TryTapSpawner(ItemController spawner, int maxTaps)
    {
        if (FreeCellCount < MinFreeCellCount && TryMakeRoomOnBoard())
            return true;
        if (FreeCellCount == 0)
            return false;
        SelectAndTapItem(spawner, maxTaps);
        return true;
    }

    /// <summary>If a spawner puts its items on the cells around it, and all of these are full, moves the spawner.</summary>
    private bool TryMoveCrowdedSpawner()
    {
        int CountFreeNeighbors(Coordinate cell) => Board.Grid.GetFreeNeighborCoordinatesDiagonalsLast(cell).Count;

        var crowdedSpawner = MovableItems.FirstOrDefault(item =>
            SpawnsAutomatically(item) && CountFreeNeighbors(item.Entity.BoardIndex) == 0
        );
        if (crowdedSpawner == null)
            return false;
        var roomiestPosition = Board.Grid.GetFreePositions().MaxBy(position => CountFreeNeighbors(position.Coordinate));
        if (roomiestPosition == null || CountFreeNeighbors(roomiestPosition.Coordinate) == 0)
            return TryMakeRoomOnBoard();
        if (TryCloseSpeechBubbleOverItem(crowdedSpawner))
        {
            var newCell = roomiestPosition.Coordinate;
            Drag(GetScreenPosition(crowdedSpawner), game.GetCellScreenPosition(newCell.x, newCell.y));
        }
        return true;
    }

    private static List<ItemInfo> GetMissingItems(CustomerTask task, List<ItemInfo> ownedItems)
    {
        var missingItems = GetRequiredItems(task).ToList();
        ownedItems.ForEach(item => missingItems.Remove(item));
        return missingItems;
    }

    /// <summary>
    /// Finds the spawner of this set. If it must first be merged or charged, finds the spawner of the items that are needed for this.
    /// </summary>
    private ItemController? FindSpawnerToTapForItemSet(int itemSetId)
    {
        var spawners = MovableItems
            .Where(item => item.Data.IsRechargingOrPerishableSpawner() && CanSpawnItemSet(item.Data, itemSetId))
            .ToList();
        if (spawners.Count > 0)
            return spawners.Where(CanSpawnItems).MaxBy(item => item.Entity.Level);
        int spawnerSet = GetSpawnerSetId(itemSetId);
        if (spawnerSet == 0 || spawnerSet == itemSetId)
            return null;
        var unfinishedSpawner = MovableItems.FirstOrDefault(item => item.Entity.SetID == spawnerSet);
        var itemSetToFinishSpawner = unfinishedSpawner?.Data switch
        {
            MachineBoardItem => GetItemWantedByMachine(unfinishedSpawner).SetID,
            ChargeableBoardItem chargeable => chargeable.ChargeSetID,
            _ => spawnerSet,
        };
        return FindSpawnerToTapForItemSet(itemSetToFinishSpawner);
    }
}
