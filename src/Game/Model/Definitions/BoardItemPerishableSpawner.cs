namespace RibbonRoom;

/// <summary>An item that gives a fixed number of others and then vanishes or turns into something else.</summary>
public class BoardItemPerishableSpawner : BoardItemData
{
    public int ChargeSetID;
    public bool IsTokenBased;
    public bool HasProgressBar = true;
    public int ChargeCountToCovertPerishable;
    public ProgressTextData ProgressTextDataValue;

    public PerishableConfig Config => FindConfig<PerishableConfig>();

    /// <summary>What is left in its cell when it has run out.</summary>
    public BoardItemData? Remains => FindOutput(Config.PerishedSpawn);

    /// <summary>Its table and, at the end with no chance, what it turns into.</summary>
    public override List<SpawnedItem> GetSpawnedItems()
    {
        var items = Read(Config.SpawnedItems);
        if (Remains is { } remains)
            items.Add(new SpawnedItem { itemData = remains });
        return items;
    }

    /// <param name="left">How often it can still be used after this item.</param>
    /// <param name="contents">What this very one gives one after another; none where chance decides.</param>
    public SpawnedItem? GetNextItem(int left, List<Output>? contents) =>
        Give(contents != null ? SpawnTable.InOrder(Read(contents), left) : SpawnTable.Draw(Read(Config.GetTableOfUse(left))));
}

/// <summary>The box of odds and ends that a level gives.</summary>
public class BoardItemSurpriseBox : BoardItemPerishableSpawner;
