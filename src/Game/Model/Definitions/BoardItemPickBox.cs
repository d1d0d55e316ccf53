namespace RibbonRoom;

/// <summary>A box that opens into three items of different sets, of which the player keeps one.</summary>
public class BoardItemPickBox : BoardItemData, IConfigAdaptor<PickBoxSpawnerConfigAdaptor>
{
    private static readonly ItemInfo LastResort = new(ItemSetIDs.MakeUp, 1);

    public List<SpawnedItem> SpawnedItems1 = [];
    public List<SpawnedItem> SpawnedItems2 = [];
    public List<SpawnedItem> SpawnedItems3 = [];

    public PickBoxSpawnerConfigAdaptor GetConfigAdaptor() => FindAdaptor<PickBoxSpawnerConfigAdaptor>(Level);

    public AdaptorBase ConvertFromLocal() => new PickBoxSpawnerConfigAdaptor(this);

    public List<SpawnedItem> GetRandomItems()
    {
        var config = GetConfigAdaptor();
        List<SpawnedItem> options = [];
        foreach (var table in new[] { config.GetSpawnedItems1(), config.GetSpawnedItems2(), config.GetSpawnedItems3() })
            options.Add(GetRandom(table.FindAll(entry => options.All(option => option.ToItemInfo().SetID != entry.ToItemInfo().SetID))));
        return options;
    }

    private static SpawnedItem GetRandom(List<SpawnedItem> candidates)
    {
        if (candidates.Count > 0)
            return SpawnTable.At(candidates, Rng.Range(0f, candidates.Sum(entry => entry.Probability))) ?? Likeliest(candidates);
        LogManager.LogWarning("Pick Box: Empty or null item list");
        return new SpawnedItem { itemData = Live.MainBoard.GetBoardItemData(LastResort)! };
    }

    private static SpawnedItem Likeliest(List<SpawnedItem> candidates)
    {
        var likeliest = candidates.MaxBy(entry => entry.Probability)!;
        LogManager.LogWarning($"Pick Box: Falling back to highest probability item {likeliest.ToItemInfo()}");
        return likeliest;
    }
}

/// <summary>A pick box that holds rewards of the daily challenge.</summary>
public class BoardItemDailyChallengePickBox : BoardItemData, IConfigAdaptor<DailyChallengePickBoxSpawnerAdaptor>
{
    public List<SpawnedItem> SpawnedItemsList = [];

    public DailyChallengePickBoxSpawnerAdaptor GetConfigAdaptor() => FindAdaptor<DailyChallengePickBoxSpawnerAdaptor>(Level);

    public AdaptorBase ConvertFromLocal() => new DailyChallengePickBoxSpawnerAdaptor(this);

    public List<DailyChallengeRewardData> GetSpawnedItems() => GetConfigAdaptor().GetSpawnedItems();
}
