namespace RibbonRoom;

// Scrolls to an icon while rewards fly to it, and back afterwards.
public partial class TaskStripController
{
    private const float SecondsBeforeScrollBack = 1;

    private int _temporaryFocusCount;
    private IDisposable? _focusScrollLock;
    private Vector2? _scrollOffsetBeforeFocus;

    /// <summary>Scrolls to an element and locks the strip until EndTemporaryFocus is called.</summary>
    public void StartTemporaryFocus(Node element)
    {
        _temporaryFocusCount++;
        _focusScrollLock ??= LockScrolling();
        var offsetBeforeFocus = _scrollOffsetBeforeFocus ?? ScrollView.ScrollOffset;
        // Handling the scroll event has cleared the saved scroll offset, so it is set again.
        OnEvent(new TaskEvents.ScrollToTaskStripElement(element));
        _scrollOffsetBeforeFocus = offsetBeforeFocus;
    }

    public void EndTemporaryFocus()
    {
        _temporaryFocusCount--;
        if (_temporaryFocusCount > 0)
            return;
        _focusScrollLock?.Dispose();
        _focusScrollLock = null;
        RestoreScrollOffset().FireAndForget();
    }

    private async Task RestoreScrollOffset()
    {
        bool isUntouched = await WaitAndCheckIfUnscrolled();
        if (_temporaryFocusCount > 0 || _scrollOffsetBeforeFocus is not { } offsetBeforeFocus)
            return;
        _scrollOffsetBeforeFocus = null;
        if (isUntouched)
            ChangeScrollOffset(() => ScrollView.ScrollOffset = offsetBeforeFocus);
    }

    /// <summary>
    /// Scrolls back to the start of the strip, where the rewards area is, after the player has seen a new card for a moment.
    /// </summary>
    public async Task ScrollBackToStart()
    {
        // Waits one more frame, because an alarm clock animation may start then, which locks the strip again.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => _scrollLocks.Count == 0 && _delayedSorting == null, DestroyToken);
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitForNextFrame(DestroyToken);
        bool isUntouched = await WaitAndCheckIfUnscrolled();
        if (isUntouched)
            OnEvent(new TaskEvents.ScrollToTaskStripElement());
    }

    /// <summary>Waits for a moment. Returns true if the player has not scrolled meanwhile.</summary>
    private async Task<bool> WaitAndCheckIfUnscrolled()
    {
        var oldOffset = ScrollView.ScrollOffset;
        await Async.Delay(SecondsBeforeScrollBack, DestroyToken);
        return ScrollView.ScrollOffset == oldOffset && !ScrollView.IsDragging && !IsTutorialActive();
    }
}
