namespace RibbonRoom;

// Animates items to their cells. An item is locked until it lands.
public abstract partial class BoardControllerBase
{
    /// <summary>
    /// The flight of a new item and the bounce after it. <see cref="ItemPlacementAnimation"/> adapts them to the distance.
    /// </summary>
    public AnimationPreset SpawnFlightAnimation = null!;
    public AnimationPreset SpawnBounceAnimation = null!;

    /// <summary>How high a thrown item rises above the straight line, and how high it bounces, in cells.</summary>
    public float ThrowHeightInCells = 0.55f;
    public float BounceHeightInCells = 0.09f;

    public DoMove ItemMoveAnimation = null!;
    public DoMove ItemSwapAnimation = null!;
    public DoMove ItemReturnAnimation = null!;
    public AnimationPreset MergedItemAppearAnimation = null!;

    public static void FinishItemPlacement(ItemControllerBase item)
    {
        item.Sorting.Update(moveToFront: false);
        item.SetPlacedInCell(true);
    }

    /// <summary>Throws the item from its current position to a cell.</summary>
    /// <param name="onLanded">Called when the item lands. Not called if the flight is interrupted.</param>
    /// <param name="onLandedOrInterrupted">Called when the flight ends, even if it is interrupted.</param>
    public void ThrowItemToCell(ItemControllerBase item, CellControllerBase cell, Action onLanded, Action? onLandedOrInterrupted = null)
    {
        item.Locks.StartFlightToCell();
        var (flight, airborneSeconds) = ItemPlacementAnimation.CreatePlacementAnimation(item, cell);
        item.ItemRuntimeData.PlacementTween = flight
            .Insert(0, item.Animations.CreateHopTween(ThrowHeightInCells, airborneSeconds))
            .Insert(airborneSeconds, item.Animations.CreateHopTween(BounceHeightInCells, flight.Duration - airborneSeconds))
            .InsertCallback(airborneSeconds, () => StartBounce(item))
            .OnComplete(() =>
            {
                item.SetScale(1);
                item.Node.WorldPosition = cell.Node.WorldPosition;
                onLanded();
            })
            .OnKill(() =>
            {
                item.Node.Pivot = new Vector2(0.5f);
                onLandedOrInterrupted?.Invoke();
            });
    }

    /// <summary>The item receives input before its bounce ends, so that a fast player can use it.</summary>
    private static void StartBounce(ItemControllerBase item)
    {
        item.ItemIcon.PlaySquashAnimation(item.DefaultScale);
        item.SetPointerEnabled(true);
    }

    public static void GlideItemToCell(ItemControllerBase item, DoMove animation, Action onLanded) =>
        item.ItemRuntimeData.PlacementTween = animation
            .CreateTween(item.Node, item.ItemRuntimeData.CellWorldPosition)
            .OnComplete(() =>
            {
                item.ItemIcon.PlaySquashAnimation(item.DefaultScale);
                onLanded();
            });

    public void PlayMergedItemAppearance(ItemControllerBase item, Action onCompleted)
    {
        // The merged item starts at the size at which the original items disappeared.
        item.Node.Scale = item.MergingItemDisappearAnimation.Scale;
        item.SetPointerEnabled(true);
        item.Sorting.Update(moveToFront: true);
        item.ItemRuntimeData.PlacementTween = item
            .RunningAnimations.StartAnimation(MergedItemAppearAnimation, item.Node)!
            .OnComplete(() =>
            {
                item.SetPlacedInCell(true);
                onCompleted();
            });
    }
}
