namespace RibbonRoom;

/// <summary>What is known about an item only while it lies on the board; never saved.</summary>
public partial class ItemRuntimeData : ItemRuntimeDataBase
{
    public ItemEntity ItemEntity = new();

    public int ItemPrice;

    /// <summary>Milliseconds from empty to ready, or from locked to open, by which the price of the rest is measured.</summary>
    public int FullWait;
    public int SpawnBubbleGemCount;

    public bool IsBoosterPanelActive;
    public BoosterItemData? BoosterData;
    public long BoosterPanelOpenTick;

    public Node? RemoveParticle;

    public ProgressiveItemGoalData? CurrentGoal;

    public bool IsTaskTick;

    /// <summary>A machine wants it, or is one that can be served.</summary>
    public bool IsMachineTick;

    public bool BubbleLock;

    public bool IsTick => IsTaskTick || IsMachineTick;

    public bool PreventItemSell()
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
