/*
 * Converts the configured rewards of the daily challenge to the game's own reward types, carrying
 * over weights instead of a drawn amount. A chest converts its contents with the overloads for
 * items, currencies and boosters, and all weights pass through GetQuantityWeightList.
 */
using VevazAzovaz.DailyChallenge;

namespace VevazAzovaz.Rewards;

// Rewards of the daily challenge have no fixed amount, only weights.
public static partial class RewardDataConverter
{
    /// <summary>
    /// Set and level are joined into one key, so level 3 of set 12 becomes "12_3".
    /// </summary>
    public static GameItemReward Convert(ItemReward item) =>
        new()
        {
            SetIDLevel = $"{item.SetId}_{item.Level}",
            Sorting = item.Sorting,
            QuantityWeightList = GetQuantityWeightList(item.QuantityWeightList),
        };

    public static GameCollectableReward Convert(CollectableReward currency) =>
        new()
        {
            Id = currency.Id,
            Sorting = currency.Sorting,
            QuantityWeightList = GetQuantityWeightList(currency.QuantityWeightList),
        };

    public static GameBoosterReward Convert(DailyChallenge.BoosterReward booster) =>
        new()
        {
            Id = booster.Id,
            Sorting = booster.Sorting,
            QuantityWeightList = GetQuantityWeightList(booster.QuantityWeightList),
        };

    public static GameRangeBasedChestReward Convert(RangeBasedChestReward chest) =>
        new()
        {
            ID = chest.ID,
            Items = Each(chest.Items, Convert),
            Collectables = Each(chest.Collectables, Convert),
            Boosters = Each(chest.Boosters, Convert),
            QuantityWeightList = GetQuantityWeightList(chest.QuantityWeightList),
        };

    public static List<GameQuantityWeight> GetQuantityWeightList(List<QuantityWeight>? weights)
    {
        // Only a null list is reported; an empty one passes without a warning.
        if (weights == null)
            LogManager.LogWarning("A reward of the daily challenge has no weights and gives nothing");
        // Copies just the configured amounts; those between them are not filled in here.
        return Each(weights, weight => new GameQuantityWeight { Amount = weight.Amount, Weight = weight.Weight });
    }
}
