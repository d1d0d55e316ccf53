namespace Groundwork;

public sealed partial class ScrollSnapBehaviour
{
    /// <summary>A page that moves slower than this is at rest.</summary>
    private const float MaxIdleSpeed = 50;

    public float fastSwipeThresholdTime = 0.3f;
    public int fastSwipeThresholdDistance = 50;

    /// <summary>Snap when the finger lifts, without coasting first.</summary>
    public bool snapToFirst;

    /// <summary>As in a book, a hand that goes across and lets go in motion turns the page. At rest, and without this, the nearest one comes.</summary>
    public bool turnsPageOnSwipe;

    /// <summary>Coasting ends below this speed.</summary>
    public float minDecelerationSpeed = 10;

    public bool IsLocked;

    private bool _isDragging,
        _isDecelerating;
    private double _dragStartTime;
    private float _startPosition,
        _furthestDragDistance,
        _wheelNotches;

    /// <summary>The player has turned a page, by a swipe or the wheel.</summary>
    public static event Action? PageTurnedByPlayer;

    public event Action? DragStarted;
    public event Action? DragEnded;

    private void OnBeginDrag(PointerEvent pointer)
    {
        if (IsLocked)
            return;
        (_isDragging, IsScrollingToPage, _isDecelerating) = (true, false, false);
        (_dragStartTime, _startPosition, _furthestDragDistance) = (Time.RealSeconds, Position, 0);
        ScrollStarted?.Invoke();
        DragStarted?.Invoke();
    }

    private void OnEndDrag(PointerEvent pointer)
    {
        _isDragging = false;
        if (IsLocked)
            return;
        DragEnded?.Invoke();
        float moved = UpdateDragDistance();
        bool mayTurn = !turnsPageOnSwipe || IsHorizontalSwipe(pointer, moved);
        if (
            mayTurn
            && Time.RealSeconds - _dragStartTime < fastSwipeThresholdTime
            && MathF.Abs(moved) > fastSwipeThresholdDistance
            && MathF.Abs(moved) < _viewSize.X
        )
        {
            // A swipe past the first or last page has nowhere to turn to.
            if (TryTurnToPage(CurrentPage + MathF.Sign(moved)))
                PageTurnedByPlayer?.Invoke();
            else
                ScrollToPage(CurrentPage);
        }
        else if (snapToFirst)
        {
            // A mouse may leave the window and drag further than a page: then none is passed over.
            int page = turnsPageOnSwipe && mayTurn && MathF.Abs(moved) < _viewSize.X ? GetPageInScrollDirection(moved) : GetNearestPage();
            if (page != CurrentPage)
                PageTurnedByPlayer?.Invoke();
            SelectPage(page);
        }
        else
            _isDecelerating = true;
    }

    /// <summary>A notch is a page. A touch pad sends them in small pieces.</summary>
    private void OnWheel(float notches)
    {
        _wheelNotches = MathF.Sign(notches) == -MathF.Sign(_wheelNotches) ? notches : _wheelNotches + notches;
        if (IsLocked || _isDragging || MathF.Abs(_wheelNotches) < 1)
            return;
        int page = CurrentPage - MathF.Sign(_wheelNotches);
        _wheelNotches = 0;
        if (TryTurnToPage(page))
            PageTurnedByPlayer?.Invoke();
    }

    private void UpdateDeceleration()
    {
        InvokeScrollEvents();
        if (MathF.Abs(ScrollView.Velocity.X) < minDecelerationSpeed)
            SelectPage(GetNearestPage());
    }

    private float UpdateDragDistance()
    {
        float moved = _startPosition - Position;
        if (MathF.Abs(moved) > MathF.Abs(_furthestDragDistance))
            _furthestDragDistance = moved;
        return moved;
    }

    /// <summary>The hand went further across than up, and as far as a swipe goes. Who takes back a look at the next page may go a little too far.</summary>
    private bool IsHorizontalSwipe(PointerEvent pointer, float moved)
    {
        var way = Vector2.Abs(pointer.Position - pointer.PressPosition);
        return way.X > way.Y && MathF.Abs(moved) > fastSwipeThresholdDistance && moved * _furthestDragDistance > 0;
    }

    /// <summary>The next page on the way that the finger gave it, or the one on which it began if the finger was coming back.</summary>
    private int GetPageInScrollDirection(float moved)
    {
        float speed = ScrollView.Velocity.X;
        if (MathF.Abs(speed) < MaxIdleSpeed)
            return GetNearestPage();
        int page = speed * moved < 0 ? CurrentPage + MathF.Sign(moved) : CurrentPage;
        return Math.Clamp(page, 0, _pagePositions.Count - 1);
    }

    private void SelectPage(int page)
    {
        PageSelected?.Invoke(page);
        ScrollToPage(page);
    }
}
