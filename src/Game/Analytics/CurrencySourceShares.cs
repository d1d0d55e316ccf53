namespace RibbonRoom;

/// <summary>Splits what a collected currency item is worth among the sources of the items it was merged from.</summary>
public sealed class CurrencySourceShares(ItemInfo gainedItemInfo, RewardHistoryEntity? rewardHistoryEntity)
{
    /// <summary>One source and its share of the amount.</summary>
    public sealed record SourceShare(string Reason, int Weight, float Amount);

    private List<SourceShare> _shares = [];

    public static int GetCurrencyAmount(ItemInfo itemInfo) =>
        (CurrentGame.ShownBoardData.GetBoardItemData(itemInfo) as BoardItemCollectable)?.GetRewardAmount() ?? 0;

    public void CalculateShares()
    {
        if (rewardHistoryEntity?.HistoryRecordList is not { } history)
            return;
        var weights = history
            .Where(record => history.Count == 1 || !gainedItemInfo.Equals(record.ItemInfo))
            .GroupBy(record => record.Trigger ?? "", (trigger, records) => (trigger, weight: records.Sum(GetWeight)))
            .ToList();
        var amountPerWeight = (float)GetCurrencyAmount(gainedItemInfo) / weights.Sum(source => source.weight);
        _shares = weights.ConvertAll(source => new SourceShare(source.trigger, source.weight, amountPerWeight * source.weight));
    }

    public List<SourceShare> GetShares() => [.. _shares];

    private static int GetWeight(RewardHistoryRecord record) => 1 << Math.Max(0, record.ItemInfo.Level - 1);
}
