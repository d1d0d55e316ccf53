/*
 * Keeps two bags in the player's save, one with item counts and one with item set ids, and draws
 * from them at random. A pick removes its entry, and the generator returns the entry if no task
 * came of it. A bag is refilled from the level's config when it is empty or belongs to another
 * level. The set bag stores ids of the first chain version, while callers work with the current
 * ids, so ids are translated on each way in and out.
 */
namespace RibbonRoom;

/// <summary>
/// Draws the number of goals and the item sets of a task from saved bags. A drawn entry stays out of the bag until the bag is refilled. So
/// the configured proportions are kept exactly over several tasks.
/// </summary>
internal sealed class TaskShuffleBags(PlayerSave playerSave, GeneratedTaskConfig config, ItemChainManager itemChains)
{
    /// <summary>
    /// The bags are part of the save object, so each pick, return and refill changes the saved
    /// state directly.
    /// </summary>
    private SavedTasksEntity SavedTasks => playerSave.BoardTask;

    /// <summary>
    /// Looked up on each access, so a change of the player's level takes effect at the next pick.
    /// </summary>
    private TaskGenerationLevelConfig? TaskConfigOfPlayerLevel => config.GetTaskConfigForPlayerLevel(playerSave.User.Level);

    public void ReturnItemCount(int itemCount)
    {
        if (SavedTasks.ItemCountBagRemaining is not { } bag)
            return;
        bag.Add(itemCount);
        LogChange($"Returned {itemCount}-item to bag. Bag size now: {bag.Count}");
    }

    public void ReturnItemSets(List<int>? itemSetIds)
    {
        if (itemSetIds == null || SavedTasks.ItemSetBagRemaining is not { } bag)
            return;
        // The bag must hold only first version ids, so that its entries stay usable when a newer
        // version replaces a set.
        var defaultIds = itemSetIds.ConvertAll(ItemChainManager.GetSetIdInFirstChainVersion);
        bag.AddRange(defaultIds);
        // Restores the ascending order that a refill creates, so the position of an entry depends
        // on the contents and not on the history of returns.
        bag.Sort();
        LogChange($"Returned sets {string.Join(",", itemSetIds)} (translated to base: {string.Join(",", defaultIds)}) to bag.");
    }

    /// <summary>Returns the weight of each set: the number of its copies in the level's bag, or 1 if the bag does not contain it.</summary>
    public OrderedDictionary<int, float> GetWeightsByItemSetId(IEnumerable<int> availableSetIds)
    {
        var copiesBySetId = TaskConfigOfPlayerLevel?.ItemSetBag?.Dict;
        OrderedDictionary<int, float> weights = [];
        // Add throws on a duplicate id, so the ids must be distinct. The combiner passes the keys
        // of a dictionary.
        foreach (int setId in availableSetIds)
            weights.Add(setId, copiesBySetId?.GetValueOrDefault(setId, 1) ?? 1);
        return weights;
    }

    public void RefillItemSetsAfterFailedGeneration()
    {
        if (TaskConfigOfPlayerLevel is not { } levelConfig)
            return;
        RefillItemSets(levelConfig);
        TaskGenerationLog.Write($"Bag reset after retry exhaustion. New bag size: {SavedTasks.ItemSetBagRemaining!.Count}");
    }

    public int PickItemCount()
    {
        // Without a config the saved bag is left alone and each task gets one item.
        if (TaskConfigOfPlayerLevel is not { ItemCountBag.Dict: { Count: > 0 } copiesByItemCount } levelConfig)
        {
            LogChange("No ItemCountBag config, falling back to 1 item");
            return 1;
        }
        bool isBagEmpty = SavedTasks.ItemCountBagRemaining is not { Count: > 0 };
        bool isBagOfOtherLevel = SavedTasks.ItemCountBagLevelBucket != levelConfig.Level.Number;
        // Entries left over from another level are discarded, because their proportions belong to
        // that level's config.
        if (isBagEmpty || isBagOfOtherLevel)
            RefillItemCounts(levelConfig.Level.Number, copiesByItemCount);
        var bag = SavedTasks.ItemCountBagRemaining!;
        // Still possible after a refill if the config gives no value a positive number of copies.
        if (bag.Count == 0)
        {
            LogManager.LogWarning("[BagPick] ItemCountBag still empty after init, falling back to 1 item");
            return 1;
        }
        int index = Rng.PickInRange(0, bag.Count);
        int count = bag[index];
        bag.RemoveAt(index);
        LogChange($"Picked {count}-item task. Remaining in bag: {bag.Count}");
        return count;
    }

    public bool TryRemoveItemCount(int targetCount)
    {
        var bag = SavedTasks.ItemCountBagRemaining;
        // Removes one copy only. The result is false if there is no bag or no such count in it.
        bool isRemoved = bag?.Remove(targetCount) == true;
        if (isRemoved)
            LogChange($"Specific pick: Found and removed {targetCount}-item from bag. Remaining: {bag!.Count}");
        return isRemoved;
    }

    public List<int> PickItemSets(int count, OrderedDictionary<int, int> availableSets)
    {
        bool isBagEmpty = SavedTasks.ItemSetBagRemaining is not { Count: > 0 };
        // Also true if the level has no config. The refill then does nothing, and a bag that still
        // has entries is used as it is.
        bool isBagOfOtherLevel = SavedTasks.ItemSetBagLevelBucket != TaskConfigOfPlayerLevel?.Level.Number;
        if (isBagEmpty || isBagOfOtherLevel)
            RefillItemSetsIfConfigured();
        if (SavedTasks.ItemSetBagRemaining is not { Count: > 0 })
        {
            LogManager.LogWarning("[BagPick] ItemSet bag empty or missing config. Falling back to random available sets.");
            return [.. PickRandomAvailableItemSets(count, availableSets)];
        }

        List<int> pickedSetIds = [];
        // The same set can be picked twice if the bag holds several copies of it or is refilled in
        // between.
        while (pickedSetIds.Count < count)
        {
            // Searched again for each pick, because removing an entry shifts the positions of
            // those after it.
            var candidates = FindAvailableItemSetsAndRefillBagIfNone(pickNo: pickedSetIds.Count + 1, count, availableSets);
            if (candidates.Count == 0)
            {
                int missingCount = count - pickedSetIds.Count;
                LogManager.LogWarning(
                    $"[BagPick] Still no valid sets after bag reset. Falling back to random picks for remaining {missingCount} sets."
                );
                pickedSetIds.AddRange(PickRandomAvailableItemSets(missingCount, availableSets));
                break;
            }
            // Picks among entries and not among distinct sets, so a set with 3 copies is three
            // times as likely as a set with one.
            var (bagIndex, setId) = Rng.PickElement(candidates);
            // Accessed through SavedTasks and not through a local variable, because the search
            // above may have replaced the list by a refilled one.
            SavedTasks.ItemSetBagRemaining.RemoveAt(bagIndex);
            pickedSetIds.Add(setId);
        }
        LogChange($"Picked sets: {string.Join(",", pickedSetIds)}. Remaining in bag: {SavedTasks.ItemSetBagRemaining.Count}");
        return pickedSetIds;
    }

    /// <summary>
    /// Returns the item sets that are left in the bag. The bag contains the ids of the original sets, so they are replaced by the ids of
    /// the newer sets that the player gets now.
    /// </summary>
    public List<int> GetRemainingItemSetIds() => SavedTasks.ItemSetBagRemaining?.ConvertAll(itemChains.GetSetIdInCurrentChainVersion) ?? [];

    private static void LogChange(string message) => LogManager.Log("[BagPick] " + message);

    /// <summary>
    /// With 2 copies of value 2 and 3 copies of value 1, the bag is 2,2,1,1,1, so five picks give
    /// exactly this mix. Negative copies count as 0, because Repeat throws on them.
    /// </summary>
    private static List<int> CreateBag(IEnumerable<KeyValuePair<int, int>> copiesByValue) =>
        [.. copiesByValue.SelectMany(entry => Enumerable.Repeat(entry.Key, Math.Max(0, entry.Value)))];

    /// <summary>
    /// Sets can repeat, since each pick is independent. The dictionary must have entries if count
    /// is positive; the generator stops earlier when no set is available.
    /// </summary>
    private static IEnumerable<int> PickRandomAvailableItemSets(int count, OrderedDictionary<int, int> maxLevelsByItemSetId) =>
        Enumerable.Range(0, Math.Max(0, count)).Select(_ => maxLevelsByItemSetId.GetAt(Rng.PickInRange(0, maxLevelsByItemSetId.Count)).Key);

    private void RefillItemCounts(int configLevel, Dictionary<int, int> copiesByItemCount)
    {
        var bag = CreateBag(copiesByItemCount.OrderByDescending(entry => entry.Key));
        SavedTasks.ItemCountBagRemaining = bag;
        SavedTasks.ItemCountBagLevelBucket = configLevel;
        LogChange(
            $"Initialized bag for level bucket {configLevel}: Total={bag.Count} "
                + $"({string.Join(",", copiesByItemCount.Select(entry => $"{entry.Key}-item×{entry.Value}"))})"
        );
    }

    private List<(int BagIndex, int SetId)> FindAvailableItemSetsAndRefillBagIfNone(
        int pickNo,
        int count,
        OrderedDictionary<int, int> availableSets
    )
    {
        var candidates = FindAvailableItemSets(availableSets);
        if (candidates.Count > 0)
            return candidates;
        LogNoAvailableItemSet(pickNo, count, availableSets);
        RefillItemSetsIfConfigured();
        // Can still be empty if none of the level's configured sets is available. The caller then
        // picks without the bag.
        return FindAvailableItemSets(availableSets);
    }

    private void RefillItemSetsIfConfigured()
    {
        if (TaskConfigOfPlayerLevel is { } levelConfig)
            RefillItemSets(levelConfig);
    }

    private void LogNoAvailableItemSet(int pickNo, int count, OrderedDictionary<int, int> availableSets) =>
        LogManager.LogWarning(
            $"[BagPick] No valid sets in bag for pick {pickNo}/{count}. Available: {string.Join(",", availableSets.Keys)}. "
                + $"Bag (active IDs): {string.Join(",", GetRemainingItemSetIds())}. Resetting bag."
        );

    /// <summary>
    /// The conversion to current ids keeps the order, so the index found here is also the position
    /// in the saved bag, which the caller needs to remove the entry.
    /// </summary>
    private List<(int BagIndex, int SetId)> FindAvailableItemSets(OrderedDictionary<int, int> availableSets) =>
        [.. GetRemainingItemSetIds().Index().Where(entry => availableSets.ContainsKey(entry.Item))];

    private void RefillItemSets(TaskGenerationLevelConfig levelConfig)
    {
        // Assigned before the config check, so that the bag is empty and not null if the level has
        // no set bag.
        SavedTasks.ItemSetBagRemaining = [];
        if (levelConfig.ItemSetBag == null)
            return;
        // Sorted by id, so that the same config produces the same bag and a random index selects
        // the same entry.
        SavedTasks.ItemSetBagRemaining = CreateBag(levelConfig.ItemSetBag.Dict.OrderBy(entry => entry.Key));
        SavedTasks.ItemSetBagLevelBucket = levelConfig.Level.Number;
        LogChange(
            $"Initialized ItemSet Bag for level {levelConfig.Level}. Content (active IDs): {string.Join(",", GetRemainingItemSetIds())}"
        );
    }
}
