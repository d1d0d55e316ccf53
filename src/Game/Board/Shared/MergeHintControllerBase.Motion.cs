namespace RibbonRoom;

// How a pair leans together, and how it is given back.
public abstract partial class MergeHintControllerBase
{
    /// <summary>How far an item leans towards its partner, in cells.</summary>
    public float DefaultItemMovementAlpha = 0.13f;
    public float JellyItemMovementAlpha = 0.06f;

    /// <summary>How much it swells meanwhile. In jelly there is little room, and what moves with all its marks is large already.</summary>
    public float DefaultItemScaleUp = 1.12f,
        JellyItemScaleUp = 1.07f,
        SpawnerItemScaleUp = 1.08f;
    public float LeanSeconds = 0.32f;
    public float WayBackSeconds = 0.12f;
    public int LeanCount = 2;

    private readonly List<Lean> _leaning = [];

    public bool IsCurrentMergeHintItem(ItemControllerBase item) => _leaning.Exists(lean => lean.Item == item);

    /// <summary>Gives an item back at once, to whoever needs it now; its partner glides home.</summary>
    public void GiveBack(ItemControllerBase item)
    {
        if (!item.ItemRuntimeData.MergeHintLock || _leaning.Find(lean => lean.Item == item) is not { } held)
            return;
        item.KillMergeHintAnimation();
        Release(held);
        Interrupt();
    }

    private void AnimateMergeHint(MergeHint hint)
    {
        var (first, second) = hint;
        var direction = Vector2.Normalize(second.Node.WorldPosition - first.Node.WorldPosition);
        var firstInFront = first.Entity.BoardIndex.y > second.Entity.BoardIndex.y;
        StartLean(first, direction, firstInFront);
        StartLean(second, -direction, !firstInFront);
    }

    private void StartLean(ItemControllerBase item, Vector2 direction, bool inFront)
    {
        item.Settle();
        item.ItemIcon.DoKillTransform();
        item.ItemIcon.ResetPositionAndScale(item.RestScale);

        // Marks that sit on the item move with it; an item in jelly struggles inside it.
        var entity = item.Entity;
        var whole = (item.IsSpawner() && !entity.IsJelly) || item.Board.IsTopLevel(item);
        var body = whole ? item.Node : item.IconTransform;
        var lean = new Lean(item, item.ItemRuntimeData, body, body.Position, whole ? 1 : item.RestScale, item.SortingData.Order);
        var reach = direction * (entity.IsJelly ? JellyItemMovementAlpha : DefaultItemMovementAlpha);
        var swelling =
            whole ? SpawnerItemScaleUp
            : entity.IsJelly ? JellyItemScaleUp
            : DefaultItemScaleUp;
        _leaning.Add(lean);
        lean.Data.MergeHintLock = true;
        item.StartMergeHintSorting(
            inFront ? SortingLayerManager.ItemMergeHintFrontExtraSortingOrder : SortingLayerManager.ItemMergeHintBackExtraSortingOrder
        );
        lean.Data.MergeHintSequence = Tween
            .Progress(
                LeanSeconds,
                t =>
                {
                    body.Position = lean.Home + reach * t;
                    body.SetScale(lean.RestScale * float.Lerp(1, swelling, t));
                },
                item.Node
            )
            .With(Ease.InOutSine)
            .Loops(2 * LeanCount, yoyo: true)
            .OnComplete(() => Release(lean));
    }

    private void GlideHome()
    {
        foreach (var lean in _leaning)
        {
            if (lean.IsReturning || !lean.Item.Holds(lean.Data))
                continue;
            lean.IsReturning = true;
            lean.Item.KillMergeHintAnimation();
            // The ring around the partner of a drag lies just under it.
            lean.Item.RestoreMergeHintSorting(lean.Order);
            lean.Data.MergeHintSequence = Tween
                .Sequence(lean.Item.Node)
                .Append(lean.Body.MoveLocal(lean.Home, WayBackSeconds))
                .Join(lean.Body.ScaleTo(lean.RestScale, WayBackSeconds))
                .OnComplete(() => Release(lean));
        }
    }

    private void Release(Lean lean)
    {
        _leaning.Remove(lean);
        lean.Data.MergeHintLock = false;
        if (!lean.Item.Holds(lean.Data))
            return;
        lean.Body.Position = lean.Home;
        lean.Body.SetScale(lean.RestScale);
        lean.Item.RestoreMergeHintSorting(lean.Order);
    }

    /// <summary>One leaning item, and what it returns to.</summary>
    private sealed record Lean(ItemControllerBase Item, ItemRuntimeDataBase Data, Node Body, Vector2 Home, float RestScale, int Order)
    {
        public bool IsReturning { get; set; }
    }
}
