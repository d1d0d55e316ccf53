/*
 * Converts a level-up's reward and holds the factories that the class's other conversions share.
 * Convert collects the parts in a fixed order and then numbers them, so their order in the list
 * becomes their Sorting. Amounts given as a range stay undrawn here and are settled when the
 * reward's quantity is drawn.
 */
namespace VevazAzovaz.Rewards;

/// <summary>Turns each feature's own reward records into the game's rewards. The source is never changed.</summary>
public static partial class RewardDataConverter
{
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
        // Numbers only the parts that exist: without gems, energy is 1 and coins are 2, with no
        // gap.
        foreach (var (position, part) in parts.Index())
            part.Sorting = position + 1;
        return [.. parts];

        // Two points of equal weight span the range. From 2 to 5 the draw fills in 3 and 4 and
        // counts both ends twice, so 2 and 5 come up twice as often as 3 or 4. A max below 1 gives
        // no part.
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
