/*
 * Works out which item sets tasks may ask for by following what the player's spawners produce. The
 * constructor collects once the sets that machines consume. GetMaxLevelsByItemSetId then reads the
 * owned spawners anew on each call and walks through their outputs, including spawners that are
 * themselves spawned. Set ids are translated to the current chain version on the way, so results
 * and exclusions must be compared with translated ids.
 */
namespace RibbonRoom;

/// <summary>
/// Finds the item sets that tasks can require. These are the sets that the player's spawners produce, except those that are used to build
/// or charge machines.
/// </summary>
public class TaskItemSetFinder
{
    private readonly PlayerSave _playerSave;
    private readonly BoardData _boardData;
    private readonly ItemChainManager _itemChainManager = CurrentGame.ItemChains;
    /// <summary>
    /// Holds both the consumed id and its id in the current chain version, so a lookup with either
    /// one matches.
    /// </summary>
    private readonly HashSet<int> _excludedItemSetIds = [];

    public TaskItemSetFinder(PlayerSave playerSave, BoardData boardData)
    {
        _playerSave = playerSave;
        // Must be assigned before the loop below, which reads it through
        // GetSetIdsConsumedByMachine.
        _boardData = boardData;
        var heldSetIds = playerSave.GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory).Select(item => item.SetID);
        var spawnerSetIds = _itemChainManager.GetChainVersionsSortedByUnlockLevel().Select(link => link.SpawnerSetId);
        // Includes the spawner sets of all listed chain versions, so the inputs of a machine are
        // excluded even before the player owns it.
        var possibleMachines = heldSetIds.Concat(spawnerSetIds).Distinct();
        foreach (int consumedSetId in possibleMachines.SelectMany(GetSetIdsConsumedByMachine))
        {
            _excludedItemSetIds.Add(consumedSetId);
            _excludedItemSetIds.Add(_itemChainManager.GetSetIdInCurrentChainVersion(consumedSetId));
        }
    }

    public IReadOnlySet<int> ExcludedItemSetIds => _excludedItemSetIds;

    /// <summary>
    /// Returns the item sets that tasks can require, with the highest item level of each set. The key is the id of the set that the player
    /// currently gets, because newer item sets can replace older ones.
    /// </summary>
    /// <param name="setIdsBeingIntroduced">The item sets that only intro tasks can require now.</param>
    public OrderedDictionary<int, int> GetMaxLevelsByItemSetId(List<int> setIdsBeingIntroduced)
    {
        // Only the highest spawner of each set counts: with levels 3 and 5 of a set, just the
        // outputs of level 5 are used.
        var spawners = GetOwnedSpawners()
            .GroupBy(spawner => spawner.SetID)
            .Select(spawnersOfSet => spawnersOfSet.MaxBy(spawner => spawner.Level)!)
            .ToList();
        var knownSpawners = spawners.Where(spawner => !setIdsBeingIntroduced.Contains(spawner.SetID));
        var maxLevels = CollectMaxLevels(knownSpawners);
        // If the other spawners yield nothing, those being introduced are used as well. Their
        // outputs are still skipped if the output set itself is being introduced.
        return maxLevels.Count > 0 ? maxLevels : CollectMaxLevels(spawners);

        OrderedDictionary<int, int> CollectMaxLevels(IEnumerable<BoardItemData> usedSpawners)
        {
            OrderedDictionary<int, int> result = [];
            // New for each pass, so that the second pass does not skip spawners that the first one
            // visited.
            HashSet<int> visitedSetIds = [];
            foreach (var spawner in usedSpawners)
                AddItemSetsFromSpawner(spawner, setIdsBeingIntroduced, visitedSetIds, result);
            return result;
        }
    }

    /// <summary>
    /// Other items and null yield nothing, so callers can use the result as a test for a spawner.
    /// Entries without an item or with a probability of 0 do not count.
    /// </summary>
    private static IEnumerable<BoardItemData> GetSpawnedItemData(BoardItemData? spawner) =>
        spawner is RechargingSpawnerBoardItem or PerishableSpawnerBoardItem
            ? spawner.GetSpawnableItems()!.Where(entry => entry is { Item: not null, Probability: > 0 }).Select(entry => entry.Item)
            : [];

    /// <summary>
    /// The first item of the set decides which kind of machine it is. An unknown set, for which the
    /// lookup gives null or an empty list, falls to the last case and consumes nothing.
    /// </summary>
    private IEnumerable<int> GetSetIdsConsumedByMachine(int machineSetId) =>
        _boardData.FindItems(machineSetId) switch
        {
            [MachineBoardItem progressive, ..] => progressive.Config.ProgressiveItemGoals.Select(goal =>
                new ItemInfo(goal.SetID, goal.Level).ToVersionMadeBySpawner(progressive.SetID).SetID
            ),
            [ChargeableBoardItem { ChargeSetID: >= 1 } chargeable, ..] => [chargeable.ChargeSetID],
            _ => [],
        };

    // Returns the player's spawners, except retired ones, which newer ones have replaced.
    private IEnumerable<BoardItemData> GetOwnedSpawners() =>
        _playerSave
            .GetOwnedItems(ItemPlaces.AccessibleOnBoard | ItemPlaces.Inventory)
            .SelectMany(item => GetSpawnersProvidedByItem(_boardData.GetItemData(item)))
            .Where(spawner => _itemChainManager.GetSetIdInCurrentChainVersion(spawner.SetID) == spawner.SetID);

    private IEnumerable<BoardItemData> GetSpawnersProvidedByItem(BoardItemData? item)
    {
        // The perishable spawners that it produces are added, so that their outputs count even if
        // the player holds none of them now.
        if (item is RechargingSpawnerBoardItem)
            return [item, .. GetSpawnedItemData(item).OfType<PerishableSpawnerBoardItem>()];
        if (item is PerishableSpawnerBoardItem)
            return [item];
        if (item is not (MachineBoardItem or ChargeableBoardItem))
            return [];
        // An owned machine counts as the last item of its set, provided that this is a perishable
        // spawner. So its outputs are available to tasks before the machine reaches that level.
        var finishedMachine = _boardData.FindItems(item.SetID)?.LastOrDefault();
        return finishedMachine is PerishableSpawnerBoardItem ? [finishedMachine] : [];
    }

    private void AddItemSetsFromSpawner(
        BoardItemData spawner,
        List<int> setIdsBeingIntroduced,
        HashSet<int> visitedSetIds,
        OrderedDictionary<int, int> maxLevelsByItemSetId
    )
    {
        foreach (var output in GetSpawnedItemData(spawner))
        {
            int setId = _itemChainManager.GetSetIdInCurrentChainVersion(output.SetID);
            // Both ids are checked, because the spawner may still name an older version of the
            // set.
            bool isExcluded = _excludedItemSetIds.Contains(setId) || _excludedItemSetIds.Contains(output.SetID);
            if (isExcluded || setIdsBeingIntroduced.Contains(setId))
                continue;
            // The number of levels becomes the maximum level of the set, so 8 entries give level
            // 8. If the set has no item data, the highest level that a spawner directly produces
            // is used.
            var levels = _boardData.FindItems(setId);
            var topLevel = levels?.LastOrDefault();
            bool isSpawner = topLevel != null && GetSpawnedItemData(topLevel).Any();
            // A set whose last item spawns something is not required by tasks itself. The sets
            // that it produces take its place.
            if (isSpawner)
            {
                // Ends the recursion if spawners produce each other, because each set is entered
                // only once.
                bool isNewSpawner = visitedSetIds.Add(setId);
                if (isNewSpawner)
                    AddItemSetsFromSpawner(topLevel!, setIdsBeingIntroduced, visitedSetIds, maxLevelsByItemSetId);
            }
            else if (_itemChainManager.FindActiveChainVersionBySetId(setId) != null)
                maxLevelsByItemSetId[setId] = Math.Max(maxLevelsByItemSetId.GetValueOrDefault(setId), levels?.Count ?? output.Level);
        }
    }
}
