namespace Engine;

/// <summary>
/// Detects whether the window is visible on a desktop that does not report hidden windows. Such a desktop answers the request for a frame
/// callback only while the last frame is visible.
/// </summary>
/// <param name="requestFrameCallback">Requests a callback for the next frame. Returns false if the desktop cannot be asked.</param>
internal sealed class HiddenWindowDetector(Func<Action, bool> requestFrameCallback)
{
    private const ulong CallbackTimeoutMs = 2000,
        MaxMsWithoutFrame = 1000;

    private bool _isCallbackPending;
    private ulong _callbackPendingSinceMs,
        _lastFrameAtMs;

    /// <summary>
    /// True if a frame must be shown although nothing has changed, because a request for a callback is only sent with a frame.
    /// </summary>
    public bool MustShowUnchangedFrame(ulong nowMs) => _callbackPendingSinceMs == 0 && nowMs - _lastFrameAtMs >= MaxMsWithoutFrame;

    public bool IsHidden(ulong nowMs) => _callbackPendingSinceMs > 0 && nowMs - _callbackPendingSinceMs >= CallbackTimeoutMs;

    public void OnFrameShown(ulong nowMs)
    {
        _lastFrameAtMs = nowMs;
        if (!_isCallbackPending)
            _isCallbackPending = requestFrameCallback(MarkVisible);
        else if (_callbackPendingSinceMs == 0)
            _callbackPendingSinceMs = nowMs;
    }

    /// <summary>Called when the desktop has answered, or when input shows that the window is visible.</summary>
    public void MarkVisible()
    {
        _isCallbackPending = false;
        _callbackPendingSinceMs = 0;
    }
}
