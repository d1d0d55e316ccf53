namespace RibbonRoom;

// The animation of a merge hint, in which two items lean towards each other.
public abstract partial class MergeHintControllerBase
{
    /// <summary>The distance by which an item leans towards its partner, in cells.</summary>
    public float DefaultLeanDistance = 0.13f;
    public float LeanDistanceInJelly = 0.06f;

    /// <summary>The scale of a leaning item: by default, in jelly, and if the whole item is scaled instead of only its icon.</summary>
    public float DefaultLeanScale = 1.12f,
        LeanScaleInJelly = 1.07f,
        WholeItemLeanScale = 1.08f;
    public float LeanSeconds = 0.32f;
    public float LeanReturnSeconds = 0.12f;
    public int LeansPerHint = 2;

    private readonly List<LeaningItem> _leaningItems = [];

    public bool IsInCurrentHint(ItemControllerBase item) => _leaningItems.Exists(lean => lean.Item == item);

    /// <summary>Ends the hint if the item is part of it. The item is reset immediately, and its partner moves back.</summary>
    public void EndHintForItem(ItemControllerBase item)
    {
        if (!item.ItemRuntimeData.IsMergeHintPlaying)
            return;
        var leaningItem = _leaningItems.Find(lean => lean.Item == item);
        if (leaningItem == null)
            return;
        item.KillMergeHintAnimation();
        EndLeaning(leaningItem);
        InterruptHint();
    }

    private void AnimateMergeHint(MergeHint hint)
    {
        var (first, second) = hint;
        var direction = Vector2.Normalize(second.Node.WorldPosition - first.Node.WorldPosition);
        var firstInFront = first.Entity.BoardIndex.y > second.Entity.BoardIndex.y;
        StartLeaning(first, direction, firstInFront);
        StartLeaning(second, -direction, !firstInFront);
    }

    private void StartLeaning(ItemControllerBase item, Vector2 direction, bool isInFront)
    {
        item.FinishItemAnimations();
        item.ItemIcon.KillAnimations();
        item.ItemIcon.ResetPositionAndScale(item.DefaultScale);

        var isInJelly = item.Entity.IsJelly;
        var movesWholeItem = (item.IsSpawner() && !isInJelly) || item.Board.ShouldShowMaxLevelBadge(item);
        var lean = CreateLeaningItem(item, movesWholeItem);
        var offset = direction * (isInJelly ? LeanDistanceInJelly : DefaultLeanDistance);
        var leanScale =
            movesWholeItem ? WholeItemLeanScale
            : isInJelly ? LeanScaleInJelly
            : DefaultLeanScale;

        _leaningItems.Add(lean);
        lean.Data.IsMergeHintPlaying = true;
        item.ShiftSortingForMergeHint(
            isInFront ? SortingLayerManager.FrontItemOrderOffsetInMergeHint : SortingLayerManager.BackItemOrderOffsetInMergeHint
        );
        lean.Data.MergeHintTween = AnimateLeaning(lean, offset, leanScale);
    }

    private static LeaningItem CreateLeaningItem(ItemControllerBase item, bool movesWholeItem)
    {
        var animatedNode = movesWholeItem ? item.Node : item.IconNode;
        return new LeaningItem(
            item,
            item.ItemRuntimeData,
            animatedNode,
            PositionBeforeLeaning: animatedNode.Position,
            DefaultScale: movesWholeItem ? 1 : item.DefaultScale,
            item.Sorting.SortingOrder
        );
    }

    private Tween AnimateLeaning(LeaningItem lean, Vector2 offset, float leanScale)
    {
        var forwardAndBackMoveCount = 2 * LeansPerHint;
        return Tween
            .AnimateProgress(
                LeanSeconds,
                progress =>
                {
                    lean.AnimatedNode.Position = lean.PositionBeforeLeaning + offset * progress;
                    lean.AnimatedNode.SetScale(lean.DefaultScale * float.Lerp(1, leanScale, progress));
                },
                lean.Item.Node
            )
            .SetEase(Ease.InOutSine)
            .SetLoops(forwardAndBackMoveCount, yoyo: true)
            .OnComplete(() => EndLeaning(lean));
    }

    private void MoveLeaningItemsBack()
    {
        foreach (var lean in _leaningItems)
        {
            if (lean.IsReturning || !lean.Item.IsStillSameItem(lean.Data))
                continue;
            lean.IsReturning = true;
            lean.Item.KillMergeHintAnimation();
            // The drawing order is restored before the item moves back, because the ring around a merge partner takes its drawing order
            // from the item.
            lean.Item.RestoreSortingAfterMergeHint(lean.SortingOrder);
            lean.Data.MergeHintTween = Tween
                .CreateSequence(lean.Item.Node)
                .Append(lean.AnimatedNode.MoveLocal(lean.PositionBeforeLeaning, LeanReturnSeconds))
                .AppendInParallel(lean.AnimatedNode.ScaleTo(lean.DefaultScale, LeanReturnSeconds))
                .OnComplete(() => EndLeaning(lean));
        }
    }

    private void EndLeaning(LeaningItem leaningItem)
    {
        _leaningItems.Remove(leaningItem);
        leaningItem.Data.IsMergeHintPlaying = false;
        if (!leaningItem.Item.IsStillSameItem(leaningItem.Data))
            return;
        leaningItem.AnimatedNode.Position = leaningItem.PositionBeforeLeaning;
        leaningItem.AnimatedNode.SetScale(leaningItem.DefaultScale);
        leaningItem.Item.RestoreSortingAfterMergeHint(leaningItem.SortingOrder);
    }

    /// <summary>An item that leans towards its partner, and the values to restore after the hint.</summary>
    private sealed record LeaningItem(
        ItemControllerBase Item,
        ItemRuntimeDataBase Data,
        Node AnimatedNode,
        Vector2 PositionBeforeLeaning,
        float DefaultScale,
        int SortingOrder
    )
    {
        public bool IsReturning { get; set; }
    }
}
