namespace RibbonRoom;

public partial class TaskStripController
    : IEventReceiver<CustomerTaskEvents.ScrollToTaskStripEntry>,
        IEventReceiver<BoardEvents.UpdateTaskStrip>,
        IEventReceiver<BoardEvents.SetTaskStripScrollable>
{
    private Action? _delayedSorting;

    private bool MustEntriesKeepTheirPlaces => Scrolling.IsLocked || ServingPlace.IsPlayerTapping;

    /// <summary>
    /// Sorts the strip's entries. While the strip is locked, sorting is delayed until all locks are disposed, and only the last request is
    /// kept. Immediate requests are only delayed while the player taps on done buttons.
    /// </summary>
    public void SortEntries(TaskStripEntry? entryToScrollTo, bool isImmediate = false)
    {
        bool mustWait = isImmediate ? ServingPlace.IsPlayerTapping : MustEntriesKeepTheirPlaces;
        if (mustWait)
        {
            _delayedSorting = () => SortEntries(entryToScrollTo);
            return;
        }
        _delayedSorting = null;
        SortAndScrollToEntry(entryToScrollTo).FireAndForget();
    }

    /// <summary>
    /// Scrolls back to the start of the strip, where the rewards area is, after the player has seen a new card for a moment.
    /// </summary>
    public async Task ScrollBackToStart()
    {
        // Waits one more frame, because an alarm clock animation may start then, which locks the strip again.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => !Scrolling.IsLocked && _delayedSorting == null, DestroyToken);
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitForNextFrame(DestroyToken);
        bool isUntouched = await Scrolling.WaitAndCheckIfPlayerDidNotScroll();
        if (isUntouched)
            OnEvent(new CustomerTaskEvents.ScrollToTaskStripEntry());
    }

    public void OnEvent(CustomerTaskEvents.ScrollToTaskStripEntry e)
    {
        if (Row.Entries.Count == 0)
            return;
        var target = e.EntryNode ?? Row.Entries[0].Node;
        if (!target.IsDestroyed)
            Scrolling.ScrollToEntry(target, e.IgnoresTutorial);
        else
            LogManager.LogWarning("FocusBoardTaskItem wont perform");
    }

    public void OnEvent(BoardEvents.UpdateTaskStrip e)
    {
        if (_layout.Enabled)
            Row.UpdatePlaces();
    }

    public void OnEvent(BoardEvents.SetTaskStripScrollable e)
    {
        LogManager.Log($"UpdateScrollableAreaScrolltatus ChangeScrollable {e.IsScrollable}");
        Scrolling.IsEnabled = e.IsScrollable;
    }

    protected override void UpdateEveryFrame()
    {
        // While a customer leaves, the layout is disabled. Entries can then change their size, but the others move only after the customer
        // has left.
        _layout.Enabled = !IsCustomerLeaving;
        if (MustEntriesKeepTheirPlaces)
            return;
        _delayedSorting?.Invoke();
        _featureIcons?.UpdateIconsIfDue();
    }

    private async Task SortAndScrollToEntry(TaskStripEntry? entryToScrollTo)
    {
        Row.Sort();
        if (!entryToScrollTo.IsAlive())
            return;
        await Async.WaitForNextFrame(DestroyToken);
        if (Row.Entries.Contains(entryToScrollTo))
            Scrolling.ScrollToEntry(entryToScrollTo.Node);
    }
}
