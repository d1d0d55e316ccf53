/*
 * Plays a merge hint as looping tweens on both items and puts each back as it was.
 * AnimateMergeHint starts the pair, and each item gets a HintedItem in _hintedItems that holds the
 * values to restore. That list decides whether a hint counts as playing, so no new hint starts
 * while it has entries. An entry ends in ResetHintedItem, reached when the loops finish, when the
 * return move finishes, or directly from EndHintForItem.
 */
namespace RibbonRoom;

// The animation of a merge hint, in which two items move towards each other.
public abstract partial class MergeHintControllerBase
{
    /// <summary>The distance by which an item moves towards its partner, in cells.</summary>
    public float HintedItemMoveDistance = 0.13f;
    public float HintedItemMoveDistanceInJelly = 0.06f;

    /// <summary>The scale of a hinted item: by default, in jelly, and if the whole item is scaled instead of only its icon.</summary>
    public float HintedItemScale = 1.12f,
        HintedItemScaleInJelly = 1.07f,
        HintedItemScaleIfWholeItemMoves = 1.08f;
    public float HintedItemMoveSeconds = 0.32f;
    public float HintedItemReturnSeconds = 0.12f;
    /// <summary>
    /// Each of these is one move out and one back, so 2 gives four tween loops of
    /// HintedItemMoveSeconds, 1.28 seconds in all.
    /// </summary>
    public int BackAndForthMovesPerHint = 2;

    private readonly List<HintedItem> _hintedItems = [];

    public bool IsInCurrentHint(ItemControllerBase item) => _hintedItems.Exists(hintedItem => hintedItem.Item == item);

    /// <summary>Ends the hint if the item is part of it. The item is reset immediately, and its partner moves back.</summary>
    public void EndHintForItem(ItemControllerBase item)
    {
        if (!item.ItemRuntimeData.IsMergeHintPlaying)
            return;
        var hintedItem = _hintedItems.Find(hinted => hinted.Item == item);
        if (hintedItem == null)
            return;
        // The tween is killed first, or it would go on writing the position that the reset
        // restores. The reset also takes the item off the list, so InterruptHint then moves only
        // the partner back.
        item.Animations.KillMergeHint();
        ResetHintedItem(hintedItem);
        InterruptHint();
    }

    private void AnimateMergeHint(MergeHint hint)
    {
        var (first, second) = hint;
        var direction = Vector2.Normalize(second.Node.WorldPosition - first.Node.WorldPosition);
        // Exactly one item is in front: the one with the larger y index, or the second if both are
        // equal.
        var firstInFront = first.Entity.BoardIndex.y > second.Entity.BoardIndex.y;
        StartMovingHintedItem(first, direction, firstInFront);
        StartMovingHintedItem(second, -direction, !firstInFront);
    }

    private void StartMovingHintedItem(ItemControllerBase item, Vector2 direction, bool isInFront)
    {
        // Running animations must end before CreateHintedItem reads the position, or a point in
        // mid-movement would be restored as the item's resting place.
        item.Animations.FinishAll();
        item.ItemIcon.KillAnimations();
        item.ItemIcon.ResetPositionAndScale(item.DefaultScale);

        var isInJelly = item.Entity.IsJelly;
        // An item with a max level badge moves whole even in jelly. It then takes the short jelly
        // distance of 0.06 but the whole-item scale of 1.08.
        var movesWholeItem = (item.IsSpawner() && !isInJelly) || item.Board.ShouldShowMaxLevelBadge(item);
        var hintedItem = CreateHintedItem(item, movesWholeItem);
        var offset = direction * (isInJelly ? HintedItemMoveDistanceInJelly : HintedItemMoveDistance);
        var scale =
            movesWholeItem ? HintedItemScaleIfWholeItemMoves
            : isInJelly ? HintedItemScaleInJelly
            : HintedItemScale;

        _hintedItems.Add(hintedItem);
        hintedItem.Data.IsMergeHintPlaying = true;
        // This must follow CreateHintedItem, which records the unshifted drawing order to restore
        // later.
        item.Sorting.ShiftForMergeHint(
            isInFront ? SortingLayerManager.MergeHintSortingOffsetOfFrontItem : SortingLayerManager.MergeHintSortingOffsetOfRearItem
        );
        hintedItem.Data.MergeHintTween = AnimateHintedItem(hintedItem, offset, scale);
    }

    private static HintedItem CreateHintedItem(ItemControllerBase item, bool movesWholeItem)
    {
        var animatedNode = movesWholeItem ? item.Node : item.IconNode;
        return new HintedItem(
            item,
            item.ItemRuntimeData,
            animatedNode,
            PositionBeforeHint: animatedNode.Position,
            DefaultScale: movesWholeItem ? 1 : item.DefaultScale,
            item.Sorting.Current.SortingOrder
        );
    }

    private Tween AnimateHintedItem(HintedItem hintedItem, Vector2 offset, float scale)
    {
        // The number is even, so the last yoyo loop ends where the first began and the final reset
        // causes no jump.
        var forwardAndBackMoveCount = 2 * BackAndForthMovesPerHint;
        return Tween
            .AnimateProgress(
                HintedItemMoveSeconds,
                progress =>
                {
                    // Both values are computed from the stored start, so nothing accumulates over
                    // the loops. At progress 0.5, a normal item is 0.065 away and at 1.06 times
                    // its default scale.
                    hintedItem.AnimatedNode.Position = hintedItem.PositionBeforeHint + offset * progress;
                    hintedItem.AnimatedNode.SetScale(hintedItem.DefaultScale * float.Lerp(1, scale, progress));
                },
                hintedItem.Item.Node
            )
            .SetEase(Ease.InOutSine)
            .SetLoops(forwardAndBackMoveCount, yoyo: true)
            .OnComplete(() => ResetHintedItem(hintedItem));
    }

    /// <summary>
    /// Entries stay listed until their return tween completes, which keeps IsHintAnimationPlaying
    /// true and delays the idle time that follows an interrupted hint.
    /// </summary>
    private void MoveHintedItemsBack()
    {
        foreach (var hintedItem in _hintedItems)
        {
            // A second call must not restart a return already under way, and a controller that now
            // has other data must not be moved.
            if (hintedItem.IsReturning || !hintedItem.Item.IsStillSameItem(hintedItem.Data))
                continue;
            hintedItem.IsReturning = true;
            hintedItem.Item.Animations.KillMergeHint();
            // The drawing order is restored before the item moves back, because the ring around a merge partner takes its drawing order
            // from the item.
            hintedItem.Item.Sorting.RestoreAfterMergeHint(hintedItem.SortingOrder);
            hintedItem.Data.MergeHintTween = Tween
                .CreateSequence(hintedItem.Item.Node)
                .Append(hintedItem.AnimatedNode.MoveLocal(hintedItem.PositionBeforeHint, HintedItemReturnSeconds))
                .AppendInParallel(hintedItem.AnimatedNode.ScaleTo(hintedItem.DefaultScale, HintedItemReturnSeconds))
                .OnComplete(() => ResetHintedItem(hintedItem));
        }
    }

    private void ResetHintedItem(HintedItem hintedItem)
    {
        _hintedItems.Remove(hintedItem);
        // The flag is cleared on the data stored at the start, even if the controller has since
        // received another item. Only the node and sorting changes below need the item to be the
        // same.
        hintedItem.Data.IsMergeHintPlaying = false;
        if (!hintedItem.Item.IsStillSameItem(hintedItem.Data))
            return;
        hintedItem.AnimatedNode.Position = hintedItem.PositionBeforeHint;
        hintedItem.AnimatedNode.SetScale(hintedItem.DefaultScale);
        hintedItem.Item.Sorting.RestoreAfterMergeHint(hintedItem.SortingOrder);
    }

    /// <summary>An item that moves towards its partner, and the values to restore after the hint.</summary>
    private sealed record HintedItem(
        ItemControllerBase Item,
        ItemRuntimeDataBase Data,
        Node AnimatedNode,
        Vector2 PositionBeforeHint,
        float DefaultScale,
        int SortingOrder
    )
    {
        public bool IsReturning { get; set; }
    }
}
