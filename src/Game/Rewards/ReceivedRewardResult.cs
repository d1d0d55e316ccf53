namespace VevazAzovaz.Rewards;

/// <summary>What a grant really gave, with the amounts as they were drawn.</summary>
public readonly struct ReceivedRewardResult()
{
    private readonly List<IReceivedRewardResult> _received = [];

    /// <summary>Sums what is the same: currencies first, then boosters, then items, each in the order of first appearance.</summary>
    public static IEnumerable<IReceivedRewardResult> Combine(IReadOnlyList<IReceivedRewardResult> list) =>
        [
            .. list.OfType<ReceivedCurrencyRewardResult>()
                .GroupBy(part => part.CurrencyType)
                .Select(same => new ReceivedCurrencyRewardResult(same.Key, same.Sum(part => part.Amount))),
            .. list.OfType<ReceivedBoosterReward>()
                .GroupBy(part => part.BoosterID)
                .Select(same => new ReceivedBoosterReward(same.Key, same.Sum(part => part.Amount))),
            .. list.OfType<ReceivedItemReward>()
                .GroupBy(part => part.ItemInfo)
                .Select(same => new ReceivedItemReward(same.Key, same.Sum(part => part.Amount))),
            .. list.Where(part => part is not (ReceivedCurrencyRewardResult or ReceivedBoosterReward or ReceivedItemReward)),
        ];

    public void AddReward(IReceivedRewardResult? result)
    {
        if (result != null)
            _received.Add(result);
    }

    public IReadOnlyList<IReceivedRewardResult> GetRewards() => _received ?? [];

    public IEnumerable<IReceivedRewardResult> Combine() => Combine(GetRewards());
}
