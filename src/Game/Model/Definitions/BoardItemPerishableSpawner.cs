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
    public BoardItemData? Remains => FindOutputItem(Config.PerishedSpawn);

    /// <summary>Its table and, at the end with no chance, what it turns into.</summary>
    public override List<SpawnedItem> GetSpawnedItems()
    {
        var items = CreateSpawnedItems(Config.SpawnedItems);
        if (Remains is { } remains)
            items.Add(new SpawnedItem { itemData = remains });
        return items;
    }

    /// <param name="remainingUses">How often it can still be used after this item.</param>
    /// <param name="contents">What this very one gives one after another; none where chance decides.</param>
    public SpawnedItem? TakeNextItem(int remainingUses, List<SpawnOutput>? contents)
    {
        var nextItem =
            contents != null
                ? SpawnTable.GetEntryByRemainingCount(CreateSpawnedItems(contents), remainingUses)
                : SpawnTable.PickRandom(CreateSpawnedItems(Config.GetOutputsOfUse(remainingUses)));
        return ReplaceByWaitingEventCurrency(nextItem);
    }
}

/// <summary>The box of odds and ends that a level gives.</summary>
public class BoardItemSurpriseBox : BoardItemPerishableSpawner;
