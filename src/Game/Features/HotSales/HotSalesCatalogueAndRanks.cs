using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>An item that can be on sale.</summary>
public sealed record HotSalesProduct(ItemInfo ItemInfo, int GemCost, bool CanBeBoughtByWatchingAd);

/// <summary>
/// A table with a value for each level of some item sets. A set's values are also found under the id that the set gets when it is archived,
/// and under the ids of newer sets that replace it on the board.
/// </summary>
public abstract class HotSalesItemTable<T>
{
    protected OrderedDictionary<int, Dictionary<int, T>> ValuesBySetIdAndLevel { get; } = [];

    public bool ContainsItemSet(int itemSetId) => FindValuesByLevel(itemSetId) != null;

    public bool TryGetValue(ItemInfo item, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        return FindValuesByLevel(item.SetID)?.TryGetValue(item.Level, out value) == true;
    }

    /// <summary>Adds the values of an item set. If two sets share an id, the first one wins. A level must not be listed twice.</summary>
    protected void AddValuesOfItemSet(int itemSetId, IEnumerable<(string SetIDLevel, T Value)> valuesByItem) =>
        ValuesBySetIdAndLevel.TryAdd(
            itemSetId,
            valuesByItem.ToDictionary(item => ItemKeyConverter.ParseItemInfo(item.SetIDLevel).Level, item => item.Value)
        );

    private Dictionary<int, T>? FindValuesByLevel(int itemSetId) =>
        ValuesBySetIdAndLevel.GetValueOrDefault(ItemChainManager.GetSetIdBeforeArchiving(itemSetId))
        ?? ValuesBySetIdAndLevel.GetValueOrDefault(ItemChainManager.GetSetIdInFirstChainVersion(itemSetId));
}

/// <summary>The items that can be on sale, and their prices.</summary>
public sealed class HotSalesCatalogue : HotSalesItemTable<HotSalesProduct>
{
    public HotSalesCatalogue(HotSalesCatalogueConfig config)
    {
        foreach (var set in config.CatalogueSetList)
        {
            AddValuesOfItemSet(
                set.ItemSetID,
                set.Items.Select(item =>
                    (item.SetIDLevel, new HotSalesProduct(ItemKeyConverter.ParseItemInfo(item.SetIDLevel), item.GemCost, item.Rewarded))
                )
            );
        }
    }

    /// <summary>
    /// Returns the products of each set. If a newer set has replaced a set on the board, the products become items of the newer set. They
    /// are left out if the newer set has its own rows.
    /// </summary>
    public List<(int SetID, List<HotSalesProduct> Items)> GetProductsByItemSet()
    {
        List<(int, List<HotSalesProduct>)> itemSets = [];
        foreach (var (setID, productsByLevel) in ValuesBySetIdAndLevel)
        {
            int activeSetID = CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(setID);
            bool isReplaced = activeSetID != setID;
            bool hasReplacementOwnRows = isReplaced && ValuesBySetIdAndLevel.ContainsKey(activeSetID);
            if (hasReplacementOwnRows)
                continue;
            var products = productsByLevel.Select(row => row.Value with { ItemInfo = new(activeSetID, row.Key) });
            itemSets.Add((activeSetID, products.ToList()));
        }
        return itemSets;
    }
}

/// <summary>Ranks the items that tasks require. Items with a higher rank are offered first.</summary>
public sealed class HotSalesItemRanks : HotSalesItemTable<int>
{
    public HotSalesItemRanks(HotSalesRankConfig config)
    {
        foreach (var set in config.RankSetList)
            AddValuesOfItemSet(set.ItemSetID, set.Items.Select(item => (item.SetIDLevel, item.Value)));
    }

    /// <summary>Returns the items that have a rank, the highest first.</summary>
    public IEnumerable<ItemInfo> GetRankedItemsHighestFirst(IEnumerable<ItemInfo> items)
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
