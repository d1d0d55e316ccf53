namespace Tests.ModelTests;

/// <summary>An item without a picture or a board: it only takes down what its definition does with it.</summary>
public sealed class ItemProbe : IItemController, IItemRuntimeData
{
    public ItemEntity Entity { get; } = new();
    public IItemRuntimeData GetRuntimeData => this;
    public IItemEntity GetItemEntity => Entity;
    public int GetUpdateStepMs { get; private set; }

    public void ChangeCurrentCapacity(float amount, string reason, bool saveBoard = false, bool isRewarded = false) =>
        Entity.CurrentCapacity += amount;

    public void SetUpdateStepMs(int updateStepMs) => GetUpdateStepMs = updateStepMs;

    public void ArrangeOpenChestSpawnerState() { }

    public void AnnounceSpawnerState(bool isBought) { }

    public void SetTimeRequiredToExitNoCapacity(int time) { }

    public void SetSkipPrice(int skipPrice) { }
}
