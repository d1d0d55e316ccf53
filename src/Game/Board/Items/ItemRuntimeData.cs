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

    public bool LevelUp;
    public ProgressiveItemGoalData? CurrentGoal;

    public bool IsTaskTick;

    /// <summary>Which progressive chain looked at this item last, and whether it wants it.</summary>
    public (int SetID, bool IsMarked) IsProgressiveTick;

    public bool BubbleLock;

    public bool IsTick => IsTaskTick || IsProgressiveTick.IsMarked;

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
