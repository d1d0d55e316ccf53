/*
 * Chooses the options of a pick box by chance, one for each table in the config. PickRandomOptions
 * goes through the tables in order and passes the usable entries of each to PickRandomItem, which
 * takes a fixed item if there are none and the likeliest entry if the roll finds nothing.
 */
namespace RibbonRoom;

/// <summary>A box that offers three items of different sets, of which the player keeps one.</summary>
public class PickBoxBoardItem : BoardItemData
{
    private static readonly ItemInfo FallbackItem = new(ItemSetIDs.MakeUp, 1);

    public PickBoxConfig Config => FindItemConfig<PickBoxConfig>();

    public List<SpawnableItem> PickRandomOptions()
    {
        List<SpawnableItem> options = [];
        foreach (var table in Config.GetPossibleItemsOfEachChoice(CurrentGame.PlayerLevel))
        {
            // Depends on the options already picked, so the order of the tables matters: if the
            // first gives an item of set 5, entries of set 5 are dropped from the second.
            var usedSetIDs = options.ConvertAll(option => option.ToItemInfo().SetID);
            var candidates = CreateSpawnableItems(table).FindAll(candidate => !usedSetIDs.Contains(candidate.ToItemInfo().SetID));
            options.Add(PickRandomItem(candidates));
        }
        return options;
    }

    private static SpawnableItem PickRandomItem(List<SpawnableItem> candidates)
    {
        if (candidates.Count == 0)
        {
            LogManager.LogWarning("Pick Box: Empty or null item list");
            return new SpawnableItem { Item = CurrentGame.MainBoardData.GetItemInCurrentChainVersion(FallbackItem)! };
        }
        // The range ends at the sum of the remaining candidates, because entries may have been
        // dropped: with probabilities 50 and 20 left, the roll is between 0 and 70.
        var roll = Rng.PickInRange(0f, candidates.Sum(candidate => candidate.Probability));
        return RandomSpawnedItemPicker.FindItemAtRoll(candidates, roll) ?? GetMostProbableItem(candidates);
    }

    /// <summary>
    /// Needs at least one candidate, which the check in PickRandomItem ensures.
    /// </summary>
    private static SpawnableItem GetMostProbableItem(List<SpawnableItem> candidates)
    {
        var likeliest = candidates.MaxBy(entry => entry.Probability)!;
        LogManager.LogWarning($"Pick Box: Falling back to highest probability item {likeliest.ToItemInfo()}");
        return likeliest;
    }
}

/// <summary>A pick box that contains rewards of the daily challenge.</summary>
public class DailyChallengePickBoxBoardItem : BoardItemData
{
    /// <summary>Returns the rewards from which the player chooses one.</summary>
    public List<DailyChallengeRewardData> GetRewards() => FindItemConfig<DailyChallengeBoxReward>().SpawnedItemList;
}
