using VevazAzovaz.DailyChallenge;

namespace VevazAzovaz.Model;

/// <summary>The rewards of one kind of daily-challenge pick box.</summary>
public class DailyChallengePickBoxSpawnerAdaptor(string setIDLevel, DailyChallengePickBoxConfig config) : AdaptorBase(setIDLevel)
{
    public DailyChallengePickBoxSpawnerAdaptor(BoardItemDailyChallengePickBox data)
        : this(data.GetStringValue(), new DailyChallengePickBoxConfig { SpawnedItems = data.SpawnedItemsList.ConvertAll(AsReward) }) { }

    public List<DailyChallengeRewardData> GetSpawnedItems() => config.SpawnedItems;

    /// <summary>Swaps feature items and their stand-ins, in place.</summary>
    public static void ConvertDailyChallengeReward(ItemRewardConvertEvent.FeatureStatusUpdated e, DailyChallengeRewardData? rewardData)
    {
        if (rewardData == null)
            return;
        foreach (var item in rewardData.Items.Concat(rewardData.RangeBasedItems.SelectMany(chest => chest.Items)))
            (item.SetId, item.Level) = e.Converted(item.SetId, item.Level);
        foreach (var inner in rewardData.RewardBoxItems.SelectMany(box => box.SpawnedItemList))
            ConvertDailyChallengeReward(e, inner);
    }

    private static DailyChallengeRewardData AsReward(SpawnedItem entry) =>
        new()
        {
            Items =
            [
                new()
                {
                    SetId = entry.itemData.SetID,
                    Level = entry.itemData.Level,
                    QuantityWeightList = [new() { Amount = 1, Weight = 1 }],
                },
            ],
        };
}
