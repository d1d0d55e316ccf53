/*
 * Hands out the rewards of a daily-challenge pick box, taken as they stand from a config or built
 * from the spawn entries of the board item.
 */
namespace RibbonRoom;

/// <summary>The rewards of one kind of daily-challenge pick box.</summary>
public class DailyChallengePickBoxSpawnerAdaptor(string setIDLevel, DailyChallengePickBoxConfig config) : AdaptorBase(setIDLevel)
{
    public DailyChallengePickBoxSpawnerAdaptor(BoardItemDailyChallengePickBox data)
        : this(data.GetStringValue(), new DailyChallengePickBoxConfig { SpawnedItems = data.SpawnedItemsList.ConvertAll(AsReward) }) { }

    public List<DailyChallengeRewardData> GetSpawnedItems() => config.SpawnedItems;

    /// <summary>
    /// Each entry becomes a reward of its own with exactly one item; its Probability is not carried
    /// over.
    /// </summary>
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
