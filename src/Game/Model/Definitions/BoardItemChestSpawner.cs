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

    public override bool IsMergeable(IItemRuntimeData itself, IItemRuntimeData other) =>
        IsMergeable(itself)
        && IsMergeable(other)
        && itself.GetItemEntity.IsSameLevelAndSet(other.GetItemEntity)
        && !itself.GetItemEntity.GetIsBubbled;

    public override bool IsMergeable(IItemEntity itemEntity) => itemEntity.GetChestState == ChestState.WAITING;

    public override bool PreventStoreToInventory(IItemEntity itemEntity) => itemEntity.GetChestState == ChestState.CHARGING;

    /// <returns>Whether the chest is charging.</returns>
    public override bool Initialize(BoardEntity boardEntity, IItemController item, long millisecondsPassed, bool isNewlyCreated)
    {
        if (item?.GetRuntimeData is not { GetItemEntity: { } entity } runtime)
        {
            LogManager.LogWarning("BoardItemChestSpawner init Error!");
            return false;
        }

        var config = GetConfigAdaptor();
        runtime.SetTimeRequiredToExitNoCapacity(GetTimeRequiredToExitCharging());
        runtime.SetUpdateStepMs(GetTimeRequiredToExitCharging());
        runtime.SetSkipPrice(config.GetGemSkipAmount());

        if (isNewlyCreated || entity.GetCurrentCapacity == 0)
        {
            entity.SetCurrentCapacity(config.GetCapacity());
            entity.SetChargingFinishAtTick(-1);
            entity.SetChestState(item, ChestState.WAITING, this);
        }
        else if (entity.GetChestState == ChestState.CHARGING)
        {
            bool stillCharging = DateUtils.CurrentMillisecond() < entity.GetChargingFinishAtTick;
            entity.SetChestState(item, stillCharging ? ChestState.CHARGING : ChestState.CHARGED, this);
            if (!stillCharging)
                EventBus<BoardEvent.ChestCharged>.Raise(new());
        }

        if (entity.GetChestState == ChestState.CHARGED)
            item.ArrangeOpenChestSpawnerState();
        return entity.GetChestState == ChestState.CHARGING;
    }
}
