namespace VevazAzovaz.Board;

/// <summary>What is known about an item only while it lies on the board; never saved.</summary>
public partial class ItemRuntimeData : IItemRuntimeData
{
    public string Name = "";
    public BoardItemData BoardItemData = null!;
    public ItemEntity ItemEntity = new();

    /// <summary>Game time of the next recharge step; 0 while none is scheduled.</summary>
    public long NextSpawnerUpdateMs;
    public int UpdateStepMs;
    public int TimeRequiredToExitNoCapacity;
    public bool SpawnerUsedEnergy;

    public int ItemPrice;
    public int SkipPrice;
    public int SpawnBubbleGemCount;

    /// <summary>The world position of the item's cell, to which a refused drop returns.</summary>
    public Vector2 PreviousPosition;
    public Coordinate PreviousIndexForSellable;

    public bool IsBoosterPanelActive;
    public BoosterItemData? BoosterData;
    public long BoosterPanelOpenTick;

    public Tween? SpawnerHintSequence;
    public Tween? ClickSequence;
    public Tween? DezovHintSequence;

    /// <summary>Whatever is bringing the item to rest on its cell: a flight, a glide or the pop of a merge.</summary>
    public Tween? PanelSpawnSequence;
    public Node? RemoveParticle;

    public bool LevelUp;
    public bool SpawnAnimating;
    public bool IsFlyingToTask;
    public bool RewardWaiting;
    public bool RewardEarned;
    public bool ProgressBarPresent;
    public ProgressiveItemGoalData? CurrentGoal;

    public bool IsTaskTick;

    /// <summary>Which progressive chain looked at this item last, and whether it wants it.</summary>
    public (int SetID, bool IsMarked) IsProgressiveTick;

    public bool SpawnLock = true;
    public bool DragLock;
    public bool ClickDownLock;
    public bool DezovTargetLock;
    public bool DezovHintLock;
    public bool SpawnerHintLock;
    public bool BubbleLock;

    public bool IsTick => IsTaskTick || IsProgressiveTick.IsMarked;
    public IItemEntity GetItemEntity => ItemEntity;
    public int GetUpdateStepMs => UpdateStepMs;

    public void SetUpdateStepMs(int updateStepMs) => UpdateStepMs = updateStepMs;

    public void SetTimeRequiredToExitNoCapacity(int time) => TimeRequiredToExitNoCapacity = time;

    public void SetNextSpawnerUpdateMs(long spawnerUpdateMs) => NextSpawnerUpdateMs = spawnerUpdateMs;

    public void ChangeNextSpawnerUpdateMs(long spawnerUpdateMs) => NextSpawnerUpdateMs += spawnerUpdateMs;

    public void SetSkipPrice(int skipPrice) => SkipPrice = skipPrice;

    public bool PreventItemSell()
    {
        var held =
            SpawnLock ? nameof(SpawnLock)
            : DragLock ? nameof(DragLock)
            : DezovTargetLock ? nameof(DezovTargetLock)
            : ClickDownLock ? nameof(ClickDownLock)
            : null;
        if (held != null)
            LogManager.Log("PreventSell " + held);
        return held != null;
    }
}
