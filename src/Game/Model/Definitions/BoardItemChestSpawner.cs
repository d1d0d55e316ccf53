namespace RibbonRoom;

/// <summary>A chest: it takes its time to open once, and is then emptied tap by tap.</summary>
public class BoardItemChestSpawner : BoardItemData
{
    public Sprite? OpenSprite;
    public bool UseDefaultSpriteForOpenedState;
    public bool IsBackupChest;

    public ChestConfig Config => FindConfig<ChestConfig>();

    public override int GetTimeRequiredToExitCharging() => Config.ChargeTime * 1000;

    public override List<SpawnedItem> GetSpawnedItems() => Read(Config.GetContents(CurrentGame.PlayerLevel));

    /// <param name="left">What is left in the chest after this item.</param>
    public SpawnedItem? GetNextItem(int left)
    {
        var items = GetSpawnedItems();
        if (!Config.NonProbabilistic)
            return Give(SpawnTable.Draw(items));
        if (left < 0 || left >= items.Count)
            LogManager.LogWarning("Chest Spawner wrong config. Please fix it!");
        return Give(SpawnTable.InOrder(items, left));
    }

    public override bool IsMergeable(ItemEntityBase item, ItemEntityBase other) =>
        IsMergeable(item) && IsMergeable(other) && item.IsSameLevelAndSet(other) && !item.IsBubbled;

    public override bool IsMergeable(ItemEntityBase item) => item.ChestState == ChestState.WAITING;

    public override bool PreventStoreToInventory(ItemEntityBase item) => item.ChestState == ChestState.CHARGING;
}

/// <summary>A chest whose contents grow with the player's level.</summary>
public class LevelBasedChestSpawner : BoardItemChestSpawner;
