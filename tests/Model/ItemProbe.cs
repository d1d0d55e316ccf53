namespace Tests.ModelTests;

/// <summary>An item without a picture or a board: it only takes down what its definition does with it.</summary>
public sealed class ItemProbe : IItemController, IItemRuntimeData
{
    public ItemEntity Entity { get; } = new();
    public long NextUpdateMs { get; private set; }
    public bool Saved { get; private set; }
    public IItemRuntimeData GetRuntimeData => this;
    public IItemEntity GetItemEntity => Entity;
    public int GetUpdateStepMs { get; private set; }

    public void ChangeCurrentCapacity(BoardItemSpawnerData data, float amount, string reason, bool saveBoard, bool isRewarded = false) =>
        (Entity.CurrentCapacity, Saved) = (Entity.CurrentCapacity + amount, saveBoard);

    public bool PreventRecharge(bool log) => false;

    public void SetUpdateStepMs(int updateStepMs) => GetUpdateStepMs = updateStepMs;

    public void SetNextSpawnerUpdateMs(long spawnerUpdateMs) => NextUpdateMs = spawnerUpdateMs;

    public void ChangeNextSpawnerUpdateMs(long spawnerUpdateMs) => NextUpdateMs += spawnerUpdateMs;

    public void ArrangeOpenChestSpawnerState() { }

    public void BoardChangeState(bool animateClockDisappear) { }

    public void SetTimeRequiredToExitNoCapacity(int time) { }

    public void SetSkipPrice(int skipPrice) { }
}
