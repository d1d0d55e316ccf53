namespace RibbonRoom;

/// <summary>Sorts the task strip's entries, but only when the player does not need them at their places.</summary>
public sealed class TaskStripSorting(
    TaskStripRow row,
    TaskStripScrolling scrolling,
    ServingPlace servingPlace,
    CancellationToken stripDestroyed
)
{
    private Action? _delayedSorting;

    public bool MustEntriesKeepTheirPlaces => scrolling.IsLocked || servingPlace.IsPlayerTapping;

    /// <summary>
    /// Sorts the entries. While the strip is locked, sorting is delayed until all locks are disposed, and only the last request is kept.
    /// Immediate requests are only delayed while the player taps on done buttons.
    /// </summary>
    public void Sort(TaskStripEntry? entryToScrollTo, bool isImmediate = false)
    {
        bool mustWait = isImmediate ? servingPlace.IsPlayerTapping : MustEntriesKeepTheirPlaces;
        if (mustWait)
        {
            _delayedSorting = () => Sort(entryToScrollTo);
            return;
        }
        _delayedSorting = null;
        SortAndScrollToEntry(entryToScrollTo).FireAndForget();
    }

    /// <summary>Must be called in every frame in which the entries can move.</summary>
    public void RunDelayedSorting() => _delayedSorting?.Invoke();

    /// <summary>
    /// Scrolls back to the start of the strip, where the rewards area is, after the player has seen a new card for a moment.
    /// </summary>
    public async Task ScrollBackToStart()
    {
        // Waits one more frame, because an alarm clock animation may start then, which locks the strip again.
        await Async.WaitForNextFrame(stripDestroyed);
        await Async.WaitUntil(() => !scrolling.IsLocked && _delayedSorting == null, stripDestroyed);
        await Async.WaitForNextFrame(stripDestroyed);
        await Async.WaitForNextFrame(stripDestroyed);
        bool isUntouched = await scrolling.WaitAndCheckIfPlayerDidNotScroll();
        if (isUntouched && row.Entries.Count > 0)
            scrolling.ScrollToEntry(row.Entries[0].Node);
    }

    private async Task SortAndScrollToEntry(TaskStripEntry? entryToScrollTo)
    {
        row.Sort();
        if (!entryToScrollTo.IsAlive())
            return;
        await Async.WaitForNextFrame(stripDestroyed);
        if (row.Entries.Contains(entryToScrollTo))
            scrolling.ScrollToEntry(entryToScrollTo.Node);
    }
}
