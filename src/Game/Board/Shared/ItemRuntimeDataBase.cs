namespace RibbonRoom;

/// <summary>What any board knows about an item only while it lies there; never saved.</summary>
public abstract class ItemRuntimeDataBase
{
    public string Name = "";
    public BoardItemData BoardItemData = null!;

    /// <summary>The world position of the item's cell, to which a refused drop returns.</summary>
    public Vector2 CellWorldPosition;
    public Coordinate CoordinateBeforeSale;

    public Tween? SpawnerHintTween;
    public Tween? ClickTween;
    public Tween? MergeHintTween;

    /// <summary>Whatever is bringing the item to rest on its cell: a flight, a glide or the pop of a merge.</summary>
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
