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
