namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    private readonly List<ItemPartView> _partViews = [];

    protected IReadOnlyList<ItemPartView> PartViews => _partViews;

    public ItemJellyView? JellyView => FindPartView<ItemJellyView>();

    public ItemBoxView ShowBox() => AttachPartView<ItemBoxView>(Node);

    public ItemJellyView ShowJelly() => AttachPartView<ItemJellyView>(Node);

    public ItemMaxLevelBadgeView ShowMaxLevelBadge() => AttachPartView<ItemMaxLevelBadgeView>(Node);

    public void HideBox() => DetachPartView<ItemBoxView>();

    public void HideJelly() => DetachPartView<ItemJellyView>();

    public void HideMaxLevelBadge() => DetachPartView<ItemMaxLevelBadgeView>();

    public void OnEvent(DebugEvents.DebugOverlayToggled e)
    {
        if (IsOnBoard)
            UpdateDebugText();
    }

    /// <summary>Scales the item up from zero at its current position.</summary>
    public void PlayAppearAnimation()
    {
        SetScale(0);
        KillTween(ref _liftTween);
        _liftTween = Node.ScaleTo(1, 0.3f).SetEase(Ease.OutBack);
    }

    /// <summary>Moves the item up and down by its pivot, so that another animation can change its position at the same time.</summary>
    public Tween CreateHopTween(float height, float seconds) =>
        Tween.AnimateProgress(seconds, t => Node.Pivot = new Vector2(0.5f, 0.5f - 4 * height * t * (1 - t)), Node).SetEase(Ease.Linear);

    /// <summary>Stops all animations of the item at their current state.</summary>
    public void KillTweens()
    {
        KillTween(ref ItemRuntimeData.PlacementTween);
        KillMergeHintAnimation();
        KillTween(ref ItemRuntimeData.ClickTween);
        KillTween(ref ItemRuntimeData.SpawnerHintTween);
        RunningAnimations.StopAllAnimations();
        Node.KillTweens();
        ItemIcon.KillAnimations();
    }

    public void KillMergeHintAnimation() => KillTween(ref ItemRuntimeData.MergeHintTween);

    /// <summary>Completes the animation to the item's cell immediately.</summary>
    public void FinishPlacementAnimation() => CompleteTween(ref ItemRuntimeData.PlacementTween);

    /// <summary>Completes the item's animations, so that another action can use the item.</summary>
    public void FinishItemAnimations()
    {
        FinishPlacementAnimation();
        Board.MergeHints.EndHintForItem(this);
        CompleteTween(ref ItemRuntimeData.ClickTween);
        CompleteTween(ref ItemRuntimeData.SpawnerHintTween);
    }

    /// <summary>Makes the item draggable, unless something keeps it on its cell.</summary>
    protected void ResetDragStatus()
    {
        PointerInput.SetDragStatus(Entity.IsMovable() ? ItemPointerInput.DragStatus.DEFAULT : ItemPointerInput.DragStatus.LOCKED);
        PointerInput.SetInteractionStatus(ItemPointerInput.InteractionStatus.ACTIVE);
    }

    protected void InitializeIcon()
    {
        ItemIcon.Initialize(this);
        ItemIcon.SetSprite(Data.Image);
        ItemIcon.SetShown(!Entity.IsBoxed);
        ItemIcon.ResetPositionAndScale(DefaultScale);
        UpdateDebugText();
    }

    /// <summary>Removes all parts and effects of the item from the pooled object.</summary>
    protected void RemoveAllPartViews()
    {
        foreach (var partView in _partViews)
            partView.RemoveFromItem();
        _partViews.Clear();
        ItemEffectsController.DestroyParticles();
        SetScale(1);
        Node.Rotation = 0;
        LiftShadow.Alpha = 0;
    }

    protected void UpdateDebugText()
    {
        if (DebugOptions.Current.ShowDebugLayers)
            AttachPartView<ItemDebugTextView>(Node);
        else
            DetachPartView<ItemDebugTextView>();
    }

    protected void UpdateJelly()
    {
        if (Entity.IsInJellyButNotInBox())
            ShowJelly();
        else
            HideJelly();
    }

    protected void UpdateMaxLevelBadge()
    {
        if (!Entity.IsBoxed && Board.ShouldShowMaxLevelBadge(this))
            ShowMaxLevelBadge();
        else
            HideMaxLevelBadge();
    }

    protected static void KillTween(ref Tween? tweenField)
    {
        var tween = tweenField;
        tweenField = null;
        tween?.Kill();
    }

    protected static void CompleteTween(ref Tween? tweenField)
    {
        var tween = tweenField;
        tweenField = null;
        tween?.Kill(complete: true);
    }

    /// <summary>
    /// Returns the attached part of exactly this class. An item can have an <see cref="ItemOpenChestImageView"/> and its subclass
    /// <see cref="ItemOpenChestRaysView"/> at the same time.
    /// </summary>
    protected T? FindPartView<T>()
        where T : ItemPartView
    {
        foreach (var partView in _partViews)
            if (partView.GetType() == typeof(T))
                return (T)partView;
        return null;
    }

    protected T AttachPartView<T>(Node parent)
        where T : ItemPartView
    {
        if (FindPartView<T>() is { } attached)
            return attached;
        var partView = Board.ItemPartViewFactory.CreatePartView<T>(this, parent)!;
        _partViews.Add(partView);
        return partView;
    }

    protected void DetachPartView<T>()
        where T : ItemPartView
    {
        if (FindPartView<T>() is not { } partView)
            return;
        _partViews.Remove(partView);
        partView.RemoveFromItem();
    }
}
