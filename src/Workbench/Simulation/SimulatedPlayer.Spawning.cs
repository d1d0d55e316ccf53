namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const int MaxTapsInARow = 4;

    /// <summary>The task being worked on, if any.</summary>
    private BoardTaskItem[] _currentTasks = [];

    private bool HasEnergy =>
        Board.EventEntity is { UseDefaultEnergy: false } boardWeek
            ? boardWeek.SpecialEnergy > 0
            : User.Energy > 0 || User.UnlimitedEnergyEntity.Active;

    private static ItemInfo GetCurrentGoal(ItemController machine) =>
        machine.ItemRuntimeData.CurrentGoal?.ToItemInfo(machine.Entity.SetID) ?? default;

    private static int GetSpawnerSetId(int setId) => CurrentGame.ItemChains.FindActiveLinkBySetID(setId)?.SpawnerSetId ?? 0;

    private static bool CanSpawnSet(BoardItemData? spawner, int setId) =>
        spawner
            ?.GetSpawnedItems()
            ?.Exists(entry => entry.Probability > 0 && entry.itemData.SetID == ItemChainManager.GetSetIDFromArchivedID(setId)) == true;

    private static bool SpawnsMergeItems(ItemController item) =>
        item.Data.GetSpawnedItems()!.Exists(entry => entry.itemData is BoardItemPlain && !entry.itemData.IsPartOfSpawnerSet());

    private static bool SpawnsAutomatically(ItemController item) =>
        item.Data is BoardItemAutoSpawner && !CurrentGame.Balance.BalanceItemSetConfig.UseVariantItemDictionary;

    private bool CanSpawn(ItemController item) =>
        !SpawnsAutomatically(item)
        && item.Entity.CurrentCapacity >= 1
        && (HasEnergy || !item.UsesEnergy())
        && (item.Data is not BoardItemSpawnerData || item.Entity.SpawnerState != SpawnerState.NO_CAPACITY);

    /// <summary>Works towards the task that lacks least, among those that a spawner can help with now.</summary>
    private bool TrySpawn()
    {
        var held = MovableItems.Select(item => item.ToItemInfo()).ToList();
        long Lack(ItemInfo goal) =>
            MergeCalculator.GetLevelOneItemCount(goal.Level)
            - held.Where(item => item.SetID == goal.SetID && item.Level <= goal.Level)
                .Sum(item => MergeCalculator.GetLevelOneItemCount(item.Level));

        var sources =
            from task in OpenTasks
            let missing = GetMissingItems(task, held)
            orderby _currentTasks.Contains(task) descending, missing.Sum(goal => Math.Max(1, Lack(goal)))
            from goal in missing
            let source = FindItemToTap(goal.SetID)
            where source != null
            select (Task: task, Spawner: source, Taps: (int)Math.Clamp(Lack(goal), 2, MaxTapsInARow));
        if (sources.FirstOrDefault() is not ({ } next, var spawner, var taps))
            return false;
        _currentTasks = [next];
        return (FreeCellCount < MinFreeCells && TryFreeCell()) || (FreeCellCount > 0 && TryUseItem(spawner, taps));
    }

    /// <summary>What lays its goods around itself needs a free cell beside it.</summary>
    private bool TryMoveCrowdedSpawner()
    {
        int RoomAt(Coordinate cell) => Board.GetFreeNeighborCoordinates(cell).Count;
        if (MovableItems.FirstOrDefault(item => SpawnsAutomatically(item) && RoomAt(item.Entity.BoardIndex) == 0) is not { } crowded)
            return false;
        if (Board.GetFreePositions().MaxBy(cell => RoomAt(cell.Coordinate)) is not { Coordinate: var roomy } || RoomAt(roomy) == 0)
            return TryFreeCell();
        if (TryUncover(crowded))
            Drag(GetScreenPosition(crowded), game.GetCellScreenPosition(roomy.x, roomy.y));
        return true;
    }

    private static List<ItemInfo> GetMissingItems(BoardTaskItem task, List<ItemInfo> held)
    {
        var goals = GetGoals(task).ToList();
        held.ForEach(item => goals.Remove(item));
        return goals;
    }

    /// <summary>The item to tap for a set: its spawner or, if that has yet to be built or fed, the spawner of what it takes.</summary>
    private ItemController? FindItemToTap(int setId)
    {
        var makers = MovableItems.Where(item => item.Data.IsNormalAutoOrPerishableSpawner() && CanSpawnSet(item.Data, setId)).ToList();
        if (makers.Count > 0)
            return makers.Where(CanSpawn).MaxBy(item => item.Entity.Level);
        int spawnerSet = GetSpawnerSetId(setId);
        if (spawnerSet == 0 || spawnerSet == setId)
            return null;
        return MovableItems.FirstOrDefault(item => item.Entity.SetID == spawnerSet) switch
        {
            { Data: BoardItemProgressive } machine => FindItemToTap(GetCurrentGoal(machine).SetID),
            { Data: BoardItemChargeable chargeable } => FindItemToTap(chargeable.ChargeSetID),
            _ => FindItemToTap(spawnerSet),
        };
    }
}
