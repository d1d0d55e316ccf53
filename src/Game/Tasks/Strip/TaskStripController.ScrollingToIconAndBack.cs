namespace RibbonRoom;

// Scrolls to an icon while rewards fly to it, and back afterwards.
public partial class TaskStripController
{
    private const float SecondsBeforeScrollBack = 1;

    private int _pendingScrollBackCount;
    private IDisposable? _lockUntilScrollBack;
    private Vector2? _offsetToScrollBackTo;

    /// <summary>Scrolls to an entry and locks the strip until UnlockStripAndScrollBack is called.</summary>
    public void ScrollToEntryAndLockStrip(Node entryNode)
    {
        _pendingScrollBackCount++;
        _lockUntilScrollBack ??= LockScrolling();
        var oldOffset = _offsetToScrollBackTo ?? ScrollView.ScrollOffset;
        // The scroll event clears the saved scroll offset, so the offset is set again afterwards.
        OnEvent(new CustomerTaskEvents.ScrollToTaskStripEntry(entryNode));
        _offsetToScrollBackTo = oldOffset;
    }

    public void UnlockStripAndScrollBack()
    {
        _pendingScrollBackCount--;
        if (_pendingScrollBackCount > 0)
            return;
        _lockUntilScrollBack?.Dispose();
        _lockUntilScrollBack = null;
        RestoreScrollOffset().FireAndForget();
    }

    private async Task RestoreScrollOffset()
    {
        bool isUntouched = await WaitAndCheckIfPlayerDidNotScroll();
        if (_pendingScrollBackCount > 0 || _offsetToScrollBackTo is not { } oldOffset)
            return;
        _offsetToScrollBackTo = null;
        if (isUntouched)
            ChangeScrollOffsetEvenIfLocked(() => ScrollView.ScrollOffset = oldOffset);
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
        bool isUntouched = await WaitAndCheckIfPlayerDidNotScroll();
        if (isUntouched)
            OnEvent(new CustomerTaskEvents.ScrollToTaskStripEntry());
    }

    /// <summary>Waits for a moment. Returns true if the player has not scrolled meanwhile.</summary>
    private async Task<bool> WaitAndCheckIfPlayerDidNotScroll()
    {
        var oldOffset = ScrollView.ScrollOffset;
        await Async.Delay(SecondsBeforeScrollBack, DestroyToken);
        return ScrollView.ScrollOffset == oldOffset && !ScrollView.IsDragging && !IsTutorialActive();
    }
}
