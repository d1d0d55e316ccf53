namespace RibbonRoom;

// The ways in which an item comes to rest on its cell. It is locked on the way and freed when it lands.
public abstract partial class BoardControllerBase
{
    /// <summary>The two halves of the flight of a new item, which the placement animation tunes to the distance.</summary>
    public AnimationLoop SpawnFlightLoop = null!;
    public AnimationLoop SpawnBounceLoop = null!;

    /// <summary>How high, in cells, a thrown item rises above its path, and how high it bounces.</summary>
    public float ThrowHeight = 0.55f;
    public float BounceHeight = 0.09f;

    public DoMove MoveAnimation = null!;
    public DoMove SwapAnimation = null!;
    public DoMove ReturnAnimation = null!;
    public AnimationLoop MergedItemAppearLoop = null!;

    protected static void UnlockPlacedItem(ItemControllerBase item)
    {
        item.ItemRuntimeData.IsFlyingToCell = false;
        item.ItemRuntimeData.ClickDownLock = false;
        item.UpdateSorting(moveToFront: false);
        item.SetLanded(true);
    }

    /// <summary>Throws the item to its cell.</summary>
    /// <param name="item">It starts where it is.</param>
    /// <param name="cell">Where it comes to rest.</param>
    /// <param name="onLanded">Runs when it does, unless something ends the flight before.</param>
    /// <param name="onEnded">Runs either way.</param>
    protected void ThrowItemToCell(ItemControllerBase item, CellControllerBase cell, Action onLanded, Action? onEnded = null)
    {
        item.ItemRuntimeData.IsFlyingToCell = true;
        var flight = BoardPlacementAnimation.CreateSequence(item, cell);
        var airborne = SpawnFlightLoop.GetAnimationItem<AnimationItem>("projectile")!.Duration;
        item.ItemRuntimeData.PlacementTween = flight
            .Insert(0, item.CreateHopTween(ThrowHeight, airborne))
            .Insert(airborne, item.CreateHopTween(BounceHeight, flight.Duration - airborne))
            .InsertCallback(airborne, () =>
            {
                item.ItemIcon.PlayLandingSquash(item.DefaultScale);
                // A quick hand reaches for it before it has bounced.
                item.SetPointerEnabled(true);
            })
            .OnComplete(() =>
            {
                item.SetScale(1);
                item.Node.WorldPosition = cell.Node.WorldPosition;
                onLanded();
            })
            .OnKill(() =>
            {
                item.Node.Pivot = new Vector2(0.5f);
                onEnded?.Invoke();
            });
    }

    protected static void GlideItemToCell(ItemControllerBase item, DoMove animation, Action onLanded) =>
        item.ItemRuntimeData.PlacementTween = animation
            .GetTween(item.Node, item.ItemRuntimeData.CellWorldPosition)
            .OnComplete(() =>
            {
                item.ItemIcon.PlayLandingSquash(item.DefaultScale);
                onLanded();
            });

    /// <summary>What two items have become pops up in their place.</summary>
    protected void AnimateMergedItem(ItemControllerBase item, Action onCompleted)
    {
        // It starts at the size at which the pair vanished, so that no frame shows an empty cell.
        item.Node.Scale = item.MergeDisappearAnimation.scale;
        item.SetPointerEnabled(true);
        item.UpdateSorting(moveToFront: true);
        item.ItemRuntimeData.PlacementTween = item
            .AnimationController.StartLoop(MergedItemAppearLoop, item.Node)!
            .OnComplete(() =>
            {
                item.SetLanded(true);
                onCompleted();
            });
    }
}
