namespace RibbonRoom;

/// <summary>Data of an item on the board that is never saved.</summary>
public class ItemRuntimeData : ItemRuntimeDataBase
{
    public ItemEntity ItemEntity = new();

    public int SellPrice;

    /// <summary>The full charging time, on which the price for skipping the rest depends.</summary>
    public int FullChargingTimeMs;
    public BubbleCountdown BubbleCountdown = new(new());
    public int InitialBubbleGemPrice;

    public Node? InventoryRetrievalHighlight;

    public ProgressiveItemGoalData? ItemWantedByThisMachine;

    public bool IsWantedByTask;

    /// <summary>True if a machine wants this item, or if this item is a machine and the item that it wants is on the board.</summary>
    public bool IsWantedByMachine;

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

/// <summary>The data of a board item that is not saved, such as its running animations.</summary>
public abstract class ItemRuntimeDataBase
{
    public string Name = "";
    public BoardItemData BoardItemData = null!;

    /// <summary>The world position of the item's cell, to which the item returns if it cannot be dropped elsewhere.</summary>
    public Vector2 CellWorldPosition;

    public Tween? SpawnerHintTween;
    public Tween? ClickTween;
    public Tween? MergeHintTween;

    /// <summary>The animation that moves the item to its cell or shows a merged item.</summary>
    public Tween? PlacementTween;

    public bool IsFlyingToCell;
    public bool IsFlyingToTask;
    public bool HasProgressBar;

    // These reasons why the item cannot be used overlap. For example, an item that merges is also away from its cell.

    /// <summary>True while the item is away from its cell: until it arrives there, while it merges, and while it leaves the board.</summary>
    public bool SpawnLock = true;

    /// <summary>True while the player drags the item.</summary>
    public bool DragLock;

    /// <summary>True during the click animation, and while the item moves to another cell.</summary>
    public bool ClickDownLock;

    /// <summary>True while the item merges, charges a machine or flies into the inventory.</summary>
    public bool MergeTargetLock;

    public bool IsMergeHintPlaying;
    public bool IsSpawnerHintPlaying;
}
