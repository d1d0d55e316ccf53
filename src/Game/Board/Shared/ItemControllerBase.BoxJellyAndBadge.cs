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

    protected void InitializeIcon()
    {
        ItemIcon.Initialize(this);
        ItemIcon.SetSprite(Data.Image);
        ItemIcon.SetShown(!Entity.IsBoxed);
        ItemIcon.ResetPositionAndScale(DefaultScale);
        UpdateDebugText();
    }

    /// <summary>Removes all parts and effects, and resets the scale and rotation, because the object is reused for another item.</summary>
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

    /// <summary>
    /// Returns the attached part of exactly this class, not of a subclass. For example, an item can have an
    /// <see cref="OpenChestImageView"/> and its subclass <see cref="OpenChestRaysView"/> at the same time.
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
