/*
 * Splits a collected item's currency among the reasons in its reward history, in proportion to the
 * merge weight of each reason's records. CalculateShares fills the list that GetShares copies;
 * without a history the list stays as it was.
 */
namespace RibbonRoom;

/// <summary>Divides the amount of a collected currency item among the sources of the items that were merged into it.</summary>
public sealed class CurrencySourceShares(ItemInfo gainedItemInfo, RewardHistoryEntity? rewardHistoryEntity)
{
    /// <summary>One source and its share of the amount.</summary>
    public sealed record SourceShare(string Reason, int Weight, float Amount);

    private List<SourceShare> _shares = [];

    public static int GetCurrencyAmount(ItemInfo itemInfo) =>
        (CurrentGame.ShownBoardData.GetBoardItemData(itemInfo) as BoardItemCollectable)?.GetRewardAmount() ?? 0;

    public void CalculateShares()
    {
        var history = rewardHistoryEntity?.HistoryRecordList;
        if (history == null)
            return;
        bool wasItemMerged = history.Count != 1;
        IEnumerable<RewardHistoryRecord> sourceRecords = wasItemMerged
            ? history.Where(record => !gainedItemInfo.Equals(record.ItemInfo))
            : history;
        // Records without a trigger share the reason "".
        var sources = sourceRecords
            .GroupBy(record => record.Trigger ?? "", (reason, records) => (Reason: reason, Weight: records.Sum(GetWeight)))
            .ToList();
        // For 10 currency from a level 3 and a level 1 item, the weights are 4 and 1, so the
        // shares are 8 and 2.
        var amountPerWeight = (float)GetCurrencyAmount(gainedItemInfo) / sources.Sum(source => source.Weight);
        _shares = sources.ConvertAll(source => new SourceShare(source.Reason, source.Weight, amountPerWeight * source.Weight));
    }

    public List<SourceShare> GetShares() => [.. _shares];

    /// <summary>
    /// Each level doubles the weight: level 1 gives 1, level 4 gives 8. Levels below 1 count as
    /// level 1.
    /// </summary>
    private static int GetWeight(RewardHistoryRecord record) => 1 << Math.Max(0, record.ItemInfo.Level - 1);
}
