namespace Groundwork;

public sealed partial class ScrollSnapBehaviour
{
    /// <summary>A page that moves slower than this is at rest.</summary>
    private const float RestSpeed = 50;

    public float fastSwipeThresholdTime = 0.3f;
    public int fastSwipeThresholdDistance = 50;

    /// <summary>Snap when the finger lifts, without coasting first.</summary>
    public bool snapToFirst;

    /// <summary>A page that is let go in motion turns, as in a book. At rest, and otherwise always, the nearest one comes.</summary>
    public bool turnsInMotion;

    /// <summary>Coasting ends below this speed.</summary>
    public float decelarationLimit = 10;

    public bool IsLocked;

    private bool _dragging,
        _isDecelerating;
    private double _timeStamp;
    private float _startPosition,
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
        (_timeStamp, _startPosition) = (Time.RealNow, Position);
        onScrollStarted?.Invoke();
        onMouseDown?.Invoke();
    }

    private void OnEndDrag(PointerEvent pointer)
    {
        _dragging = false;
        if (IsLocked)
            return;
        onMouseUp?.Invoke();
        float moved = _startPosition - Position;
        if (
            Time.RealNow - _timeStamp < fastSwipeThresholdTime
            && MathF.Abs(moved) > fastSwipeThresholdDistance
            && MathF.Abs(moved) < _viewSize.X
        )
        {
            AnyTurned?.Invoke();
            Turn(CurrentPage + MathF.Sign(moved));
            // A swipe past the first or last page has nowhere to turn to.
            if (!IsLerping)
                LerpToPage(CurrentPage);
        }
        else if (snapToFirst)
        {
            // A mouse may leave the window and drag further than a page: then none is passed over.
            int page = turnsInMotion && MathF.Abs(moved) < _viewSize.X ? GetPageAhead() : GetNearestPage();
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
        if (page >= 0 && page < _pagePositions.Count)
            AnyTurned?.Invoke();
        Turn(page);
    }

    private void Coast()
    {
        InvokeScrollEvents();
        if (MathF.Abs(ScrollView.Velocity.X) < decelarationLimit)
            SnapTo(GetNearestPage());
    }

    /// <summary>The next page on the way that the finger gave it.</summary>
    private int GetPageAhead()
    {
        float speed = ScrollView.Velocity.X;
        if (MathF.Abs(speed) < RestSpeed)
            return GetNearestPage();
        int page = speed < 0 ? _pagePositions.Count(left => left >= Position) : _pagePositions.Count(left => left > Position) - 1;
        return Math.Clamp(page, 0, _pagePositions.Count - 1);
    }

    private void SnapTo(int page)
    {
        onScrollToPage?.Invoke(page);
        LerpToPage(page);
    }
}
