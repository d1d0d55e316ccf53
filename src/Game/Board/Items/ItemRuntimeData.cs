namespace RibbonRoom;

/// <summary>What is known about an item only while it lies on the board; never saved.</summary>
public partial class ItemRuntimeData : ItemRuntimeDataBase
{
    public ItemEntity ItemEntity = new();

    public int SellPrice;

    /// <summary>Milliseconds from empty to ready, or from locked to open, by which the price of the rest is measured.</summary>
    public int FullChargeMs;
    public int InitialBubbleGemPrice;

    public bool IsBoosterTargetingActive;
    public BoosterItemData? BoosterData;
    public long BoosterTargetingStartMs;

    public Node? InventoryExitRing;

    public ProgressiveItemGoalData? CurrentGoal;

    public bool IsWantedByTask;

    /// <summary>A machine wants it, or is one that can be served.</summary>
    public bool IsWantedByMachine;

    public bool IsBubblePaused;

    public bool HasCheckMark => IsWantedByTask || IsWantedByMachine;

    public bool IsSellingPrevented()
    {
        var held =
            SpawnLock ? nameof(SpawnLock)
            : DragLock ? nameof(DragLock)
            : MergeTargetLock ? nameof(MergeTargetLock)
            : ClickDownLock ? nameof(ClickDownLock)
            : null;
        if (held != null)
            LogManager.Log("PreventSell " + held);
        return held != null;
    }
}
