namespace Engine;

/// <summary>
/// Whether the window can be seen, on a desktop that tells no program that its window was put away. When asked for the right moment for
/// another picture, it answers only while the last one is in sight.
/// </summary>
/// <param name="requestFrameCallback">Has the next picture bring the question; the answer calls what it is given. False where nobody can be asked.</param>
internal sealed class WindowVisibility(Func<Action, bool> requestFrameCallback)
{
    private const ulong TimeoutMs = 2000,
        MaxMsWithoutFrame = 1000;

    private bool _isCallbackPending;
    private ulong _unansweredSinceMs,
        _lastFrameAtMs;

    /// <summary>A scene in which nothing moves has to be shown again at times, or nothing would bring the question.</summary>
    public bool NeedsFrame(ulong now) => _unansweredSinceMs == 0 && now - _lastFrameAtMs >= MaxMsWithoutFrame;

    public bool IsHidden(ulong now) => _unansweredSinceMs > 0 && now - _unansweredSinceMs >= TimeoutMs;

    /// <summary>After each picture.</summary>
    public void OnFrameShown(ulong now)
    {
        _lastFrameAtMs = now;
        if (!_isCallbackPending)
            _isCallbackPending = requestFrameCallback(MarkVisible);
        else if (_unansweredSinceMs == 0)
            _unansweredSinceMs = now;
    }

    /// <summary>There was an answer, or another sign that somebody sees it.</summary>
    public void MarkVisible()
    {
        _isCallbackPending = false;
        _unansweredSinceMs = 0;
    }
}
