using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>An item that may be on sale.</summary>
public sealed record HotSalesProduct(ItemInfo ItemInfo, int GemCost, bool IsAvailableForAd);

/// <summary>A value for each level of some item sets. A chain that was archived or replaced still finds its rows.</summary>
public abstract class HotSalesTable<T>
{
    protected OrderedDictionary<int, Dictionary<int, T>> ValuesBySetId { get; } = [];

    public bool ContainsItemSet(int setID) => FindValuesByLevel(setID) != null;

    public bool TryGetValue(ItemInfo item, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        return FindValuesByLevel(item.SetID)?.TryGetValue(item.Level, out value) == true;
    }

    /// <summary>Of two sets with one id the first holds; a level that is listed twice is a fault of the configuration.</summary>
    protected void AddItemSet(int setID, IEnumerable<(string SetIDLevel, T Value)> items) =>
        ValuesBySetId.TryAdd(setID, items.ToDictionary(item => ItemKeyParser.ParseItemInfo(item.SetIDLevel).Level, item => item.Value));

    private Dictionary<int, T>? FindValuesByLevel(int setID) =>
        ValuesBySetId.GetValueOrDefault(ItemChainManager.GetSetIDFromArchivedID(setID))
        ?? ValuesBySetId.GetValueOrDefault(ItemChainManager.GetDefaultSetIDFromArchivedID(setID));
}

/// <summary>What may be on sale, and for how much.</summary>
public sealed class HotSalesCatalogue : HotSalesTable<HotSalesProduct>
{
    public HotSalesCatalogue(HotSalesCatalogueConfig config)
    {
        foreach (var set in config.CatalogueSetList)
        {
            AddItemSet(
                set.ItemSetID,
                set.Items.Select(item =>
                    (item.SetIDLevel, new HotSalesProduct(ItemKeyParser.ParseItemInfo(item.SetIDLevel), item.GemCost, item.Rewarded))
                )
            );
        }
    }

    /// <summary>The sets under the ids of the chains now in play. A chain's own rows go before those it inherits.</summary>
    public List<(int SetID, List<HotSalesProduct> Items)> GetProductsByItemSet()
    {
        List<(int, List<HotSalesProduct>)> itemSets = [];
        foreach (var (setID, productsByLevel) in ValuesBySetId)
        {
            int activeSetID = CurrentGame.ItemChains.GetActiveLinkSetID(setID);
            bool isReplacedByOwnRows = activeSetID != setID && ValuesBySetId.ContainsKey(activeSetID);
            if (isReplacedByOwnRows)
                continue;
            var products = productsByLevel.Select(row => row.Value with { ItemInfo = new(activeSetID, row.Key) });
            itemSets.Add((activeSetID, products.ToList()));
        }
        return itemSets;
    }
}

/// <summary>Which wishes of the tasks are helped first.</summary>
public sealed class HotSalesItemRanks : HotSalesTable<int>
{
    public HotSalesItemRanks(HotSalesRankConfig config)
    {
        foreach (var set in config.RankSetList)
            AddItemSet(set.ItemSetID, set.Items.Select(item => (item.SetIDLevel, item.Value)));
    }

    /// <summary>The items that have a rank, the best first.</summary>
    public IEnumerable<ItemInfo> SortByRankValue(IEnumerable<ItemInfo> items)
    {
        List<(ItemInfo Item, int Rank)> rankedItems = [];
        foreach (var item in items)
            if (TryGetValue(item, out int rank))
                rankedItems.Add((item, rank));
        return rankedItems
            .OrderByDescending(ranked => ranked.Rank)
            .ThenByDescending(ranked => ranked.Item.SetID)
            .ThenByDescending(ranked => ranked.Item.Level)
            .Select(ranked => ranked.Item);
    }
}
