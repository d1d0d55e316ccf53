/*
 * Works out which item sets a task may ask for and the highest level of each. The constructor
 * takes one snapshot of the sets that machines consume. GetMaxLevelsByItemSetId then reads the
 * board and inventory anew on each call, reduces them to spawners, and follows what those spawn
 * through AddProducedSets, leaving out the snapshot's sets. Items placed after construction
 * therefore add spawners but no exclusions.
 */
namespace RibbonRoom;

/// <summary>Tells which item sets a task may ask for: those that the player's spawners make, less those that machines feed on.</summary>
public class AvailableItemSetCalculator
{
    private readonly BoardEntity _boardEntity;
    private readonly BoardData _boardData;
    private readonly ItemChainManager _itemChainManager = CurrentGame.ItemChains;
    private readonly HashSet<int> _excludedItemSetIds = [];

    public AvailableItemSetCalculator(BoardEntity boardEntity, BoardData boardData)
    {
        (_boardEntity, _boardData) = (boardEntity, boardData);
        // Machines are looked for among the player's items and also among the spawner sets of all
        // chain links, so a machine can exclude its inputs before the player holds it.
        var seen = boardEntity
            .Positions.Select(position => position.Item)
            .Concat(boardEntity.Inventory.InventoryItems)
            .Select(item => item.ToItemInfo().SetID)
            .Concat(_itemChainManager.GetAllLinksOrderedByUnlockLevel().Select(link => link.SpawnerSetId));
        // Both the id as consumed and its active counterpart go in, because AddProducedSets tests
        // an output under both.
        foreach (int setId in seen.Distinct().SelectMany(GetSetIdsConsumedByMachine))
            _excludedItemSetIds.UnionWith([setId, _itemChainManager.GetActiveLinkSetID(setId)]);
    }

    public IReadOnlySet<int> ExcludedItemSetIds => _excludedItemSetIds;

    /// <summary>The highest level of each set, by its active id.</summary>
    public OrderedDictionary<int, int> GetMaxLevelsByItemSetId(List<int>? introTaskSetIds)
    {
        var barred = introTaskSetIds ?? [];
        // Only the highest-level spawner of a set counts: with levels 3 and 5 on the board, the
        // outputs of level 5 alone are followed.
        var spawners = GetActiveSpawners().GroupBy(spawner => spawner.SetID).Select(set => set.MaxBy(spawner => spawner.Level)!).ToList();
        var sets = Collect(spawners.Where(spawner => !barred.Contains(spawner.SetID)));
        // When the intro sets' own spawners are the only ones that yield anything, they are let in
        // as sources. The intro sets stay barred as outputs in both passes, so the result can
        // still be empty.
        return sets.Count > 0 ? sets : Collect(spawners);

        OrderedDictionary<int, int> Collect(IEnumerable<BoardItemData> sources)
        {
            OrderedDictionary<int, int> result = [];
            // New for each pass; sets expanded in the first pass would otherwise be skipped in the
            // second.
            HashSet<int> expanded = [];
            foreach (var source in sources)
                AddProducedSets(source, barred, expanded, result);
            return result;
        }
    }

    private static IEnumerable<BoardItemData> GetSpawnedItemData(BoardItemData? spawner) =>
        spawner is BoardItemSpawnerData or BoardItemPerishableSpawner
            ? spawner.GetSpawnedItems()!.Where(entry => entry is { itemData: not null, Probability: > 0 }).Select(entry => entry.itemData)
            : [];

    /// <summary>
    /// The first item of a set decides whether it is a machine. Goal sets are translated to the
    /// variant that belongs to this machine before they are returned.
    /// </summary>
    private IEnumerable<int> GetSetIdsConsumedByMachine(int setId) =>
        _boardData.FindItems(setId) switch
        {
            [BoardItemProgressive progressive, ..] => progressive.Config.ProgressiveItemGoals.Select(goal =>
                new ItemInfo(goal.SetID, goal.Level).ToItemInfoSpawnedBy(progressive.SetID).SetID
            ),
            [BoardItemChargeable { ChargeSetID: >= 1 } chargeable, ..] => [chargeable.ChargeSetID],
            _ => [],
        };

    // Retired items keep their definitions but carry an id of their own, and what they make is no longer asked for.
    private IEnumerable<BoardItemData> GetActiveSpawners() =>
        _boardEntity
            .Positions.Select(position => position.GetActiveItem())
            .OfType<ItemEntity>()
            .Concat(_boardEntity.Inventory.InventoryItems)
            .SelectMany(item => GetSpawnersOfItem(_boardData.GetExactItemData(item.SetID, item.Level)))
            .Where(spawner => _itemChainManager.GetActiveLinkSetID(spawner.SetID) == spawner.SetID);

    /// <summary>
    /// A spawner also brings in the perishable spawners that it gives directly. A progressive or
    /// chargeable item counts as its set's last item when that is a perishable spawner, whatever
    /// level the player has reached.
    /// </summary>
    private IEnumerable<BoardItemData> GetSpawnersOfItem(BoardItemData? item) =>
        item switch
        {
            BoardItemSpawnerData => [item, .. GetSpawnedItemData(item).OfType<BoardItemPerishableSpawner>()],
            BoardItemPerishableSpawner => [item],
            BoardItemProgressive or BoardItemChargeable when _boardData.FindItems(item.SetID) is [.., BoardItemPerishableSpawner top] =>
            [
                top,
            ],
            _ => [],
        };

    private void AddProducedSets(
        BoardItemData spawner,
        List<int> excludedSetIds,
        HashSet<int> visitedSetIds,
        OrderedDictionary<int, int> result
    )
    {
        foreach (var output in GetSpawnedItemData(spawner))
        {
            int setId = _itemChainManager.GetActiveLinkSetID(output.SetID);
            if (_excludedItemSetIds.Contains(setId) || _excludedItemSetIds.Contains(output.SetID) || excludedSetIds.Contains(setId))
                continue;
            var levels = _boardData.FindItems(setId);
            // A set whose last item spawns something is a step on the way, not a goal: its
            // products are collected in its place.
            if (levels is [.., var top] && GetSpawnedItemData(top).Any())
            {
                // Each set is expanded once, which ends the recursion when spawners produce each
                // other.
                if (visitedSetIds.Add(setId))
                    AddProducedSets(top, excludedSetIds, visitedSetIds, result);
            }
            else if (_itemChainManager.FindActiveLinkBySetID(setId) != null)
            {
                // The level is the number of items in the set, so a chain of 8 gives 8 even if the
                // spawner drops level 1. The output's own level serves only when no item list is
                // found.
                result[setId] = Math.Max(result.GetValueOrDefault(setId), levels?.Count ?? output.Level);
            }
        }
    }
}
