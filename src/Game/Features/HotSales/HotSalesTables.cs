using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>An item that may be on sale.</summary>
public sealed record HotSalesProduct(ItemInfo ItemInfo, int GemCost, bool Rewarded);

/// <summary>A value for each level of some item sets. A chain that was archived or replaced still finds its rows.</summary>
public abstract class HotSalesTable<T>
{
    protected OrderedDictionary<int, Dictionary<int, T>> Sets { get; } = [];

    public bool Contains(int setID) => FindSet(setID) != null;

    public bool TryGetItemConfig(ItemInfo item, [MaybeNullWhen(false)] out T config)
    {
        config = default;
        return FindSet(item.SetID)?.TryGetValue(item.Level, out config) == true;
    }

    /// <summary>Of two sets with one id the first holds; a level that is listed twice is a fault of the configuration.</summary>
    protected void AddSet(int setID, IEnumerable<(string SetIDLevel, T Value)> items) =>
        Sets.TryAdd(setID, items.ToDictionary(item => StringUtils.ParseSetIDAndLevelItemInfo(item.SetIDLevel).Level, item => item.Value));

    private Dictionary<int, T>? FindSet(int setID) =>
        Sets.GetValueOrDefault(ItemChainManager.GetSetIDFromArchivedID(setID))
        ?? Sets.GetValueOrDefault(ItemChainManager.GetDefaultSetIDFromArchivedID(setID));
}

/// <summary>What may be on sale, and for how much.</summary>
public sealed class HotSalesCatalogueService : HotSalesTable<HotSalesProduct>
{
    public HotSalesCatalogueService(HotSalesCatalogueConfig config)
    {
        foreach (var set in config.CatalogueSetList)
        {
            AddSet(
                set.ItemSetID,
                set.Items.Select(item =>
                    (
                        item.SetIDLevel,
                        new HotSalesProduct(StringUtils.ParseSetIDAndLevelItemInfo(item.SetIDLevel), item.GemCost, item.Rewarded)
                    )
                )
            );
        }
    }

    /// <summary>The sets under the ids of the chains now in play. A chain's own rows go before those it inherits.</summary>
    public List<(int SetID, List<HotSalesProduct> Items)> GetValues() =>
        [
            .. from set in Sets
            let active = CurrentGame.Chains.GetActiveIDFromSetID(set.Key)
            where active == set.Key || !Sets.ContainsKey(active)
            select (active, set.Value.Select(row => row.Value with { ItemInfo = new(active, row.Key) }).ToList()),
        ];
}

/// <summary>Which wishes of the tasks are helped first.</summary>
public sealed class HotSalesRankService : HotSalesTable<int>
{
    public HotSalesRankService(HotSalesRankConfig config)
    {
        foreach (var set in config.RankSetList)
            AddSet(set.ItemSetID, set.Items.Select(item => (item.SetIDLevel, item.Value)));
    }

    /// <summary>The items that have a rank, the best first.</summary>
    public IEnumerable<ItemInfo> SortByRankValue(IEnumerable<ItemInfo> items) =>
        from item in items
        let value = TryGetItemConfig(item, out int found) ? found : (int?)null
        where value != null
        orderby value descending, item.SetID descending, item.Level descending
        select item;
}
