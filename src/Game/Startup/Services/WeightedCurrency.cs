namespace RibbonRoom;

/// <summary>Splits what a collected currency item is worth among the sources of the items it was merged from.</summary>
public sealed class WeightedCurrency(ItemInfo gainedItemInfo, RewardHistoryEntity? rewardHistoryEntity)
{
    /// <summary>One source and its share of the amount.</summary>
    public sealed record Entry(string Trigger, int Weight, float WeightAmount);

    private List<Entry> _entries = [];

    public static int GetAmount(ItemInfo itemInfo) =>
        (CurrentGame.ShownBoardData.GetBoardItemData(itemInfo) as BoardItemCollectable)?.RewardAmount() ?? 0;

    public void CalculateWeights()
    {
        if (rewardHistoryEntity?.HistoryRecordList is not { } history)
            return;
        var weights = history
            .Where(record => history.Count == 1 || !gainedItemInfo.Equals(record.ItemInfo))
            .GroupBy(record => record.Trigger ?? "", (trigger, records) => (trigger, weight: records.Sum(WeightOf)))
            .ToList();
        var amountPerWeight = (float)GetAmount(gainedItemInfo) / weights.Sum(source => source.weight);
        _entries = weights.ConvertAll(source => new Entry(source.trigger, source.weight, amountPerWeight * source.weight));
    }

    public List<Entry> GetEntryList() => [.. _entries];

    private static int WeightOf(RewardHistoryRecord record) => 1 << Math.Max(0, record.ItemInfo.Level - 1);
}
