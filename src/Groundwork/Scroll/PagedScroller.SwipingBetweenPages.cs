namespace Groundwork;

public sealed partial class PagedScroller
{
    /// <summary>If the content moves more slowly than this, it counts as not moving.</summary>
    private const float NegligibleSpeed = 50;

    public float maxFastSwipeSeconds = 0.3f;
    public int minFastSwipeDistance = 50;

    /// <summary>True to snap to a page as soon as the drag ends. Otherwise the content first slows down.</summary>
    public bool snapsImmediatelyAfterDrag;

    /// <summary>
    /// True if only horizontal swipes turn the page, including slow ones that end while the content is moving. Otherwise each fast swipe
    /// turns the page, and a slow one shows the nearest page.
    /// </summary>
    public bool turnsPageOnlyOnHorizontalSwipe;

    /// <summary>When the content slows down to this speed, it snaps to the nearest page.</summary>
    public float snapBelowSpeed = 10;

    public bool IsScrollingLocked;

    private static readonly PerGame<Action?> PageTurnListeners = new(static () => null);

    private bool _isDragging,
        _isDecelerating;
    private double _dragStartTime;
    private float _dragStartPosition,
        _furthestDragDistance,
        _scrolledWheelNotches;

    /// <summary>Raised when the player turns a page with a swipe or the mouse wheel.</summary>
    public static event Action? PageTurnedByPlayer
    {
        add => PageTurnListeners.Value += value;
        remove => PageTurnListeners.Value -= value;
    }

    public event Action? DragStarted;
    public event Action? DragEnded;

    private float DragDistance => _dragStartPosition - ContentPositionX;

    private void OnBeginDrag(PointerEvent pointer)
    {
        if (IsScrollingLocked)
            return;
        _isDragging = true;
        IsScrollingToPage = false;
        _isDecelerating = false;
        _dragStartTime = Time.RealSeconds;
        _dragStartPosition = ContentPositionX;
        _furthestDragDistance = 0;
        ScrollStarted?.Invoke();
        DragStarted?.Invoke();
    }

    private void OnEndDrag(PointerEvent pointer)
    {
        _isDragging = false;
        if (IsScrollingLocked)
            return;
        DragEnded?.Invoke();
        UpdateFurthestDragDistance();
        float moved = DragDistance;
        float distance = MathF.Abs(moved);
        double dragSeconds = Time.RealSeconds - _dragStartTime;
        bool isFastSwipe = dragSeconds < maxFastSwipeSeconds && distance > minFastSwipeDistance && distance < _viewSize.X;
        bool isHorizontalSwipe = IsHorizontalSwipe(pointer, moved);
        if (isFastSwipe && (isHorizontalSwipe || !turnsPageOnlyOnHorizontalSwipe))
            TurnPageInDragDirection(moved);
        else if (snapsImmediatelyAfterDrag)
            SnapToPageAfterDrag(moved, isHorizontalSwipe);
        else
            _isDecelerating = true;
    }

    private void TurnPageInDragDirection(float dragDistance)
    {
        bool hasTurned = TryTurnToPage(CurrentPage + MathF.Sign(dragDistance));
        if (hasTurned)
            PageTurnListeners.Value?.Invoke();
        else
            ScrollToPage(CurrentPage);
    }

    private void SnapToPageAfterDrag(float dragDistance, bool isHorizontalSwipe)
    {
        // A mouse can leave the window and drag further than one page. The nearest page is then shown.
        bool isWithinOnePage = MathF.Abs(dragDistance) < _viewSize.X;
        bool followsDirection = turnsPageOnlyOnHorizontalSwipe && isHorizontalSwipe && isWithinOnePage;
        int page = followsDirection ? GetPageInScrollDirection(dragDistance) : GetPageNearestToScrollPosition();
        if (page != CurrentPage)
            PageTurnListeners.Value?.Invoke();
        SelectAndScrollToPage(page);
    }

    /// <summary>Turns one page for each step of the mouse wheel, adding up the fractions that touchpads send.</summary>
    private void OnWheel(float notches)
    {
        bool hasReversed = MathF.Sign(notches) == -MathF.Sign(_scrolledWheelNotches);
        _scrolledWheelNotches = hasReversed ? notches : _scrolledWheelNotches + notches;
        if (IsScrollingLocked || _isDragging || MathF.Abs(_scrolledWheelNotches) < 1)
            return;
        int page = CurrentPage - MathF.Sign(_scrolledWheelNotches);
        _scrolledWheelNotches = 0;
        bool hasTurned = TryTurnToPage(page);
        if (hasTurned)
            PageTurnListeners.Value?.Invoke();
    }

    private void UpdateDeceleration()
    {
        ScalePagesAndRaiseScrollEvents();
        if (MathF.Abs(ScrollView.Velocity.X) < snapBelowSpeed)
            SelectAndScrollToPage(GetPageNearestToScrollPosition());
    }

    private void UpdateFurthestDragDistance()
    {
        if (MathF.Abs(DragDistance) > MathF.Abs(_furthestDragDistance))
            _furthestDragDistance = DragDistance;
    }

    /// <summary>True if the player has swiped mainly horizontally and far enough, without dragging back beyond the start.</summary>
    private bool IsHorizontalSwipe(PointerEvent pointer, float dragDistance)
    {
        var distance = Vector2.Abs(pointer.Position - pointer.PressPosition);
        return distance.X > distance.Y && MathF.Abs(dragDistance) > minFastSwipeDistance && dragDistance * _furthestDragDistance > 0;
    }

    /// <summary>
    /// Returns the next page in the direction of the movement. If the player was dragging back, this is the page on which the drag started.
    /// </summary>
    private int GetPageInScrollDirection(float dragDistance)
    {
        float speed = ScrollView.Velocity.X;
        if (MathF.Abs(speed) < NegligibleSpeed)
            return GetPageNearestToScrollPosition();
        // The content still moves in the direction of the drag if its speed and the drag distance have opposite signs.
        bool isMovingOn = speed * dragDistance < 0;
        int page = isMovingOn ? CurrentPage + MathF.Sign(dragDistance) : CurrentPage;
        return Math.Clamp(page, 0, _pagePositions.Count - 1);
    }

    private void SelectAndScrollToPage(int page)
    {
        PageSelected?.Invoke(page);
        ScrollToPage(page);
    }
}
