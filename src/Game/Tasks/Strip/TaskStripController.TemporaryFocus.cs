namespace RibbonRoom;

// Things fly to icons that are out of view. Afterwards the player finds the strip as they left it.
public partial class TaskStripController
{
    private const float SecondsBeforeScrollBack = 1;

    private int _activeFocuses;
    private IDisposable? _focusScrollLock;
    private Vector2? _scrollOffsetBeforeFocus;

    /// <summary>Brings an element into view and holds the strip still until the visit is ended.</summary>
    public void StartTemporaryFocus(Node element)
    {
        _activeFocuses++;
        _focusScrollLock ??= LockScrolling();
        var offsetBeforeFocus = _scrollOffsetBeforeFocus ?? ScrollView.Offset;
        // This clears _scrollOffsetBeforeFocus.
        OnEvent(new TaskEvents.ScrollToTaskStripElement(element));
        _scrollOffsetBeforeFocus = offsetBeforeFocus;
    }

    public void EndTemporaryFocus()
    {
        _activeFocuses--;
        if (_activeFocuses > 0)
            return;
        _focusScrollLock?.Dispose();
        _focusScrollLock = null;
        RestoreScrollOffset().FireAndForget();
    }

    private async Task RestoreScrollOffset()
    {
        bool isUntouched = await WaitForUntouchedStrip();
        if (_activeFocuses > 0 || _scrollOffsetBeforeFocus is not { } offsetBeforeFocus)
            return;
        _scrollOffsetBeforeFocus = null;
        if (isUntouched)
            ChangeScrollOffset(() => ScrollView.Offset = offsetBeforeFocus);
    }

    /// <summary>A newcomer has been seen for a moment; the presents that wait for the player lie at the start.</summary>
    public async Task ScrollBackToStart()
    {
        // Only then she is being rung in.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => _scrollLocks.Count == 0 && _pendingSort == null, DestroyToken);
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitForNextFrame(DestroyToken);
        bool isUntouched = await WaitForUntouchedStrip();
        if (isUntouched)
            OnEvent(new TaskEvents.ScrollToTaskStripElement());
    }

    /// <summary>Whether the player looks on for a moment without moving the strip.</summary>
    private async Task<bool> WaitForUntouchedStrip()
    {
        var oldOffset = ScrollView.Offset;
        await Async.Delay(SecondsBeforeScrollBack, DestroyToken);
        return ScrollView.Offset == oldOffset && !ScrollView.IsDragging && !IsTutorialActive();
    }
}
