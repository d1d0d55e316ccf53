/*
 * Turns drags and wheel movement into page changes. OnBeginDrag stops any lerp or coasting and
 * notes the time and position, from which OnEndDrag chooses between turning a page, snapping at
 * once and coasting. Coast snaps to the nearest page once the speed falls below the limit.
 * IsLocked blocks new drags and wheel turns.
 */
namespace RibbonRoom.Ui;

public sealed partial class ScrollSnapBehaviour
{
    public float fastSwipeThresholdTime = 0.3f;
    public int fastSwipeThresholdDistance = 50;

    /// <summary>Snap when the finger lifts, without coasting first.</summary>
    public bool snapToFirst;

    /// <summary>Coasting ends below this speed.</summary>
    public float decelarationLimit = 10;

    public bool IsLocked;

    private bool _dragging,
        _isDecelerating;
    private double _timeStamp;
    private float _startPosition,
        _notches;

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
        // Cleared before the lock is checked, so that a lock set in mid-drag cannot leave the flag
        // on.
        _dragging = false;
        if (IsLocked)
            return;
        onMouseUp?.Invoke();
        float moved = _startPosition - Position;
        // With the defaults, 80 units in 0.2 seconds turn one page if the view is wider than that;
        // the same 80 in 0.5 seconds snap or coast instead.
        if (
            Time.RealNow - _timeStamp < fastSwipeThresholdTime
            && MathF.Abs(moved) > fastSwipeThresholdDistance
            && MathF.Abs(moved) < _viewSize.X
        )
        {
            SoundRaiser.Raise(SoundController.Sounds.MetaSlide);
            Turn(CurrentPage + MathF.Sign(moved));
            // A swipe past the first or last page has nowhere to turn to.
            if (!IsLerping)
                LerpToPage(CurrentPage);
        }
        else if (snapToFirst)
        {
            if (GetNearestPage() != CurrentPage)
                SoundRaiser.Raise(SoundController.Sounds.MetaSlide);
            SnapToNearest();
        }
        else
            _isDecelerating = true;
    }

    /// <summary>A notch is a page. A touch pad sends them in small pieces.</summary>
    private void OnWheel(float notches)
    {
        // Pieces add up until they make a whole notch: 0.4 three times turns one page. A change of
        // direction drops what was gathered, so 0.8 followed by -0.3 leaves -0.3.
        _notches = MathF.Sign(notches) == -MathF.Sign(_notches) ? notches : _notches + notches;
        if (IsLocked || _dragging || MathF.Abs(_notches) < 1)
            return;
        int page = CurrentPage - MathF.Sign(_notches);
        _notches = 0;
        if (page >= 0 && page < _pagePositions.Count)
            SoundRaiser.Raise(SoundController.Sounds.MetaSlide);
        Turn(page);
    }

    private void Coast()
    {
        InvokeScrollEvents();
        if (MathF.Abs(ScrollView.Velocity.X) < decelarationLimit)
            SnapToNearest();
    }

    private void SnapToNearest()
    {
        // Listeners hear of the page before the lerp to it begins.
        int page = GetNearestPage();
        onScrollToPage?.Invoke(page);
        LerpToPage(page);
    }
}
