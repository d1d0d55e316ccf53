using VevazAzovaz.DailyChallenge;

namespace VevazAzovaz.Rewards;

// Rewards of the daily challenge have no fixed amount, only weights.
public static partial class RewardDataConverter
{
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

    public static GameRewardBoxReward Convert(RewardBoxReward box) =>
        new()
        {
            SetIDLevel = $"{box.SetId}_{box.Level}",
            QuantityWeightList = GetQuantityWeightList(box.QuantityWeightList),
            Items = Each(box.SpawnedItemList?.SelectMany(content => content.Items ?? []), Convert),
            Collectables = Each(box.SpawnedItemList?.SelectMany(content => content.Collectables ?? []), Convert),
            Boosters = Each(box.SpawnedItemList?.SelectMany(content => content.Boosters ?? []), Convert),
        };

    /// <summary>Inside a whole reward a chest is only named; its contents are left out.</summary>
    public static GameMainReward Convert(DailyChallengeRewardData reward) =>
        new()
        {
            Items = Each(reward.Items, Convert),
            Collectables = Each(reward.Collectables, Convert),
            Boosters = Each(reward.Boosters, Convert),
            RangeBasedChests = Each(reward.RangeBasedItems, chest => new GameRangeBasedChestReward
            {
                ID = chest.ID,
                QuantityWeightList = GetQuantityWeightList(chest.QuantityWeightList),
            }),
            RewardBoxItems = Each(reward.RewardBoxItems, Convert),
        };

    public static List<GameQuantityWeight> GetQuantityWeightList(List<QuantityWeight>? weights)
    {
        if (weights == null)
            LogManager.LogWarning("A reward of the daily challenge has no weights and gives nothing");
        return Each(weights, weight => new GameQuantityWeight { Amount = weight.Amount, Weight = weight.Weight });
    }
}
