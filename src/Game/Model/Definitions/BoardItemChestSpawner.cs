namespace RibbonRoom;

/// <summary>A chest: it takes its time to open once, and is then emptied tap by tap.</summary>
public partial class BoardItemChestSpawner : BoardItemData, IConfigAdaptor<ChestSpawnerConfigAdaptor>
{
    public ChestSpawnerConfig SpawnerConfig = new();
    public Sprite? OpenSprite;
    public bool UseDefaultSpriteForOpenedState;
    public bool IsBackupChest;

    public virtual ChestSpawnerConfigAdaptor GetConfigAdaptor() => FindAdaptor<ChestSpawnerConfigAdaptor>(Level);

    public virtual AdaptorBase ConvertFromLocal() => new ChestSpawnerConfigAdaptor(this);

    public override int GetTimeRequiredToExitCharging() => GetConfigAdaptor().GetChargeTime() * 1000;

    public override List<SpawnedItem> GetSpawnedItems(bool useOriginalSetID = false) => GetConfigAdaptor().GetSpawnedItems();

    public virtual SpawnedItem? GetRandomItem() => SpawnTable.Draw(GetConfigAdaptor().TakeSpawnedItems());

    /// <param name="currentCapacity">What is left in the chest after this item.</param>
    public virtual SpawnedItem? GetNonProbabilisticItem(int currentCapacity)
    {
        var items = GetConfigAdaptor().TakeSpawnedItems();
        if (currentCapacity < 0 || currentCapacity >= items.Count)
            LogManager.LogWarning("Chest Spawner wrong config. Please fix it!");
        return SpawnTable.InOrder(items, currentCapacity);
    }

    public override bool IsMergeable(ItemEntityBase item, ItemEntityBase other) =>
        IsMergeable(item) && IsMergeable(other) && item.IsSameLevelAndSet(other) && !item.IsBubbled;

    public override bool IsMergeable(ItemEntityBase item) => item.ChestState == ChestState.WAITING;

    public override bool PreventStoreToInventory(ItemEntityBase item) => item.ChestState == ChestState.CHARGING;
}
