namespace RibbonRoom;

/// <summary>An item that spawns a fixed number of others, and then vanishes or turns into something else.</summary>
public class BoardItemPerishableSpawner : BoardItemData
{
    public int ChargeSetID;
    public bool IsTokenBased;
    public bool HasProgressBar = true;
    public int ChargeCountToCovertPerishable;
    public ProgressTextData ProgressTextDataValue;

    public PerishableConfig Config => FindConfig<PerishableConfig>();

    /// <summary>The item that is left in its cell when the spawner is used up.</summary>
    public BoardItemData? Remains => FindSpawnedItemData(Config.PerishedSpawn);

    /// <summary>Returns the items of the table and, at the end with probability 0, the item into which the spawner turns.</summary>
    public override List<SpawnedItem> GetSpawnedItems()
    {
        var items = CreateSpawnedItems(Config.SpawnedItems);
        if (Remains is { } remains)
            items.Add(new SpawnedItem { itemData = remains });
        return items;
    }

    /// <param name="remainingUses">How often the spawner can still be used after this item.</param>
    /// <param name="contents">The fixed sequence of items in this spawner, or null if its items are random.</param>
    public SpawnedItem? TakeNextItem(int remainingUses, List<SpawnOutput>? contents)
    {
        var nextItem =
            contents != null
                ? SpawnTablePicker.GetEntryByRemainingCount(CreateSpawnedItems(contents), remainingUses)
                : SpawnTablePicker.PickRandomItem(CreateSpawnedItems(Config.GetOutputsOfUse(remainingUses)));
        return ReplaceByDueEventCurrency(nextItem);
    }
}

/// <summary>The box of various items that a level grants.</summary>
public class BoardItemSurpriseBox : BoardItemPerishableSpawner;
