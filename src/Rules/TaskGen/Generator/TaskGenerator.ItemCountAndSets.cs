/*
 * Manages two saved lists, one of item counts and one of item set ids, each stored with the level
 * of the config that filled it. A pick first refills its list if it is empty or belongs to another
 * config level, then removes a random entry. Callers whose pick led to no task give it back
 * through the Return methods. Set ids are saved as ids of the first chain version but compared
 * with available sets as current ids, so they must be converted on each way in and out. If the
 * config or the bag offers nothing, picks fall back to one item or to random available sets.
 */
namespace RibbonRoom;

// Draws the number of goals and the item sets of a task from saved bags. A drawn entry stays out of the bag until the bag is refilled. So
// the configured proportions are kept exactly over several tasks.
public partial class TaskGenerator
{
    /// <summary>
    /// Looked up on each access, so a new player level takes effect at the next pick. The Level of
    /// this config, not the player's own level, is saved with the bags.
    /// </summary>
    private TaskGenerationLevelConfig? TaskConfigOfPlayerLevel => _config.GetTaskConfigForPlayerLevel(_playerSave.User.Level);

    public void ReturnItemCountToShuffleBag(int itemCount)
    {
        if (SavedTasks.ItemCountBagRemaining is not { } bag)
            return;
        bag.Add(itemCount);
        LogShuffleBagChange($"Returned {itemCount}-item to bag. Bag size now: {bag.Count}");
    }

    public void ReturnItemSetsToShuffleBag(List<int>? itemSetIds)
    {
        if (itemSetIds == null || SavedTasks.ItemSetBagRemaining is not { } bag)
            return;
        // The bag holds ids of the first chain version. If set 7 is the current version of set 3,
        // returning 7 adds 3.
        var defaultIds = itemSetIds.ConvertAll(ItemChainManager.GetSetIdInFirstChainVersion);
        bag.AddRange(defaultIds);
        // Restores the ascending order of a fresh bag, so that the entry at a random index depends
        // only on the bag's content.
        bag.Sort();
        LogShuffleBagChange($"Returned sets {string.Join(",", itemSetIds)} (translated to base: {string.Join(",", defaultIds)}) to bag.");
    }

    private static void LogShuffleBagChange(string message) => LogManager.Log("[BagPick] " + message);

    /// <summary>
    /// Writes out each value as often as its number of copies: 2 copies of 1 and 1 copy of 3 give
    /// 1, 1, 3. Negative numbers count as 0, because Repeat throws on them.
    /// </summary>
    private static List<int> CreateShuffleBag(IEnumerable<KeyValuePair<int, int>> copiesByValue) =>
        [.. copiesByValue.SelectMany(entry => Enumerable.Repeat(entry.Key, Math.Max(0, entry.Value)))];

    /// <summary>
    /// Can return the same set several times, and needs at least one available set if the count is
    /// positive. The sequence is lazy and draws new random numbers each time it is enumerated, so
    /// callers copy it into a list once.
    /// </summary>
    private static IEnumerable<int> PickRandomAvailableItemSets(int count, OrderedDictionary<int, int> maxLevelsByItemSetId) =>
        Enumerable.Range(0, Math.Max(0, count)).Select(_ => maxLevelsByItemSetId.GetAt(Rng.PickInRange(0, maxLevelsByItemSetId.Count)).Key);

    private int PickItemCountFromShuffleBag()
    {
        if (TaskConfigOfPlayerLevel is not { ItemCountBag.Dict: { Count: > 0 } copiesByItemCount } config)
        {
            LogShuffleBagChange("No ItemCountBag config, falling back to 1 item");
            return 1;
        }
        bool isBagEmpty = SavedTasks.ItemCountBagRemaining is not { Count: > 0 };
        // A bag from another config level is replaced even if entries are left, because its
        // proportions no longer apply.
        bool isBagOfOtherLevel = SavedTasks.ItemCountBagLevelBucket != config.Level;
        if (isBagEmpty || isBagOfOtherLevel)
            RefillShuffleBagOfItemCounts(config.Level, copiesByItemCount);
        var bag = SavedTasks.ItemCountBagRemaining!;
        // The bag is still empty here if no count in the config has a positive number of copies.
        if (bag.Count == 0)
        {
            LogManager.LogWarning("[BagPick] ItemCountBag still empty after init, falling back to 1 item");
            return 1;
        }
        int index = Rng.PickInRange(0, bag.Count);
        int count = bag[index];
        bag.RemoveAt(index);
        LogShuffleBagChange($"Picked {count}-item task. Remaining in bag: {bag.Count}");
        return count;
    }

    private void RefillShuffleBagOfItemCounts(int configLevel, Dictionary<int, int> copiesByItemCount)
    {
        var bag = CreateShuffleBag(copiesByItemCount.OrderByDescending(entry => entry.Key));
        // The bag and its level are saved together, because the next pick compares the level to
        // decide whether the bag is still valid.
        SavedTasks.ItemCountBagRemaining = bag;
        SavedTasks.ItemCountBagLevelBucket = configLevel;
        LogShuffleBagChange(
            $"Initialized bag for level bucket {configLevel}: Total={bag.Count} "
                + $"({string.Join(",", copiesByItemCount.Select(entry => $"{entry.Key}-item×{entry.Value}"))})"
        );
    }

    private bool TryRemoveItemCountFromShuffleBag(int targetCount)
    {
        // Removes one copy at most. A missing bag gives false, like a bag without this count.
        var bag = SavedTasks.ItemCountBagRemaining;
        bool isRemoved = bag?.Remove(targetCount) == true;
        if (isRemoved)
            LogShuffleBagChange($"Specific pick: Found and removed {targetCount}-item from bag. Remaining: {bag!.Count}");
        return isRemoved;
    }

    private List<int> PickItemSetsFromShuffleBag(int count, OrderedDictionary<int, int> availableSets)
    {
        bool isBagEmpty = SavedTasks.ItemSetBagRemaining is not { Count: > 0 };
        bool isBagOfOtherLevel = SavedTasks.ItemSetBagLevelBucket != TaskConfigOfPlayerLevel?.Level;
        // Without a config nothing is refilled, and a bag that still has entries stays in use.
        if (isBagEmpty || isBagOfOtherLevel)
            RefillShuffleBagOfItemSetsIfConfigured();
        if (SavedTasks.ItemSetBagRemaining is not { Count: > 0 })
        {
            LogManager.LogWarning("[BagPick] ItemSet bag empty or missing config. Falling back to random available sets.");
            return [.. PickRandomAvailableItemSets(count, availableSets)];
        }

        List<int> pickedSetIds = [];
        while (pickedSetIds.Count < count)
        {
            // Searched again for each pick, because removing an entry shifts the indexes after it
            // and a refill replaces the list.
            var candidates = FindAvailableItemSetsAndRefillShuffleBagIfNone(pickNo: pickedSetIds.Count + 1, count, availableSets);
            if (candidates.Count == 0)
            {
                int missingCount = count - pickedSetIds.Count;
                LogManager.LogWarning(
                    $"[BagPick] Still no valid sets after bag reset. Falling back to random picks for remaining {missingCount} sets."
                );
                pickedSetIds.AddRange(PickRandomAvailableItemSets(missingCount, availableSets));
                break;
            }
            var (bagIndex, setId) = Rng.PickElement(candidates);
            // The index is valid in the saved bag, because converting the ids keeps their
            // positions.
            SavedTasks.ItemSetBagRemaining.RemoveAt(bagIndex);
            pickedSetIds.Add(setId);
        }
        LogShuffleBagChange($"Picked sets: {string.Join(",", pickedSetIds)}. Remaining in bag: {SavedTasks.ItemSetBagRemaining.Count}");
        return pickedSetIds;
    }

    private List<(int BagIndex, int SetId)> FindAvailableItemSetsAndRefillShuffleBagIfNone(
        int pickNo,
        int count,
        OrderedDictionary<int, int> availableSets
    )
    {
        var candidates = FindAvailableItemSetsInShuffleBag(availableSets);
        if (candidates.Count > 0)
            return candidates;
        LogNoAvailableItemSetInShuffleBag(pickNo, count, availableSets);
        // A refill discards the entries that are left, which are all of unavailable sets. It also
        // brings back copies that this draw has already taken, so the same set can come up again.
        RefillShuffleBagOfItemSetsIfConfigured();
        return FindAvailableItemSetsInShuffleBag(availableSets);
    }

    private void RefillShuffleBagOfItemSetsIfConfigured()
    {
        if (TaskConfigOfPlayerLevel is { } config)
            RefillShuffleBagOfItemSets(config);
    }

    private void LogNoAvailableItemSetInShuffleBag(int pickNo, int count, OrderedDictionary<int, int> availableSets) =>
        LogManager.LogWarning(
            $"[BagPick] No valid sets in bag for pick {pickNo}/{count}. Available: {string.Join(",", availableSets.Keys)}. "
                + $"Bag (active IDs): {string.Join(",", GetItemSetIdsLeftInShuffleBag())}. Resetting bag."
        );

    /// <summary>
    /// Pairs each available entry with its position in the bag. For a bag of 3, 3, 8 where 3 is now
    /// set 7 and only 7 is available, the result is (0, 7) and (1, 7). Each copy stays a separate
    /// candidate, so more copies mean a higher chance.
    /// </summary>
    private List<(int BagIndex, int SetId)> FindAvailableItemSetsInShuffleBag(OrderedDictionary<int, int> availableSets) =>
        [.. GetItemSetIdsLeftInShuffleBag().Index().Where(entry => availableSets.ContainsKey(entry.Item))];

    /// <summary>
    /// Returns the item sets that are left in the bag. The bag contains the ids of the original sets, so they are replaced by the ids of
    /// the newer sets that the player gets now.
    /// </summary>
    private List<int> GetItemSetIdsLeftInShuffleBag() =>
        SavedTasks.ItemSetBagRemaining?.ConvertAll(_itemChainManager.GetSetIdInCurrentChainVersion) ?? [];

    private void RefillShuffleBagOfItemSets(TaskGenerationLevelConfig levelConfig)
    {
        // Assigned first, so that the bag is never null after this call. If the config has no item
        // set bag, it stays empty, the saved level is unchanged, and picks use random available
        // sets.
        SavedTasks.ItemSetBagRemaining = [];
        if (levelConfig.ItemSetBag == null)
            return;
        SavedTasks.ItemSetBagRemaining = CreateShuffleBag(levelConfig.ItemSetBag.Dict.OrderBy(entry => entry.Key));
        SavedTasks.ItemSetBagLevelBucket = levelConfig.Level;
        LogShuffleBagChange(
            $"Initialized ItemSet Bag for level {levelConfig.Level}. Content (active IDs): {string.Join(",", GetItemSetIdsLeftInShuffleBag())}"
        );
    }
}
