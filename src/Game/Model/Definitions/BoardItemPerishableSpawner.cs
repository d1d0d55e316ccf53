namespace RibbonRoom;

/// <summary>An item that gives a fixed number of others and then vanishes or turns into something else.</summary>
public partial class BoardItemPerishableSpawner : BoardItemData, IConfigAdaptor<PerishableSpawnerConfigAdaptor>
{
    public PerishableSpawnerConfig SpawnerConfig = new();
    public BoardItemData? PerishedSpawn;
    public int ChargeSetID;
    public int ChargedCapacity;
    public bool ShowItemPercentages;
    public bool IsTokenBased;
    public bool HasProgressBar = true;
    public bool HasProgressText;
    public int ChargeCountToCovertPerishable;
    public ProgressTextData ProgressTextDataValue;

    public PerishableSpawnerConfigAdaptor GetConfigAdaptor() => FindAdaptor<PerishableSpawnerConfigAdaptor>(Level);

    public AdaptorBase ConvertFromLocal() => new PerishableSpawnerConfigAdaptor(this);

    public bool IsUseEnergySprite() => GetConfigAdaptor().GetUsesEnergy();

    /// <summary>Its table and, at the end with no chance, what it turns into.</summary>
    public override List<SpawnedItem> GetSpawnedItems(bool useOriginalSetID = false)
    {
        var config = GetConfigAdaptor();
        List<SpawnedItem> items = [.. config.GetSpawnedItems(useOriginalSetID)];
        if (config.GetPerishedSpawn() is { } remains)
            items.Add(new SpawnedItem { itemData = remains });
        return items;
    }

    /// <param name="left">How often it can still be used after this item.</param>
    public SpawnedItem? GetNextItem(int left)
    {
        var config = GetConfigAdaptor();
        var table = config.TakeSpawnedItems(left);
        return config.GetNonProbabilistic() ? SpawnTable.InOrder(table, left) : SpawnTable.Draw(table);
    }
}

/// <summary>The box of odds and ends that a level gives.</summary>
public class BoardItemSurpriseBox : BoardItemPerishableSpawner;
