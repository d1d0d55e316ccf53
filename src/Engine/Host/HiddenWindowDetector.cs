namespace Engine;

/// <summary>
/// Detects whether the window is visible on a desktop that does not report hidden windows. If the callback for a shown frame does not
/// arrive in time, the window is hidden.
/// </summary>
/// <param name="requestFrameCallback">Requests a callback for the next frame. Returns false if the desktop does not support this.</param>
internal sealed class HiddenWindowDetector(Func<Action, bool> requestFrameCallback)
{
    private const ulong CallbackTimeoutMs = 2000,
        MaxMsWithoutFrame = 1000;

    private bool _isCallbackPending;
    private ulong _callbackPendingSinceMs,
        _lastFrameAtMs;

    /// <summary>
    /// True if a frame must be shown although nothing has changed. The request for a callback can only be sent together with a frame.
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

    /// <summary>Called when the desktop has called back, or when input shows that the window is visible.</summary>
    public void MarkVisible()
    {
        _isCallbackPending = false;
        _callbackPendingSinceMs = 0;
    }
}
