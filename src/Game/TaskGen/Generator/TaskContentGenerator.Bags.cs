namespace RibbonRoom;

// Goal counts and item sets come out of saved bags, so that a run of tasks keeps the configured mix where chance would clump.
public partial class TaskContentGenerator
{
    private BoardTaskLevelModel? LevelConfig => _config.GetCustomerConfig(_boardEntity.User.Level);

    public void ReturnItemCountToBag(int itemCount)
    {
        if (State.ItemCountBagRemaining is not { } bag)
            return;
        bag.Add(itemCount);
        LogBag($"Returned {itemCount}-item to bag. Bag size now: {bag.Count}");
    }

    public void ReturnItemSetsToBag(List<int>? sets)
    {
        if (sets == null || State.ItemSetBagRemaining is not { } bag)
            return;
        var defaultIds = sets.ConvertAll(ItemChainManager.GetDefaultSetIDFromArchivedID);
        bag.AddRange(defaultIds);
        bag.Sort();
        LogBag($"Returned sets {string.Join(",", sets)} (translated to base: {string.Join(",", defaultIds)}) to bag.");
    }

    private static void LogBag(string message) => LogManager.Log("[BagPick] " + message);

    private static List<int> Fill(IEnumerable<KeyValuePair<int, int>> table) =>
        [.. table.SelectMany(entry => Enumerable.Repeat(entry.Key, Math.Max(0, entry.Value)))];

    private static IEnumerable<int> PickRandomAvailableSets(int count, OrderedDictionary<int, int> availableSets) =>
        Enumerable.Range(0, Math.Max(0, count)).Select(_ => availableSets.GetAt(Rng.Range(0, availableSets.Count)).Key);

    private int DetermineItemCount()
    {
        if (LevelConfig is not { ItemCountBag.Dict: { Count: > 0 } table } config)
        {
            LogBag("No ItemCountBag config, falling back to 1 item");
            return 1;
        }
        if (State.ItemCountBagRemaining is not { Count: > 0 } bag || State.ItemCountBagLevelBucket != config.Level)
        {
            bag = State.ItemCountBagRemaining = Fill(table.OrderByDescending(entry => entry.Key));
            State.ItemCountBagLevelBucket = config.Level;
            LogBag(
                $"Initialized bag for level bucket {config.Level}: Total={bag.Count} "
                    + $"({string.Join(",", table.Select(entry => $"{entry.Key}-item×{entry.Value}"))})"
            );
        }
        if (bag.Count == 0)
        {
            LogManager.LogWarning("[BagPick] ItemCountBag still empty after init, falling back to 1 item");
            return 1;
        }
        int index = Rng.Range(0, bag.Count),
            count = bag[index];
        bag.RemoveAt(index);
        LogBag($"Picked {count}-item task. Remaining in bag: {bag.Count}");
        return count;
    }

    private bool TryPickSpecificCountFromBag(int targetCount)
    {
        if (State.ItemCountBagRemaining is not { } bag || !bag.Remove(targetCount))
            return false;
        LogBag($"Specific pick: Found and removed {targetCount}-item from bag. Remaining: {bag.Count}");
        return true;
    }

    private List<int> DetermineItemSets(int count, OrderedDictionary<int, int> availableSets)
    {
        var config = LevelConfig;
        if (config != null && (State.ItemSetBagRemaining is not { Count: > 0 } || State.ItemSetBagLevelBucket != config.Level))
            InitializeItemSetBag(config);
        if (State.ItemSetBagRemaining is not { Count: > 0 })
        {
            LogManager.LogWarning("[BagPick] ItemSet bag empty or missing config. Falling back to random available sets.");
            return [.. PickRandomAvailableSets(count, availableSets)];
        }

        List<int> picked = [];
        while (picked.Count < count)
        {
            var usable = Usable();
            if (usable.Count == 0)
            {
                LogManager.LogWarning(
                    $"[BagPick] No valid sets in bag for pick {picked.Count + 1}/{count}. Available: "
                        + $"{string.Join(",", availableSets.Keys)}. Bag (active IDs): {string.Join(",", SetsInBag())}. Resetting bag."
                );
                if (config != null)
                    InitializeItemSetBag(config);
                usable = Usable();
            }
            if (usable.Count == 0)
            {
                int missing = count - picked.Count;
                LogManager.LogWarning(
                    "[BagPick] Still no valid sets after bag reset. " + $"Falling back to random picks for remaining {missing} sets."
                );
                picked.AddRange(PickRandomAvailableSets(missing, availableSets));
                break;
            }
            var (index, setId) = Rng.Pick(usable);
            State.ItemSetBagRemaining.RemoveAt(index);
            picked.Add(setId);
        }
        LogBag($"Picked sets: {string.Join(",", picked)}. Remaining in bag: {State.ItemSetBagRemaining.Count}");
        return picked;

        List<(int Index, int SetId)> Usable() => [.. SetsInBag().Index().Where(entry => availableSets.ContainsKey(entry.Item))];
    }

    /// <summary>The bag holds default ids; these are the sets that stand for them now.</summary>
    private List<int> SetsInBag() => State.ItemSetBagRemaining?.ConvertAll(_itemChainManager.GetActiveIDFromSetID) ?? [];

    private void InitializeItemSetBag(BoardTaskLevelModel levelConfig)
    {
        State.ItemSetBagRemaining = [];
        if (levelConfig.ItemSetBag is not { Dict: var table })
            return;
        (State.ItemSetBagRemaining, State.ItemSetBagLevelBucket) = (Fill(table.OrderBy(entry => entry.Key)), levelConfig.Level);
        LogBag($"Initialized ItemSet Bag for level {levelConfig.Level}. Content (active IDs): {string.Join(",", SetsInBag())}");
    }
}
