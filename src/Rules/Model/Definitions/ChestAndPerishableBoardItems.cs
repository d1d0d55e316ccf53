namespace RibbonRoom;

/// <summary>A chest that takes some time to open once, and is then emptied tap by tap.</summary>
public class ChestBoardItem : BoardItemData
{
    public Sprite? OpenSprite;
    public bool UseDefaultSpriteForOpenedState;
    public bool IsBackupChest;

    public ChestConfig Config => FindItemConfig<ChestConfig>();

    public override int GetChargeTimeMs() => Config.ChargeTime * 1000;

    public override List<SpawnableItem> GetSpawnableItems() => CreateSpawnableItems(Config.GetSpawnableItems(CurrentGame.PlayerLevel));

    /// <param name="remainingItemCount">The number of items that are left in the chest after this one.</param>
    public SpawnableItem? PickNextItem(int remainingItemCount)
    {
        var items = GetSpawnableItems();
        if (!Config.NonProbabilistic)
            return ReplacePickedItemIfEventCurrencyIsDue(RandomSpawnedItemPicker.PickRandomItem(items));
        if (remainingItemCount < 0 || remainingItemCount >= items.Count)
            LogManager.LogWarning("Chest Spawner wrong config. Please fix it!");
        return ReplacePickedItemIfEventCurrencyIsDue(RandomSpawnedItemPicker.GetEntryFromEnd(items, remainingItemCount));
    }

    public override bool IsMergeable(ItemEntityBase item, ItemEntityBase other) =>
        IsMergeable(item) && IsMergeable(other) && item.HasSameLevelAndSet(other) && !item.IsBubbled;

    public override bool IsMergeable(ItemEntityBase item) => item.ChestState == ChestState.WAITING;

    public override bool PreventsStoringInInventory(ItemEntityBase item) => item.ChestState == ChestState.CHARGING;
}

/// <summary>A chest whose contents grow with the player's level.</summary>
public class PlayerLevelBasedChestBoardItem : ChestBoardItem;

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
