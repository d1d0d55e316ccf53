namespace Groundwork;

public sealed partial class ScrollSnapBehaviour
{
    /// <summary>A page that moves slower than this is at rest.</summary>
    private const float RestSpeed = 50;

    public float fastSwipeThresholdTime = 0.3f;
    public int fastSwipeThresholdDistance = 50;

    /// <summary>Snap when the finger lifts, without coasting first.</summary>
    public bool snapToFirst;

    /// <summary>As in a book, a hand that goes across and lets go in motion turns the page. At rest, and without this, the nearest one comes.</summary>
    public bool turnsInMotion;

    /// <summary>Coasting ends below this speed.</summary>
    public float decelarationLimit = 10;

    public bool IsLocked;

    private bool _dragging,
        _isDecelerating;
    private double _timeStamp;
    private float _startPosition,
        _furthestMove,
        _notches;

    /// <summary>The player has turned a page, by a swipe or the wheel.</summary>
    public static event Action? AnyTurned;

    public event Action? onMouseDown;
    public event Action? onMouseUp;

    private void OnBeginDrag(PointerEvent pointer)
    {
        if (IsLocked)
            return;
        (_dragging, IsLerping, _isDecelerating) = (true, false, false);
        (_timeStamp, _startPosition, _furthestMove) = (Time.RealNow, Position, 0);
        onScrollStarted?.Invoke();
        onMouseDown?.Invoke();
    }

    private void OnEndDrag(PointerEvent pointer)
    {
        _dragging = false;
        if (IsLocked)
            return;
        onMouseUp?.Invoke();
        float moved = MeasureMove();
        bool mayTurn = !turnsInMotion || WentAcross(pointer, moved);
        if (
            mayTurn
            && Time.RealNow - _timeStamp < fastSwipeThresholdTime
            && MathF.Abs(moved) > fastSwipeThresholdDistance
            && MathF.Abs(moved) < _viewSize.X
        )
        {
            // A swipe past the first or last page has nowhere to turn to.
            if (Turn(CurrentPage + MathF.Sign(moved)))
                AnyTurned?.Invoke();
            else
                LerpToPage(CurrentPage);
        }
        else if (snapToFirst)
        {
            // A mouse may leave the window and drag further than a page: then none is passed over.
            int page = turnsInMotion && mayTurn && MathF.Abs(moved) < _viewSize.X ? GetPageAhead(moved) : GetNearestPage();
            if (page != CurrentPage)
                AnyTurned?.Invoke();
            SnapTo(page);
        }
        else
            _isDecelerating = true;
    }

    /// <summary>A notch is a page. A touch pad sends them in small pieces.</summary>
    private void OnWheel(float notches)
    {
        _notches = MathF.Sign(notches) == -MathF.Sign(_notches) ? notches : _notches + notches;
        if (IsLocked || _dragging || MathF.Abs(_notches) < 1)
            return;
        int page = CurrentPage - MathF.Sign(_notches);
        _notches = 0;
        if (Turn(page))
            AnyTurned?.Invoke();
    }

    private void Coast()
    {
        InvokeScrollEvents();
        if (MathF.Abs(ScrollView.Velocity.X) < decelarationLimit)
            SnapTo(GetNearestPage());
    }

    private float MeasureMove()
    {
        float moved = _startPosition - Position;
        if (MathF.Abs(moved) > MathF.Abs(_furthestMove))
            _furthestMove = moved;
        return moved;
    }

    /// <summary>The hand went further across than up, and as far as a swipe goes. Who takes back a look at the next page may go a little too far.</summary>
    private bool WentAcross(PointerEvent pointer, float moved)
    {
        var way = Vector2.Abs(pointer.Position - pointer.PressPosition);
        return way.X > way.Y && MathF.Abs(moved) > fastSwipeThresholdDistance && moved * _furthestMove > 0;
    }

    /// <summary>The next page on the way that the finger gave it, or the one on which it began if the finger was coming back.</summary>
    private int GetPageAhead(float moved)
    {
        float speed = ScrollView.Velocity.X;
        if (MathF.Abs(speed) < RestSpeed)
            return GetNearestPage();
        int page = speed * moved < 0 ? CurrentPage + MathF.Sign(moved) : CurrentPage;
        return Math.Clamp(page, 0, _pagePositions.Count - 1);
    }

    private void SnapTo(int page)
    {
        onScrollToPage?.Invoke(page);
        LerpToPage(page);
    }
}
