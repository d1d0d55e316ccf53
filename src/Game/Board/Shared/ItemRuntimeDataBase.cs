namespace RibbonRoom;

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

    public bool SpawnLock = true;
    public bool DragLock;
    public bool ClickDownLock;
    public bool MergeTargetLock;
    public bool IsMergeHintPlaying;
    public bool IsSpawnerHintPlaying;
}
