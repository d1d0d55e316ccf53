/*
 * Draws a pick box's options, one from each table that the config gives for the player's level.
 * Tables are handled in order, and sets already picked are withheld from later ones. A draw
 * without candidates or without a hit falls back to a substitute, so each table still yields an
 * option.
 */
namespace RibbonRoom;

/// <summary>A box that offers three items of different sets, of which the player keeps one.</summary>
public class BoardItemPickBox : BoardItemData
{
    private static readonly ItemInfo FallbackItem = new(ItemSetIDs.MakeUp, 1);

    public PickBoxConfig Config => FindConfig<PickBoxConfig>();

    public List<SpawnedItem> PickRandomOptions()
    {
        List<SpawnedItem> options = [];
        foreach (var table in Config.GetPossibleItemsOfChoices(CurrentGame.PlayerLevel))
        {
            // Rebuilt for each table, so that it includes the pick just made.
            var usedSetIDs = options.ConvertAll(option => option.ToItemInfo().SetID);
            var candidates = CreateSpawnedItems(table).FindAll(candidate => !usedSetIDs.Contains(candidate.ToItemInfo().SetID));
            options.Add(PickRandomItem(candidates));
        }
        return options;
    }

    private static SpawnedItem PickRandomItem(List<SpawnedItem> candidates)
    {
        if (candidates.Count == 0)
        {
            LogManager.LogWarning("Pick Box: Empty or null item list");
            return new SpawnedItem { itemData = CurrentGame.MainBoardData.GetBoardItemData(FallbackItem)! };
        }
        // The roll spans only the remaining weights: if 50 drops out of 50, 30 and 20, it runs to
        // 50, not 100.
        var roll = Rng.PickInRange(0f, candidates.Sum(candidate => candidate.Probability));
        return SpawnTablePicker.FindItemAtRoll(candidates, roll) ?? GetMostProbableItem(candidates);
    }

    private static SpawnedItem GetMostProbableItem(List<SpawnedItem> candidates)
    {
        // Needs a non-empty list, which the caller has checked; on a tie the earliest entry wins.
        var likeliest = candidates.MaxBy(entry => entry.Probability)!;
        LogManager.LogWarning($"Pick Box: Falling back to highest probability item {likeliest.ToItemInfo()}");
        return likeliest;
    }
}

/// <summary>A pick box that contains rewards of the daily challenge.</summary>
public class BoardItemDailyChallengePickBox : BoardItemData
{
    /// <summary>Returns the rewards from which the player chooses one.</summary>
    public List<DailyChallengeRewardData> GetRewards() => FindConfig<RewardBoxReward>().SpawnedItemList;
}
