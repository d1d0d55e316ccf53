namespace RibbonRoom;

/// <summary>What any board knows about an item only while it lies there; never saved.</summary>
public abstract class ItemRuntimeDataBase
{
    public string Name = "";
    public BoardItemData BoardItemData = null!;

    /// <summary>The world position of the item's cell, to which a refused drop returns.</summary>
    public Vector2 PreviousPosition;
    public Coordinate PreviousIndexForSellable;

    public Tween? SpawnerHintSequence;
    public Tween? ClickSequence;
    public Tween? MergeHintSequence;

    /// <summary>Whatever is bringing the item to rest on its cell: a flight, a glide or the pop of a merge.</summary>
    public Tween? PanelSpawnSequence;

    public bool SpawnAnimating;
    public bool IsFlyingToTask;
    public bool ProgressBarPresent;

    public bool SpawnLock = true;
    public bool DragLock;
    public bool ClickDownLock;
    public bool MergeTargetLock;
    public bool MergeHintLock;
    public bool SpawnerHintLock;
}
