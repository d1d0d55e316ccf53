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
}

/// <summary>The data of a board item that is not saved, such as its running animations.</summary>
public abstract class ItemRuntimeDataBase
{
    public string Name = "";
    public BoardItemData BoardItemData = null!;

    public ItemLocks Locks { get; } = new();

    /// <summary>The world position of the item's cell, to which the item returns if it cannot be dropped elsewhere.</summary>
    public Vector2 CellWorldPosition;

    public Tween? SpawnerHintTween;
    public Tween? ClickTween;
    public Tween? MergeHintTween;

    /// <summary>The animation that moves the item to its cell or shows a merged item.</summary>
    public Tween? PlacementTween;

    public bool HasProgressBar;
    public bool IsMergeHintPlaying;
    public bool IsSpawnerHintPlaying;
}
