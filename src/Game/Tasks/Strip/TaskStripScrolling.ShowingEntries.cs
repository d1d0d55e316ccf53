namespace RibbonRoom;

// Shows an entry to a player who is idle, without disturbing a player who serves customers.
public sealed partial class TaskStripScrolling
{
    private const float IdleSecondsBeforeShowingEntry = 3,
        SecondsToShowEntry = 3,
        IdleSecondsBeforeScrollBack = 1;

    /// <summary>True if the player is idle, no customer can be served, and no reward is flying to the strip.</summary>
    private bool CanShowEntryNow =>
        ScreenIdleCheck.IsPlayerIdleForSeconds(IdleSecondsBeforeShowingEntry)
        && CurrentGame.IsBoardShown
        && !IsLocked
        && _offsetToScrollBackTo == null
        && !row.IsAnyCustomerReady
        && !Tutorials.IsTutorialActive
        && ScreenIdleCheck.IsGameIdle;

    /// <summary>
    /// Scrolls to an entry when the player is idle, and back after a few seconds. If the player touches the strip meanwhile, it stays where
    /// it is.
    /// </summary>
    /// <param name="isStillNeeded">If this returns false before the player is idle, the strip does not scroll.</param>
    public async Task ShowEntryWhenPlayerIsIdle(Node entryNode, Func<bool> isStillNeeded)
    {
        await Async.WaitUntil(() => entryNode.IsDestroyed || !isStillNeeded() || CanShowEntryNow, stripDestroyed);
        if (entryNode.IsDestroyed || !isStillNeeded() || IsCompletelyVisible(entryNode))
            return;
        var offsetBefore = scrollView.ScrollOffset;
        ScrollToEntry(entryNode);
        _offsetToScrollBackTo = offsetBefore;
        bool isStripTouched = await WaitForStripTouchWhileEntryIsShown();
        // If rewards fly to another entry now, the strip scrolls back after their flight.
        bool hasOtherTarget = _offsetToScrollBackTo == null || _pendingScrollBackCount > 0;
        if (hasOtherTarget)
            return;
        _offsetToScrollBackTo = null;
        if (!isStripTouched)
            ScrollBackTo(offsetBefore);
    }

    /// <returns>
    /// True if the player has pressed or scrolled the strip. False if the player has clicked elsewhere, or has done nothing for some
    /// seconds.
    /// </returns>
    private async Task<bool> WaitForStripTouchWhileEntryIsShown()
    {
        var shownOffset = scrollView.ScrollOffset;
        double endTime = Time.GameSeconds + SecondsToShowEntry;
        bool isPressed = false;
        await Async.WaitUntil(
            () =>
            {
                isPressed = Pointer.IsDown || Pointer.WasPressedThisFrame;
                // A player who moves the pointer may be about to tap the entry.
                bool isTimeOver = Time.GameSeconds > endTime && ScreenIdleCheck.IsPlayerIdleForSeconds(IdleSecondsBeforeScrollBack);
                return isPressed || isTimeOver || HasScrolledFrom(shownOffset);
            },
            stripDestroyed
        );
        bool isStripPressed = isPressed && Pointer.HitTest(Pointer.Position)?.IsSelfOrDescendantOf(scrollView.Node) == true;
        return isStripPressed || HasScrolledFrom(shownOffset);
    }

    /// <summary>
    /// True if the strip was scrolled since it was at this offset. When a customer leaves, the strip can become shorter and move to its new
    /// end. This does not count.
    /// </summary>
    private bool HasScrolledFrom(Vector2 oldOffset)
    {
        var maxOffset = scrollView.MaxScrollOffset;
        var expectedOffset = Vector2.Min(oldOffset, maxOffset);
        var currentOffset = Vector2.Min(scrollView.ScrollOffset, maxOffset);
        return Vector2.Distance(expectedOffset, currentOffset) > 1;
    }
}
