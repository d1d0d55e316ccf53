namespace VevazAzovaz.Shop;

/// <summary>What a package holds. Granting, showing and flying all read this, so they cannot disagree.</summary>
public sealed record PackageContents(int Gems = 0, int Energy = 0)
{
    public IReadOnlyList<BundleBoosterExtra> Boosters { get; init; } = [];
    public IReadOnlyList<BundleItemExtra> Items { get; init; } = [];

    /// <summary>The items that the player gets: those of a feature that is not running are dropped.</summary>
    public IEnumerable<BundleItemExtra> DeliverableItems =>
        Items.Where(item =>
            item.Amount > 0
            && (!ItemRewardConvertHandler.IsFeatureItemActive(new(item.SetID, item.LevelID), out var feature) || feature.IsActive)
        );

    /// <param name="countByID">Entry i is the count of booster i + 1.</param>
    public static List<BundleBoosterExtra> BoostersOf(IEnumerable<int> countByID) =>
        [.. countByID.Select((count, i) => new BundleBoosterExtra { BoosterID = i + 1, Amount = count }).Where(entry => entry.Amount > 0)];

    public List<IReward> ToRewards()
    {
        List<IReward> rewards = [];
        if (Gems > 0)
            rewards.Add(new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = Gems });
        if (Energy > 0)
            rewards.Add(new GameCollectableReward { Id = (int)CollectableType.Energy, Quantity = Energy });
        rewards.AddRange(Boosters.Select(booster => new GameBoosterReward { Id = booster.BoosterID, Quantity = booster.Amount }));
        rewards.AddRange(
            DeliverableItems.Select(item => new GameItemReward { SetIDLevel = $"{item.SetID}_{item.LevelID}", Quantity = item.Amount })
        );
        return rewards;
    }

    public List<RewardData> ToFlights(BoardData board)
    {
        List<RewardData> flights =
        [
            .. DeliverableItems
                .Where(item => !item.IsIapBundleItemFeaturePurchaseHandler())
                .Select(item => RewardData.GetItemRewardData(board, item.SetID, item.LevelID, item.Amount)),
            .. Boosters.Select(booster => RewardData.GetBoosterRewardData(booster.BoosterID, booster.Amount)),
        ];
        if (Gems > 0)
            flights.Add(RewardData.GetCollectableRewardData(board, board.GemSetID, 1, Gems));
        if (Energy > 0)
            flights.Add(RewardData.GetCollectableRewardData(board, board.EnergySetID, 1, Energy));
        flights.Max()?.Last = true;
        return flights;
    }
}
