namespace VevazAzovaz.Rewards;

/// <summary>Turns each feature's own reward records into the game's rewards. The source is never changed.</summary>
public static partial class RewardDataConverter
{
    public static GameItemReward Convert(ItemInfo item) => new() { SetIDLevel = item.SetID < 1 ? "" : item.ToString() };

    public static GameItemReward Convert(BundleItemExtra extra) => Item(extra.SetID, extra.LevelID, extra.Amount);

    public static IReward Convert(EndlessTreasureItem item) => Item(item.SetId, item.Level, item.Quantity, item.Sorting);

    public static IReward Convert(EndlessTreasureBooster booster) => Booster(booster.Id, booster.Quantity, booster.Sorting);

    public static IReward Convert(EndlessTreasureUnlimitedEnergy energy) =>
        new GameUnlimitedEnergyReward { Level = energy.Level, Sorting = energy.Sorting };

    /// <summary>In a whole offer the items and boosters lose their Sorting.</summary>
    public static void Convert(EndlessTreasureOfferData offer, List<IReward> rewards)
    {
        rewards.AddRange(Each(offer.Items, item => Item(item.SetId, item.Level, item.Quantity)));
        rewards.AddRange(Each(offer.Boosters, booster => Booster(booster.Id, booster.Quantity)));
        if (offer.UnlimitedEnergy != null)
            rewards.Add(Convert(offer.UnlimitedEnergy));
    }

    public static IReward? Convert(DailySupplies.IReward? reward) =>
        reward switch
        {
            DailySupplies.ItemReward item => new GameItemReward { SetIDLevel = item.SetIDLevel },
            DailySupplies.BoosterReward booster => Booster(booster.ID, booster.Quantity),
            DailySupplies.CollectableReward currency => Currency(currency.ID, currency.Quantity),
            _ => null,
        };

    public static GameCollectableReward ConvertCollectable(
        BalanceShopConfigModel.BalanceTieredPackageModel package,
        CollectableType type
    ) =>
        type switch
        {
            CollectableType.Energy => Currency((int)type, package.EnergyAmount),
            CollectableType.Gem => Currency((int)type, package.GemAmount),
            CollectableType.Coin => Currency((int)type, 0),
            _ => Currency(0, 0),
        };

    /// <summary>Energy, gems, coins, items, boosters, numbered in this order. Unlimited energy is left out.</summary>
    public static List<IReward> Convert(LevelUpReward reward)
    {
        List<ISortedReward> parts =
        [
            .. Range(CollectableType.Energy, reward.MinEnergyCount, reward.MaxEnergyCount),
            .. Range(CollectableType.Gem, reward.MinGemCount, reward.MaxGemCount),
            .. Range(CollectableType.Coin, reward.MinCoinCount, reward.MaxCoinCount),
            .. Each(reward.Rewards, item => Item(item.ItemSet, item.ItemLevel, item.Amount)),
            .. Each(reward.Boosters, booster => Booster(booster.ID, booster.Amount)),
        ];
        foreach (var (position, part) in parts.Index())
            part.Sorting = position + 1;
        return [.. parts];

        static GameCollectableReward[] Range(CollectableType type, int min, int max) =>
            max < 1
                ? []
                : [new() { Id = (int)type, QuantityWeightList = [new() { Amount = min, Weight = 1 }, new() { Amount = max, Weight = 1 }] }];
    }

    private static GameItemReward Item(int setID, int level, int quantity, int sorting = 0) =>
        new()
        {
            SetIDLevel = $"{setID}_{level}",
            Quantity = quantity,
            Sorting = sorting,
        };

    private static GameCollectableReward Currency(int id, int quantity, int sorting = 0) =>
        new()
        {
            Id = id,
            Quantity = quantity,
            Sorting = sorting,
        };

    private static GameBoosterReward Booster(int id, int quantity, int sorting = 0) =>
        new()
        {
            Id = id,
            Quantity = quantity,
            Sorting = sorting,
        };

    private static List<TReward> Each<TRecord, TReward>(IEnumerable<TRecord>? records, Func<TRecord, TReward> convert) =>
        [.. records?.Where(record => record != null).Select(convert) ?? []];
}
