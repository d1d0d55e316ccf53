namespace RibbonRoom;

/// <summary>An entry of the strip above the board: a task card, the rewards area or a feature's icon.</summary>
public abstract partial class TaskStripEntry : GameComponent, IFeatureIcon, IComparable<TaskStripEntry>
{
    public const int MaxSortOrderWithinType = 100000;
    private const float SlideSeconds = 0.32f,
        SecondsUntilPlayerHasSeenMove = 0.5f;

    public TaskStripEntryType EntryType;

    /// <summary>The visible part of the entry. It moves smoothly when the entry itself jumps to a new position.</summary>
    public Node? VisibleContent;

    private Vector2 _defaultSize;
    private float _distanceToPlaceBeforeMove;
    private double _playerHasSeenMoveAt;

    /// <summary>The feature that the icon belongs to, or null.</summary>
    public IFeatureHandler? Feature { get; set; }

    public bool TakesSpaceOnStrip { get; private set; } = true;

    /// <summary>True while the entry moves to a new place, and until the player can have seen where it is now.</summary>
    public bool HasJustMoved => Time.GameSeconds < _playerHasSeenMoveAt;

    /// <summary>The position of a feature's icon among the icons of the same type, the lowest first.</summary>
    public virtual int OrderAmongFeatureIcons => -1;

    public int SortOrderOfType { get; set; }

    public int SortOrderWithinType { get; set; }

    /// <summary>Entries with the same sort order are sorted by this number.</summary>
    public int InsertionOrder { get; set; }

    public int GetSortOrder() => SortOrderWithinType + SortOrderOfType * MaxSortOrderWithinType;

    public int CompareTo(TaskStripEntry? other) => other == null ? 1 : GetSortOrder().CompareTo(other.GetSortOrder());

    public void SetSortOrder(int orderOfType, int orderWithinType)
    {
        SortOrderOfType = orderOfType;
        SortOrderWithinType = orderWithinType;
    }

    public void CollapseToZeroSize()
    {
        TakesSpaceOnStrip = false;
        Node.SizeRelativeToAnchors = Vector2.Zero;
    }

    public void RestoreDefaultSize()
    {
        TakesSpaceOnStrip = true;
        Node.SizeRelativeToAnchors = _defaultSize;
    }

    /// <summary>Called just before the strip destroys the entry.</summary>
    public virtual void OnRemovingFromStrip() { }

    /// <summary>True if a button of this entry was at the given position before the entry moved.</summary>
    public bool WasButtonAtPositionBeforeMove(Button button, Vector2 worldPosition)
    {
        float distanceToPlaceBeforeMove = _distanceToPlaceBeforeMove - VisibleContent!.AnchoredPosition.X;
        var samePositionOnButtonNow = Node.LocalToWorld(Node.WorldToLocal(worldPosition) - new Vector2(distanceToPlaceBeforeMove, 0));
        return button.Node.ContainsWorldPoint(samePositionOnButtonNow, button.Node.HitPadding);
    }

    /// <summary>Called when the entry is added to the strip. Cards are used again for other customers.</summary>
    internal void ForgetPlaceBeforeMove() => _playerHasSeenMoveAt = 0;

    internal void SlideFromOldPosition(Vector2 oldWorldPosition, AnimationPreset? slideAnimation)
    {
        float distanceToOldPosition = Node.WorldToLocal(oldWorldPosition).X;
        if (VisibleContent == null || MathF.Abs(distanceToOldPosition) < 1)
            return;
        VisibleContent.KillTweens();
        VisibleContent.AnchoredPosition += new Vector2(distanceToOldPosition, 0);
        _distanceToPlaceBeforeMove = HasJustMoved ? _distanceToPlaceBeforeMove + distanceToOldPosition : VisibleContent.AnchoredPosition.X;
        _playerHasSeenMoveAt = Time.GameSeconds + SecondsUntilPlayerHasSeenMove;
        if (slideAnimation == null)
            VisibleContent.MoveToAnchoredPosition(Vector2.Zero, SlideSeconds).SetEase(Ease.OutCubic);
        else
            slideAnimation.StartAnimation(VisibleContent);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _defaultSize = Node.SizeRelativeToAnchors;
    }

    protected override void OnDestroy()
    {
        CurrentGame.TaskStrip?.Row.Remove(this);
        base.OnDestroy();
    }
}

/// <summary>A strip entry that hides when the player leaves the board, and appears again when the player returns.</summary>
public interface IAnimatedOnScreenChange
{
    void PlayScreenChangeAnimation(bool isAppearing);
}
