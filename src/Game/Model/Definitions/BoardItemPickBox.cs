namespace RibbonRoom;

/// <summary>A box that opens into three items of different sets, of which the player keeps one.</summary>
public class BoardItemPickBox : BoardItemData
{
    private static readonly ItemInfo LastResort = new(ItemSetIDs.MakeUp, 1);

    public PickBoxConfig Config => FindConfig<PickBoxConfig>();

    public List<SpawnedItem> GetRandomItems()
    {
        List<SpawnedItem> options = [];
        foreach (var table in Config.GetTables(CurrentGame.PlayerLevel))
            options.Add(
                GetRandom(Read(table).FindAll(entry => options.All(option => option.ToItemInfo().SetID != entry.ToItemInfo().SetID)))
            );
        return options;
    }

    private static SpawnedItem GetRandom(List<SpawnedItem> candidates)
    {
        if (candidates.Count > 0)
            return SpawnTable.At(candidates, Rng.Range(0f, candidates.Sum(entry => entry.Probability))) ?? Likeliest(candidates);
        LogManager.LogWarning("Pick Box: Empty or null item list");
        return new SpawnedItem { itemData = CurrentGame.MainBoard.GetBoardItemData(LastResort)! };
    }

    private static SpawnedItem Likeliest(List<SpawnedItem> candidates)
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
