namespace RibbonRoom;

/// <summary>An item that spawns a fixed number of others, and then vanishes or turns into something else.</summary>
public class PerishableSpawnerBoardItem : BoardItemData
{
    public int ChargeSetID;
    public bool IsTokenBased;
    public bool HasProgressBar = true;
    public int ChargeCountToCovertPerishable;
    public ChargeProgressTextLayout ProgressTextDataValue;

    public PerishableSpawnerConfig Config => FindItemConfig<PerishableSpawnerConfig>();

    /// <summary>The item that is left in its cell when the spawner is used up.</summary>
    public BoardItemData? Remains => FindSpawnableItemData(Config.PerishedSpawn);

    /// <summary>Returns the items in the spawner's table. The item that is left behind at the end comes last, with probability 0.</summary>
    public override List<SpawnableItem> GetSpawnableItems()
    {
        var items = CreateSpawnableItems(Config.SpawnedItems);
        if (Remains is { } remains)
            items.Add(new SpawnableItem { Item = remains });
        return items;
    }

    /// <param name="remainingUses">How often the spawner can still be used after this item.</param>
    /// <param name="fixedItemOrder">The fixed sequence of items in this spawner, or null if its items are random.</param>
    public SpawnableItem? PickNextItem(int remainingUses, List<SpawnableItemConfig>? fixedItemOrder)
    {
        var nextItem =
            fixedItemOrder != null
                ? RandomSpawnedItemPicker.GetEntryFromEnd(CreateSpawnableItems(fixedItemOrder), remainingUses)
                : RandomSpawnedItemPicker.PickRandomItem(CreateSpawnableItems(Config.GetSpawnableItemsOfNextUse(remainingUses)));
        return ReplacePickedItemIfEventCurrencyIsDue(nextItem);
    }
}

/// <summary>A box with various items that the player gets for completing a level.</summary>
public class SurpriseBoxBoardItem : PerishableSpawnerBoardItem;
