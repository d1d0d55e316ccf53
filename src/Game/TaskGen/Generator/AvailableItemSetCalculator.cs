namespace RibbonRoom;

/// <summary>Tells which item sets a task may ask for: those that the player's spawners make, less those that machines feed on.</summary>
public class AvailableItemSetCalculator
{
    private readonly BoardEntity _boardEntity;
    private readonly BoardData _boardData;
    private readonly ItemChainManager _itemChainManager = CurrentGame.Chains;
    private readonly HashSet<int> _excludedItemSets = [];

    public AvailableItemSetCalculator(BoardEntity boardEntity, BoardData boardData)
    {
        (_boardEntity, _boardData) = (boardEntity, boardData);
        var seen = boardEntity
            .Positions.Select(position => position.Item)
            .Concat(boardEntity.Inventory.InventoryItems)
            .Select(item => item.ToItemInfo().SetID)
            .Concat(_itemChainManager.GetAllLinksOrderedByUnlockLevel().Select(link => link.SpawnerSetId));
        foreach (int setId in seen.Distinct().SelectMany(SetsFedTo))
            _excludedItemSets.UnionWith([setId, _itemChainManager.GetActiveIDFromSetID(setId)]);
    }

    public IReadOnlySet<int> ExcludedItemSets => _excludedItemSets;

    /// <summary>The highest level of each set, by its active id.</summary>
    public OrderedDictionary<int, int> GetAvailableItemSets(List<int>? introTaskSetIds)
    {
        var barred = introTaskSetIds ?? [];
        var spawners = GetActiveSpawners().GroupBy(spawner => spawner.SetID).Select(set => set.MaxBy(spawner => spawner.Level)!).ToList();
        var sets = Collect(spawners.Where(spawner => !barred.Contains(spawner.SetID)));
        return sets.Count > 0 ? sets : Collect(spawners);

        OrderedDictionary<int, int> Collect(IEnumerable<BoardItemData> sources)
        {
            OrderedDictionary<int, int> result = [];
            HashSet<int> expanded = [];
            foreach (var source in sources)
                Expand(source, barred, expanded, result);
            return result;
        }
    }

    private static IEnumerable<BoardItemData> OutputsOf(BoardItemData? spawner) =>
        spawner is BoardItemSpawnerData or BoardItemPerishableSpawner
            ? spawner.GetSpawnedItems()!.Where(entry => entry is { itemData: not null, Probability: > 0 }).Select(entry => entry.itemData)
            : [];

    private IEnumerable<int> SetsFedTo(int setId) =>
        _boardData.GetBoardItemSetItems(setId) switch
        {
            [BoardItemProgressive progressive, ..] => progressive.Config.ProgressiveItemGoals.Select(goal =>
                new ItemInfo(goal.SetID, goal.Level).AsGivenBy(progressive.SetID).SetID
            ),
            [BoardItemChargeable { ChargeSetID: >= 1 } chargeable, ..] => [chargeable.ChargeSetID],
            _ => [],
        };

    // Retired items keep their definitions but carry an id of their own, and what they make is no longer asked for.
    private IEnumerable<BoardItemData> GetActiveSpawners() =>
        _boardEntity
            .Positions.Select(position => position.ActiveItem())
            .OfType<ItemEntity>()
            .Concat(_boardEntity.Inventory.InventoryItems)
            .SelectMany(item => SpawnersIn(_boardData.GetExactItemData(item.SetID, item.Level)))
            .Where(spawner => _itemChainManager.GetActiveIDFromSetID(spawner.SetID) == spawner.SetID);

    private IEnumerable<BoardItemData> SpawnersIn(BoardItemData? item) =>
        item switch
        {
            BoardItemSpawnerData => [item, .. OutputsOf(item).OfType<BoardItemPerishableSpawner>()],
            BoardItemPerishableSpawner => [item],
            BoardItemProgressive
            or BoardItemChargeable when _boardData.GetBoardItemSetItems(item.SetID) is [.., BoardItemPerishableSpawner top] => [top],
            _ => [],
        };

    private void Expand(BoardItemData spawner, List<int> barred, HashSet<int> expanded, OrderedDictionary<int, int> result)
    {
        foreach (var output in OutputsOf(spawner))
        {
            int setId = _itemChainManager.GetActiveIDFromSetID(output.SetID);
            if (_excludedItemSets.Contains(setId) || _excludedItemSets.Contains(output.SetID) || barred.Contains(setId))
                continue;
            var levels = _boardData.GetBoardItemSetItems(setId);
            if (levels is [.., var top] && OutputsOf(top).Any())
            {
                if (expanded.Add(setId))
                    Expand(top, barred, expanded, result);
            }
            else if (_itemChainManager.FindActiveLinkBySetID(setId) != null)
            {
                result[setId] = Math.Max(result.GetValueOrDefault(setId), levels?.Count ?? output.Level);
            }
        }
    }
}
