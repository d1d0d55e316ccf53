namespace RibbonRoom;

// The ways in which an item comes to rest on its cell. It is locked on the way and freed when it lands.
public abstract partial class BoardControllerBase
{
    /// <summary>The two halves of the flight of a new item, which the placement animation tunes to the distance.</summary>
    public AnimationLoop SpawnLoop1 = null!;
    public AnimationLoop SpawnLoop2 = null!;

    /// <summary>How high, in cells, a thrown item rises above its path, and how high it bounces.</summary>
    public float ThrowHeight = 0.55f;
    public float BounceHeight = 0.09f;

    public DoMove MiscMovePlacementAnim = null!;
    public DoMove MiscSwapPlacementAnim = null!;
    public DoMove MiscRevertPlacementAnim = null!;
    public AnimationLoop MergedItemLoop = null!;

    protected static void FreeToPlay(ItemControllerBase item)
    {
        item.ItemRuntimeData.SpawnAnimating = false;
        item.ItemRuntimeData.ClickDownLock = false;
        item.ArrangeSorting(moveToFront: false);
        item.SetLanded(true);
    }

    /// <summary>Throws the item to its cell.</summary>
    /// <param name="item">It starts where it is.</param>
    /// <param name="cell">Where it comes to rest.</param>
    /// <param name="landed">Runs when it does, unless something ends the flight before.</param>
    /// <param name="ended">Runs either way.</param>
    protected void Throw(ItemControllerBase item, CellControllerBase cell, Action landed, Action? ended = null)
    {
        item.ItemRuntimeData.SpawnAnimating = true;
        var flight = BoardPlacementAnimation.Get(item, cell);
        var airborne = SpawnLoop1.GetAnimationItem<AnimationItem>("projectile")!.Duration;
        item.ItemRuntimeData.PanelSpawnSequence = flight
            .Insert(0, item.Hop(ThrowHeight, airborne))
            .Insert(airborne, item.Hop(BounceHeight, flight.Duration - airborne))
            .InsertCallback(airborne, () =>
            {
                item.ItemIcon.Squash(item.RestScale);
                // A quick hand reaches for it before it has bounced.
                item.SetColliderState(true);
            })
            .OnComplete(() =>
            {
                item.SetScale(1);
                item.Node.WorldPosition = cell.Node.WorldPosition;
                landed();
            })
            .OnKill(() =>
            {
                item.Node.Pivot = new Vector2(0.5f);
                ended?.Invoke();
            });
    }

    protected static void Glide(ItemControllerBase item, DoMove step, Action landed) =>
        item.ItemRuntimeData.PanelSpawnSequence = step.GetTween(item.Node, item.ItemRuntimeData.PreviousPosition)
            .OnComplete(() =>
            {
                item.ItemIcon.Squash(item.RestScale);
                landed();
            });

    /// <summary>What two items have become pops up in their place.</summary>
    protected void PopUp(ItemControllerBase item, Action done)
    {
        // It starts at the size at which the pair vanished, so that no frame shows an empty cell.
        item.Node.Scale = item.MergeDisappear.scale;
        item.SetColliderState(true);
        item.ArrangeSorting(moveToFront: true);
        item.ItemRuntimeData.PanelSpawnSequence = item
            .AnimationController.StartLoop(MergedItemLoop, item.Node)!
            .OnComplete(() =>
            {
                item.SetLanded(true);
                done();
            });
    }
}
