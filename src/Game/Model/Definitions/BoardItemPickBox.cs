namespace RibbonRoom;

/// <summary>A box that opens into three items of different sets, of which the player keeps one.</summary>
public class BoardItemPickBox : BoardItemData
{
    private static readonly ItemInfo FallbackItem = new(ItemSetIDs.MakeUp, 1);

    public PickBoxConfig Config => FindConfig<PickBoxConfig>();

    public List<SpawnedItem> PickRandomOptions()
    {
        List<SpawnedItem> options = [];
        foreach (var table in Config.GetChoices(CurrentGame.PlayerLevel))
            options.Add(
                PickRandomItem(
                    CreateSpawnedItems(table).FindAll(entry => options.All(option => option.ToItemInfo().SetID != entry.ToItemInfo().SetID))
                )
            );
        return options;
    }

    private static SpawnedItem PickRandomItem(List<SpawnedItem> candidates)
    {
        if (candidates.Count > 0)
            return SpawnTable.FindItemAtRoll(candidates, Rng.PickInRange(0f, candidates.Sum(entry => entry.Probability)))
                ?? GetMostProbableItem(candidates);
        LogManager.LogWarning("Pick Box: Empty or null item list");
        return new SpawnedItem { itemData = CurrentGame.MainBoardData.GetBoardItemData(FallbackItem)! };
    }

    private static SpawnedItem GetMostProbableItem(List<SpawnedItem> candidates)
    {
        var likeliest = candidates.MaxBy(entry => entry.Probability)!;
        LogManager.LogWarning($"Pick Box: Falling back to highest probability item {likeliest.ToItemInfo()}");
        return likeliest;
    }
}

/// <summary>A pick box that holds rewards of the daily challenge.</summary>
public class BoardItemDailyChallengePickBox : BoardItemData
{
    /// <summary>Of these wishes she grants herself one.</summary>
    public List<DailyChallengeRewardData> GetRewards() => FindConfig<RewardBoxReward>().SpawnedItemList;
}
