namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    private readonly List<ItemViewPart> _viewParts = [];

    protected IReadOnlyList<ItemViewPart> ViewParts => _viewParts;

    public ItemJellyView? JellyView => FindViewPart<ItemJellyView>();

    public ItemBoxView ShowBox() => AttachViewPart<ItemBoxView>(Node);

    public ItemJellyView ShowJelly() => AttachViewPart<ItemJellyView>(Node);

    public ItemMaxLevelBadgeView ShowMaxLevelBadge() => AttachViewPart<ItemMaxLevelBadgeView>(Node);

    public void HideBox() => DetachViewPart<ItemBoxView>();

    public void HideJelly() => DetachViewPart<ItemJellyView>();

    public void HideMaxLevelBadge() => DetachViewPart<ItemMaxLevelBadgeView>();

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
    protected void RemoveAllViewParts()
    {
        foreach (var partView in _viewParts)
            partView.RemoveFromItem();
        _viewParts.Clear();
        ItemEffectsController.DestroyParticles();
        SetScale(1);
        Node.Rotation = 0;
        LiftedItemShadow.Alpha = 0;
    }

    protected void UpdateDebugText()
    {
        if (DebugOptions.Current.ShowDebugLayers)
            AttachViewPart<ItemDebugTextView>(Node);
        else
            DetachViewPart<ItemDebugTextView>();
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
    /// <see cref="ItemOpenedChestImageView"/> and its subclass <see cref="ItemOpenedChestRaysView"/> at the same time.
    /// </summary>
    protected T? FindViewPart<T>()
        where T : ItemViewPart
    {
        foreach (var partView in _viewParts)
            if (partView.GetType() == typeof(T))
                return (T)partView;
        return null;
    }

    protected T AttachViewPart<T>(Node parent)
        where T : ItemViewPart
    {
        if (FindViewPart<T>() is { } attached)
            return attached;
        var partView = Board.ItemViewPartFactory.CreateViewPart<T>(this, parent)!;
        _viewParts.Add(partView);
        return partView;
    }

    protected void DetachViewPart<T>()
        where T : ItemViewPart
    {
        if (FindViewPart<T>() is not { } partView)
            return;
        _viewParts.Remove(partView);
        partView.RemoveFromItem();
    }
}
