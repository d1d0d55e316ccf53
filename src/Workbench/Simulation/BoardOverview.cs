/*
 * Answers what a simulated player asks before a move: what to merge, sell, take from the inventory
 * or tap. Results are computed from the live board on each call; only CurrentTasks is stored, and
 * the caller must set it for FindItemToSell to hold those items back. Most answers start from a
 * task's goals and follow the item chains from a set to the spawner set that makes it.
 */
namespace Workbench;

/// <summary>
/// What a simulated player knows about the items on the board: which are needed or missing, and which spawners make them.
/// </summary>
public sealed class BoardOverview(HeadlessGame game)
{
    public int FreeCellCount => Board.Grid.GetFreePositions().Count();

    public IEnumerable<ItemController> PossibleMergeTargets =>
        Board.Items.Where(item => !item.GetCell().CellEntity.IsLocked && !item.Entity.IsInBubbleOrBox());

    /// <summary>
    /// Jelly items cannot be moved, but others can be merged into them, so they count as targets
    /// only.
    /// </summary>
    public IEnumerable<ItemController> MovableItems => PossibleMergeTargets.Where(item => !item.Entity.IsJelly);

    public List<TaskCardController> TaskCards => CurrentGame.TaskStrip!.Row.TaskCards;

    public IEnumerable<CustomerTask> UncompletedTasks => TaskCards.Where(card => !card.IsCompleted).Select(card => card.CustomerTask);

    /// <summary>Contains the task that the player is working on, or nothing.</summary>
    public CustomerTask[] CurrentTasks { get; set; } = [];

    /// <summary>
    /// A board event with its own energy looks at that energy alone; the player's normal or
    /// unlimited energy does not help there.
    /// </summary>
    public bool HasEnergy =>
        Board.EventEntity is { UseDefaultEnergy: false } boardWeek
            ? boardWeek.SpecialEnergy > 0
            : game.User.Energy > 0 || game.User.UnlimitedEnergyEntity.Active;

    private BoardController Board => game.Board;

    /// <summary>
    /// Returns the movable items that the player can spare. One item is kept for each goal of the open tasks and machines.
    /// </summary>
    public List<ItemController> GetUnneededItems()
    {
        var unneededItems = MovableItems.ToList();
        // The list is built at once, because the loop below removes items from the list that this
        // query reads.
        var machineGoals = unneededItems.Where(item => item.Data is MachineBoardItem).Select(GetItemWantedByMachine).ToList();
        foreach (var goal in UncompletedTasks.SelectMany(task => task.GetRequiredItems()).Concat(machineGoals))
        {
            // Each goal takes out one item at most: with three equal items and two goals for them,
            // one remains to spare.
            var neededItem = unneededItems.Find(item => item.ToItemInfo() == goal);
            if (neededItem != null)
                unneededItems.Remove(neededItem);
        }
        return unneededItems;
    }

    public static bool ShouldMerge(ItemController item, ItemController target, List<ItemController> unneededItems)
    {
        if (!item.Drag.CanMergeIntoOrCharge(target))
            return false;
        // Items of different sets can only pass the check above as a charge, which is done even
        // with needed items.
        if (item.Entity.SetID != target.Entity.SetID)
            return true;
        // Merging uses up both items, so both must be spare. A jelly target is exempt, because
        // GetUnneededItems lists only movable items.
        return unneededItems.Contains(item) && (target.Entity.IsJelly || unneededItems.Contains(target));
    }

    public ItemController? FindItemToSell(List<ItemController> items)
    {
        var sellableItems = items.Where(item => item.IsSellable());
        // While a cell is free, items for the current tasks are not sold and the result may be
        // null. On a full board they may go, but last.
        if (FreeCellCount > 0)
            sellableItems = sellableItems.Where(item => !IsNeededFor(item, CurrentTasks));
        // False sorts before true. An item needed for any open task counts as two levels higher,
        // so a needed level 3 item ranks as 5 and goes after an unneeded one of level 4.
        return sellableItems
            .OrderBy(item => IsNeededFor(item, CurrentTasks))
            .ThenBy(item => item.Entity.Level + (IsNeededFor(item, UncompletedTasks) ? 2 : 0))
            .FirstOrDefault();
    }

    /// <summary>True if the item can be merged into a goal of these tasks, or into the spawner of that goal.</summary>
    public static bool IsNeededFor(ItemController item, IEnumerable<CustomerTask> tasks) =>
        tasks.SelectMany(task => task.GetRequiredItems()).Any(goal => IsNeededFor(item, goal));

    /// <summary>
    /// Checks three cases in turn: the goal's own set, the set of its spawner, and the items made
    /// by the spawner that feeds this one.
    /// </summary>
    public static bool IsNeededFor(ItemController item, ItemInfo goal)
    {
        int itemSet = item.Entity.SetID;
        // Merging only raises levels, so for a goal of level 5 an item of level 5 or less helps
        // and one of level 6 does not.
        if (itemSet == goal.SetID)
            return item.Entity.Level <= goal.Level;
        int spawnerSet = GetSpawnerSetId(goal.SetID);
        if (itemSet == spawnerSet)
            return CurrentGame.ItemChains.GetSetIdOfSpawnerThatMakes(spawnerSet) != 0;
        int feederSet = CurrentGame.ItemChains.GetSetIdOfSpawnerMadeBy(spawnerSet);
        // The test for 0 matters: GetSpawnerSetId also gives 0 for a set without a spawner, and
        // the two would match.
        return feederSet != 0 && feederSet != itemSet && feederSet == GetSpawnerSetId(itemSet);
    }

    /// <summary>
    /// Looks for an item of a missing goal's set at or below its level. Returns -1 if there is
    /// none.
    /// </summary>
    public int FindIndexOfNeededInventoryItem()
    {
        var missingGoals = UncompletedTasks
            .SelectMany(task => task.GetRequiredItems())
            .Where(goal => !MovableItems.Any(item => item.ToItemInfo() == goal))
            .ToList();
        return Board.SavedBoard.Inventory.InventoryItems.FindIndex(item =>
            missingGoals.Exists(goal => goal.SetID == item.SetID && goal.Level >= item.Level)
        );
    }

    public static ItemInfo GetItemWantedByMachine(ItemController machine) =>
        machine.ItemRuntimeData.ItemWantedByThisMachine?.ToItemInfo(machine.Entity.SetID) ?? default;

    public static int GetSpawnerSetId(int itemSetId) => CurrentGame.ItemChains.FindActiveChainVersionBySetId(itemSetId)?.SpawnerSetId ?? 0;

    /// <summary>
    /// False for no spawner or no spawn list. Entries with a probability of 0 do not count.
    /// </summary>
    public static bool CanSpawnItemSet(BoardItemData? spawner, int itemSetId) =>
        spawner
            ?.GetSpawnableItems()
            ?.Exists(entry => entry.Probability > 0 && entry.Item.SetID == ItemChainManager.GetSetIdBeforeArchiving(itemSetId)) == true;

    /// <summary>
    /// Call it only for items with a spawn list.
    /// </summary>
    public static bool SpawnsMergeableItems(ItemController item) =>
        item.Data.GetSpawnableItems()!.Exists(entry => entry.Item is PlainBoardItem && !entry.Item.BelongsToSpawnerItemSet());

    public static bool SpawnsAutomatically(ItemController item) =>
        item.Data is AutoSpawnerBoardItem && !item.Board.BoardData.ItemSetsConfig.UseVariantItemDictionary;

    public bool CanSpawnItems(ItemController item) =>
        !SpawnsAutomatically(item)
        && item.Entity.CurrentCapacity >= 1
        && (HasEnergy || !item.SpawnerTaps.NeedsEnergyToSpawn())
        && (item.Data is not RechargingSpawnerBoardItem || item.Entity.SpawnerState != SpawnerState.NO_CAPACITY);

    /// <summary>
    /// Measures the gap in level 1 items: a level 4 goal with items of levels 3 and 2 needs the
    /// count for 4 minus those for 3 and 2. Zero or less means that enough is there.
    /// </summary>
    public static int CountMissingLevelOneItems(ItemInfo goal, List<ItemInfo> ownedItems)
    {
        var usableItems = ownedItems.Where(item => item.SetID == goal.SetID && item.Level <= goal.Level);
        return MergeRules.CountLevelOneItems(goal.Level) - usableItems.Sum(item => MergeRules.CountLevelOneItems(item.Level));
    }

    public static List<ItemInfo> GetMissingItems(CustomerTask task, List<ItemInfo> ownedItems)
    {
        var missingItems = task.GetRequiredItems();
        // Each owned item cancels one equal entry, so a task that wants two and finds one still
        // misses one.
        ownedItems.ForEach(item => missingItems.Remove(item));
        return missingItems;
    }

    /// <summary>
    /// Finds the spawner of this set. If it must first be merged or charged, finds the spawner of the items that are needed for this.
    /// </summary>
    public ItemController? FindSpawnerToTapForItemSet(int itemSetId)
    {
        var spawners = MovableItems
            .Where(item => item.Data.IsRechargingOrPerishableSpawner() && CanSpawnItemSet(item.Data, itemSetId))
            .ToList();
        // If spawners exist but none can be tapped now, the result is null and the search goes no
        // deeper.
        if (spawners.Count > 0)
            return spawners.Where(CanSpawnItems).MaxBy(item => item.Entity.Level);
        int spawnerSet = GetSpawnerSetId(itemSetId);
        // Without this check a set that is its own spawner set would recurse forever.
        if (spawnerSet == 0 || spawnerSet == itemSetId)
            return null;
        var unfinishedSpawner = MovableItems.FirstOrDefault(item => item.Entity.SetID == spawnerSet);
        // A machine needs its wanted item and a chargeable spawner its charge. Otherwise, or with
        // no such item on the board, more items of the spawner's own set are sought.
        var itemSetToFinishSpawner = unfinishedSpawner?.Data switch
        {
            MachineBoardItem => GetItemWantedByMachine(unfinishedSpawner).SetID,
            ChargeableBoardItem chargeable => chargeable.ChargeSetID,
            _ => spawnerSet,
        };
        return FindSpawnerToTapForItemSet(itemSetToFinishSpawner);
    }
}
