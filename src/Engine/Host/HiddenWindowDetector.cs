namespace Engine;

/// <summary>
/// Detects whether the window is visible on a desktop that does not report hidden windows. If the desktop does not confirm in time that a
/// frame was shown, the window counts as hidden.
/// </summary>
/// <param name="requestFrameCallback">Requests a callback for the next frame. Returns false if the desktop does not support this.</param>
internal sealed class HiddenWindowDetector(Func<Action, bool> requestFrameCallback)
{
    private const ulong FrameCallbackTimeoutMs = 2000,
        MaxMsWithoutShownFrame = 1000;

    private bool _isFrameCallbackPending;
    private ulong _frameCallbackPendingSinceMs,
        _lastFrameAtMs;

    /// <summary>
    /// True if a frame must be shown although nothing has changed. The request for a callback can only be sent together with a frame.
    /// </summary>
    public bool MustShowUnchangedFrame(ulong nowMs) =>
        _frameCallbackPendingSinceMs == 0 && nowMs - _lastFrameAtMs >= MaxMsWithoutShownFrame;

    public bool IsHidden(ulong nowMs) => _frameCallbackPendingSinceMs > 0 && nowMs - _frameCallbackPendingSinceMs >= FrameCallbackTimeoutMs;

    public void OnFrameShown(ulong nowMs)
    {
        _lastFrameAtMs = nowMs;
        if (!_isFrameCallbackPending)
            _isFrameCallbackPending = requestFrameCallback(MarkVisible);
        else if (_frameCallbackPendingSinceMs == 0)
            _frameCallbackPendingSinceMs = nowMs;
    }

    /// <summary>Called when the desktop has called back, or when input shows that the window is visible.</summary>
    public void MarkVisible()
    {
        _isFrameCallbackPending = false;
        _frameCallbackPendingSinceMs = 0;
    }
}
