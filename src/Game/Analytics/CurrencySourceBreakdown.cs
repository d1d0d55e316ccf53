/*
 * Splits the currency value of one collected item by the reasons that its source items came from.
 * DivideAmountAmongSources must run before GetSourceAmounts, which otherwise returns an empty
 * list. Each reason is weighted by the number of level-one items that its records stand for.
 */
namespace RibbonRoom;

/// <summary>Divides the currency from a collected item among the sources of all items that were merged into the collected item.</summary>
public sealed class CurrencySourceBreakdown(ItemInfo gainedItemInfo, ItemOriginHistoryEntity? rewardHistoryEntity)
{
    public sealed record SourceAmount(string Reason, int ItemValueInLevelOneItems, float Amount);

    private List<SourceAmount> _sourceAmounts = [];

    public static int GetCurrencyAmountOfItem(ItemInfo itemInfo) =>
        (CurrentGame.ShownBoardData.GetItemInCurrentChainVersion(itemInfo) as CollectableBoardItem)?.GetRewardAmount() ?? 0;

    public void DivideAmountAmongSources()
    {
        var history = rewardHistoryEntity?.HistoryRecordList;
        if (history == null)
            return;
        bool hasSingleOrigin = history.Count == 1;
        // Records equal to the collected item count as merge results and are left out, so that
        // their value isn't counted twice. A lone record is kept even if it equals the item, since
        // no source would be left otherwise.
        IEnumerable<ItemOriginRecord> sourceRecords = hasSingleOrigin ? history : history.Where(record => !IsMergeResult(record));
        var sources = sourceRecords
            .GroupBy(
                record => record.Trigger ?? "",
                (reason, records) => (Reason: reason, Weight: records.Sum(CountLevelOneItemsNeededForItem))
            )
            .ToList();
        // The cast keeps fractions: 20 currency with weights 3 and 1 gives 5 per weight, so 15 and
        // 5.
        var amountPerWeight = (float)GetCurrencyAmountOfItem(gainedItemInfo) / sources.Sum(source => source.Weight);
        _sourceAmounts = sources.ConvertAll(source => new SourceAmount(source.Reason, source.Weight, amountPerWeight * source.Weight));
    }

    public List<SourceAmount> GetSourceAmounts() => [.. _sourceAmounts];

    private bool IsMergeResult(ItemOriginRecord record) => gainedItemInfo.Equals(record.ItemInfo);

    private static int CountLevelOneItemsNeededForItem(ItemOriginRecord record) =>
        MergeRules.CountLevelOneItems(Math.Max(1, record.ItemInfo.Level));
}
