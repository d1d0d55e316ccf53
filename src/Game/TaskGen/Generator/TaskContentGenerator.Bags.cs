/*
 * Draws goal counts and item sets from two bags kept in TaskState, removing each entry drawn, and
 * refills a bag from the level's configuration when it is empty or belongs to another level
 * bucket. The set bag stores default ids, while callers pass and receive active ids, so ids are
 * translated on the way in and out. The Return methods put back what was drawn. Where
 * configuration or usable entries are lacking, the picks fall back to one item or to random
 * available sets.
 */
namespace RibbonRoom;

// Goal counts and item sets come out of saved bags, so that a run of tasks keeps the configured mix where chance would clump.
public partial class TaskContentGenerator
{
    private TaskGenerationLevelModel? LevelConfig => _config.GetLevelConfigOrFirst(_boardEntity.User.Level);

    public void ReturnItemCountToBag(int itemCount)
    {
        // Without a bag there is nothing to restore, since the next pick builds a full one.
        if (TaskState.ItemCountBagRemaining is not { } bag)
            return;
        bag.Add(itemCount);
        LogBagChange($"Returned {itemCount}-item to bag. Bag size now: {bag.Count}");
    }

    public void ReturnItemSetsToBag(List<int>? sets)
    {
        if (sets == null || TaskState.ItemSetBagRemaining is not { } bag)
            return;
        // Refills put the configured ids in the bag and GetActiveSetIdsInBag translates them on
        // reading, so returned ids must go back to the default form first.
        var defaultIds = sets.ConvertAll(ItemChainManager.GetDefaultSetIDFromArchivedID);
        bag.AddRange(defaultIds);
        // Restores the ascending order that RefillItemSetBag creates.
        bag.Sort();
        LogBagChange($"Returned sets {string.Join(",", sets)} (translated to base: {string.Join(",", defaultIds)}) to bag.");
    }

    private static void LogBagChange(string message) => LogManager.Log("[BagPick] " + message);

    /// <summary>
    /// Turns a table of copies into a flat list: {1: 3, 2: 1} becomes [1, 1, 1, 2]. Zero and
    /// negative counts add nothing.
    /// </summary>
    private static List<int> CreateBag(IEnumerable<KeyValuePair<int, int>> table) =>
        [.. table.SelectMany(entry => Enumerable.Repeat(entry.Key, Math.Max(0, entry.Value)))];

    /// <summary>
    /// Draws with repetition and leaves the bag alone. A positive count needs at least one
    /// available set.
    /// </summary>
    private static IEnumerable<int> PickRandomAvailableSets(int count, OrderedDictionary<int, int> availableSets) =>
        Enumerable.Range(0, Math.Max(0, count)).Select(_ => availableSets.GetAt(Rng.PickInRange(0, availableSets.Count)).Key);

    private int PickItemCountFromBag()
    {
        if (LevelConfig is not { ItemCountBag.Dict: { Count: > 0 } table } config)
        {
            LogBagChange("No ItemCountBag config, falling back to 1 item");
            return 1;
        }
        // A change of level bucket discards what is left of the old bag, so the new mix applies at
        // once.
        if (TaskState.ItemCountBagRemaining is not { Count: > 0 } bag || TaskState.ItemCountBagLevelBucket != config.Level)
        {
            bag = TaskState.ItemCountBagRemaining = CreateBag(table.OrderByDescending(entry => entry.Key));
            TaskState.ItemCountBagLevelBucket = config.Level;
            LogBagChange(
                $"Initialized bag for level bucket {config.Level}: Total={bag.Count} "
                    + $"({string.Join(",", table.Select(entry => $"{entry.Key}-item×{entry.Value}"))})"
            );
        }
        // Reached when the table has entries but none with a positive count.
        if (bag.Count == 0)
        {
            LogManager.LogWarning("[BagPick] ItemCountBag still empty after init, falling back to 1 item");
            return 1;
        }
        // Each remaining copy is equally likely: from [2, 1, 1, 1] a 1 comes up three times in
        // four, and removing it shifts the odds towards 2.
        int index = Rng.PickInRange(0, bag.Count),
            count = bag[index];
        bag.RemoveAt(index);
        LogBagChange($"Picked {count}-item task. Remaining in bag: {bag.Count}");
        return count;
    }

    /// <summary>
    /// Takes one copy of a given count, if present. It neither refills the bag nor checks the level
    /// bucket.
    /// </summary>
    private bool TryTakeItemCountFromBag(int targetCount)
    {
        if (TaskState.ItemCountBagRemaining is not { } bag || !bag.Remove(targetCount))
            return false;
        LogBagChange($"Specific pick: Found and removed {targetCount}-item from bag. Remaining: {bag.Count}");
        return true;
    }

    private List<int> PickItemSetsFromBag(int count, OrderedDictionary<int, int> availableSets)
    {
        var config = LevelConfig;
        // Without a level configuration, a bag that still has entries is used as it stands.
        if (config != null && (TaskState.ItemSetBagRemaining is not { Count: > 0 } || TaskState.ItemSetBagLevelBucket != config.Level))
            RefillItemSetBag(config);
        if (TaskState.ItemSetBagRemaining is not { Count: > 0 })
        {
            LogManager.LogWarning("[BagPick] ItemSet bag empty or missing config. Falling back to random available sets.");
            return [.. PickRandomAvailableSets(count, availableSets)];
        }

        List<int> picked = [];
        while (picked.Count < count)
        {
            // Computed again for every draw, because RemoveAt shifts the positions behind the
            // removed entry.
            var usable = Usable();
            if (usable.Count == 0)
            {
                LogManager.LogWarning(
                    $"[BagPick] No valid sets in bag for pick {picked.Count + 1}/{count}. Available: "
                        + $"{string.Join(",", availableSets.Keys)}. Bag (active IDs): {string.Join(",", GetActiveSetIdsInBag())}. Resetting bag."
                );
                // The bag may still hold entries, but none that is available now. The refill
                // replaces them, and picks already made are kept.
                if (config != null)
                    RefillItemSetBag(config);
                usable = Usable();
            }
            if (usable.Count == 0)
            {
                int missing = count - picked.Count;
                LogManager.LogWarning(
                    "[BagPick] Still no valid sets after bag reset. " + $"Falling back to random picks for remaining {missing} sets."
                );
                // Only the missing picks are random: with 1 of 3 found, two are drawn here.
                picked.AddRange(PickRandomAvailableSets(missing, availableSets));
                break;
            }
            var (index, setId) = Rng.PickItem(usable);
            // The index was taken before filtering, and translation keeps positions, so it points
            // at the right entry of the stored bag. Several copies of a set can be drawn in one
            // call.
            TaskState.ItemSetBagRemaining.RemoveAt(index);
            picked.Add(setId);
        }
        LogBagChange($"Picked sets: {string.Join(",", picked)}. Remaining in bag: {TaskState.ItemSetBagRemaining.Count}");
        return picked;

        List<(int Index, int SetId)> Usable() => [.. GetActiveSetIdsInBag().Index().Where(entry => availableSets.ContainsKey(entry.Item))];
    }

    /// <summary>The bag holds default ids; these are the sets that stand for them now.</summary>
    private List<int> GetActiveSetIdsInBag() => TaskState.ItemSetBagRemaining?.ConvertAll(_itemChainManager.GetActiveLinkSetID) ?? [];

    private void RefillItemSetBag(TaskGenerationLevelModel levelConfig)
    {
        // Emptied first, so a level without a set table leaves no entries of an earlier level;
        // PickItemSetsFromBag then falls back to random sets.
        TaskState.ItemSetBagRemaining = [];
        if (levelConfig.ItemSetBag is not { Dict: var table })
            return;
        (TaskState.ItemSetBagRemaining, TaskState.ItemSetBagLevelBucket) = (
            CreateBag(table.OrderBy(entry => entry.Key)),
            levelConfig.Level
        );
        LogBagChange(
            $"Initialized ItemSet Bag for level {levelConfig.Level}. Content (active IDs): {string.Join(",", GetActiveSetIdsInBag())}"
        );
    }
}
