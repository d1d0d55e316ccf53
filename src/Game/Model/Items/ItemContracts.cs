namespace RibbonRoom;

/// <summary>A saved item as the definitions see it, whichever board it lies on.</summary>
public interface IItemEntity
{
    int GetLevel { get; }
    int GetSetID { get; }
    bool GetIsBubbled { get; }
    float GetCurrentCapacity { get; }
    long GetChargingFinishAtTick { get; }
    ChestState GetChestState { get; }

    bool IsSameLevelAndSet(IItemEntity item);
    void SetCurrentCapacity(float capacity);
    void SetChargingFinishAtTick(long chargingFinishAtTick);
    void SetSkippedState(SpawnerState state);

    /// <summary>Changes nothing for one that already recharges.</summary>
    void BeginRecharge(long firstStepAt);
    void CalculateNextChargingTime(BoardItemSpawnerData data);
    void SetChestState(IItemController item, ChestState chestState, BoardItemChestSpawner chestSpawner, bool isBought = false);
}

/// <summary>An item's component as the definitions see it.</summary>
public interface IItemController
{
    IItemRuntimeData GetRuntimeData { get; }

    void ChangeCurrentCapacity(float amount, string changeReason, bool saveBoard = false, bool isRewarded = false);
    void ArrangeOpenChestSpawnerState();
    void AnnounceSpawnerState(bool isBought);
}

/// <summary>An item's unsaved state as the definitions see it.</summary>
public interface IItemRuntimeData
{
    IItemEntity GetItemEntity { get; }
    int GetUpdateStepMs { get; }

    void SetUpdateStepMs(int updateStepMs);
    void SetTimeRequiredToExitNoCapacity(int time);
    void SetSkipPrice(int skipPrice);
}
