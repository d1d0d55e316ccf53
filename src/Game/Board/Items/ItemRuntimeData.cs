namespace RibbonRoom;

/// <summary>Data of an item on the board that is never saved.</summary>
public partial class ItemRuntimeData : ItemRuntimeDataBase
{
    public ItemEntity ItemEntity = new();

    public int SellPrice;

    /// <summary>The full charging time, on which the price for skipping the rest depends.</summary>
    public int FullChargingTimeMs;
    public int InitialBubbleGemPrice;

    public bool IsBoosterTargetingActive;
    public BoosterData? TargetingBooster;
    public long BoosterTargetingStartMs;

    public Node? InventoryRetrievalHighlight;

    public ProgressiveItemGoalData? ItemWantedByThisMachine;

    public bool IsWantedByTask;

    /// <summary>True if a machine wants this item, or if this item is a machine and the item that it wants is on the board.</summary>
    public bool IsWantedByMachine;

    public bool IsBubbleCountdownPaused;

    public bool IsWanted => IsWantedByTask || IsWantedByMachine;

    public bool IsSellingPrevented()
    {
        var activeLock =
            SpawnLock ? nameof(SpawnLock)
            : DragLock ? nameof(DragLock)
            : MergeTargetLock ? nameof(MergeTargetLock)
            : ClickDownLock ? nameof(ClickDownLock)
            : null;
        if (activeLock != null)
            LogManager.Log("PreventSell " + activeLock);
        return activeLock != null;
    }
}
