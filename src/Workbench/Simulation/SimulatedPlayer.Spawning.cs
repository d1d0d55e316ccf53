namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const int TapsInARow = 4;

    /// <summary>The task being worked on, if any.</summary>
    private BoardTaskItem[] _focus = [];

    private bool HasEnergy =>
        Board.EventEntity is { UseDefaultEnergy: false } boardWeek
            ? boardWeek.SpecialEnergy > 0
            : User.Energy > 0 || User.UnlimitedEnergyEntity.Active;

    private static ItemInfo WishOf(ItemController machine) =>
        machine.ItemRuntimeData.CurrentGoal?.ToItemInfo(machine.Entity.SetID) ?? default;

    private static int SpawnerSetOf(int setId) => CurrentGame.Chains.FindActiveLinkBySetID(setId)?.SpawnerSetId ?? 0;

    private static bool Gives(BoardItemData? spawner, int setId) =>
        spawner
            ?.GetSpawnedItems()
            ?.Exists(entry => entry.Probability > 0 && entry.itemData.SetID == ItemChainManager.GetSetIDFromArchivedID(setId)) == true;

    private static bool MakesGoods(ItemController item) =>
        item.Data.GetSpawnedItems()!.Exists(entry => entry.itemData is BoardItemDefault && !entry.itemData.IsSpawnerPart());

    private static bool SpawnsByItself(ItemController item) =>
        item.Data is BoardItemAutoSpawner && !CurrentGame.Balance.BalanceItemSetConfig.UseVariantItemDictionary;

    private bool CanSpawn(ItemController item) =>
        !SpawnsByItself(item)
        && item.Entity.CurrentCapacity >= 1
        && (HasEnergy || !item.UsesEnergy())
        && (item.Data is not BoardItemSpawnerData || item.Entity.SpawnerState != SpawnerState.NO_CAPACITY);

    /// <summary>Works towards the task that lacks least, among those that a spawner can help with now.</summary>
    private bool Produce()
    {
        var held = Loose.Select(item => item.ToItemInfo()).ToList();
        long Lack(ItemInfo goal) =>
            GemIndexCalculator.GetItemMergeValue(goal.Level)
            - held.Where(item => item.SetID == goal.SetID && item.Level <= goal.Level)
                .Sum(item => GemIndexCalculator.GetItemMergeValue(item.Level));

        var sources =
            from task in OpenTasks
            let missing = Missing(task, held)
            orderby _focus.Contains(task) descending, missing.Sum(goal => Math.Max(1, Lack(goal)))
            from goal in missing
            let source = SourceOf(goal.SetID)
            where source != null
            select (Task: task, Spawner: source, Taps: (int)Math.Clamp(Lack(goal), 2, TapsInARow));
        if (sources.FirstOrDefault() is not ({ } next, var spawner, var taps))
            return false;
        _focus = [next];
        return (FreeCells < Elbowroom && MakeRoom()) || (FreeCells > 0 && Use(spawner, taps));
    }

    /// <summary>What lays its goods around itself needs a free cell beside it.</summary>
    private bool Uncrowd()
    {
        int RoomAt(Coordinate cell) => Board.GetAvailableNeighborCellPositions(cell).Count;
        if (Loose.FirstOrDefault(item => SpawnsByItself(item) && RoomAt(item.Entity.BoardIndex) == 0) is not { } crowded)
            return false;
        if (Board.FreePositions().MaxBy(cell => RoomAt(cell.Index)) is not { Index: var roomy } || RoomAt(roomy) == 0)
            return MakeRoom();
        if (Uncover(crowded))
            Drag(PlaceOf(crowded), game.Cell(roomy.x, roomy.y));
        return true;
    }

    private static List<ItemInfo> Missing(BoardTaskItem task, List<ItemInfo> held)
    {
        var goals = GoalsOf(task).ToList();
        held.ForEach(item => goals.Remove(item));
        return goals;
    }

    /// <summary>The item to tap for a set: its spawner or, if that has yet to be built or fed, the spawner of what it takes.</summary>
    private ItemController? SourceOf(int setId)
    {
        var makers = Loose.Where(item => item.Data.IsNormalAutoPerishableSpawner() && Gives(item.Data, setId)).ToList();
        if (makers.Count > 0)
            return makers.Where(CanSpawn).MaxBy(item => item.Entity.Level);
        int spawnerSet = SpawnerSetOf(setId);
        if (spawnerSet == 0 || spawnerSet == setId)
            return null;
        return Loose.FirstOrDefault(item => item.Entity.SetID == spawnerSet) switch
        {
            { Data: BoardItemProgressive } machine => SourceOf(WishOf(machine).SetID),
            { Data: BoardItemChargeable chargeable } => SourceOf(chargeable.ChargeSetID),
            _ => SourceOf(spawnerSet),
        };
    }
}
