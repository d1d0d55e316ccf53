namespace RibbonRoom;

public partial class TaskStripController
    : IEventReceiver<CustomerTaskEvents.ScrollToTaskStripEntry>,
        IEventReceiver<BoardEvents.UpdateTaskStrip>,
        IEventReceiver<BoardEvents.SetTaskStripScrollable>
{
    private readonly HashSet<ScrollLock> _scrollLocks = [];
    private bool _isScrollingEnabled = true;
    private Action? _delayedSorting;

    /// <summary>
    /// Returns a lock. Until all locks are disposed, the player cannot scroll the strip, and the strip does not sort its elements.
    /// </summary>
    public IDisposable LockScrolling()
    {
        var scrollLock = new ScrollLock(this);
        _scrollLocks.Add(scrollLock);
        UpdateScrollingEnabled();
        return scrollLock;
    }

    /// <summary>
    /// Sorts the strip's elements. While the strip is locked, sorting is delayed until all locks are disposed, and only the last request is
    /// kept. Immediate requests are only delayed while the player taps on done buttons.
    /// </summary>
    public void SortEntries(TaskStripEntry? entryToScrollTo, bool isImmediate = false)
    {
        bool mustWait = ServingPlace.IsPlayerTapping || (_scrollLocks.Count > 0 && !isImmediate);
        if (mustWait)
        {
            _delayedSorting = () => SortEntries(entryToScrollTo);
            return;
        }
        _delayedSorting = null;
        SortAndScrollToEntry(entryToScrollTo).FireAndForget();
    }

    /// <summary>Scrolls to the first customer who can be served, unless the card of such a customer is already completely visible.</summary>
    public void ScrollToReadyCustomerIfNoneIsVisible()
    {
        var readyCards = GetTaskCards().FindAll(card => card.AreGoalsSatisfied);
        if (readyCards.Count > 0 && !readyCards.Exists(card => IsCompletelyVisible(card.Node)))
            ScrollToEntry(readyCards[0].Node, ignoresTutorial: false);
    }

    /// <summary>Scrolls to an earlier position, or to a customer who can be served if none is visible there.</summary>
    public void ScrollBackTo(Vector2 scrollOffset)
    {
        ChangeScrollOffsetEvenIfLocked(() =>
            ScrollView.ScrollOffset = Vector2.Clamp(scrollOffset, Vector2.Zero, ScrollView.MaxScrollOffset)
        );
        ScrollToReadyCustomerIfNoneIsVisible();
    }

    public void OnEvent(CustomerTaskEvents.ScrollToTaskStripEntry e)
    {
        if (_entries.Count == 0)
            return;
        var target = e.EntryNode ?? _entries[0].Node;
        if (!target.IsDestroyed)
            ScrollToEntry(target, e.IgnoresTutorial);
        else
            LogManager.LogWarning("FocusBoardTaskItem wont perform");
    }

    public void OnEvent(BoardEvents.UpdateTaskStrip e)
    {
        if (_layout.Enabled)
            AnimateLayoutChange(UpdateLayout);
    }

    public void OnEvent(BoardEvents.SetTaskStripScrollable e)
    {
        LogManager.Log($"UpdateScrollableAreaScrolltatus ChangeScrollable {e.IsScrollable}");
        _isScrollingEnabled = e.IsScrollable;
        UpdateScrollingEnabled();
    }

    protected override void UpdateEveryFrame()
    {
        // While a customer leaves, the layout is disabled. Elements can then change their size, but the others move only after the customer
        // has left.
        _layout.Enabled = !IsCustomerLeaving;
        if (_scrollLocks.Count > 0 || ServingPlace.IsPlayerTapping)
            return;
        _delayedSorting?.Invoke();
        _featureIcons?.UpdateIconsIfDue();
    }

    private void SortEntries()
    {
        // Elements with the same sort order stay in the order in which they were added, even after a restart.
        var sorted = _entries.Order().ThenBy(item => item.InsertionOrder).ToList();
        _entries.Clear();
        _entries.AddRange(sorted);
        for (int i = 0; i < sorted.Count; i++)
            sorted[i].Node.SiblingIndex = i;
    }

    private async Task SortAndScrollToEntry(TaskStripEntry? entryToScrollTo)
    {
        SortEntries();
        AnimateLayoutChange(UpdateLayout);
        if (!entryToScrollTo.IsAlive())
            return;
        await Async.WaitForNextFrame(DestroyToken);
        if (_entries.Contains(entryToScrollTo))
            ScrollToEntry(entryToScrollTo.Node, ignoresTutorial: false);
    }

    private void UpdateLayout() => _layout.PlaceChildren();

    private void UpdateScrollingEnabled() => ScrollView.Horizontal = _isScrollingEnabled && _scrollLocks.Count == 0;

    private void ScrollToEntry(Node target, bool ignoresTutorial)
    {
        _offsetToScrollBackTo = null;
        if (ignoresTutorial || TutorialController.ActiveStep is not { KeepsTaskStripPosition: true })
            ChangeScrollOffsetEvenIfLocked(() =>
            {
                ScrollView.JumpToNode(target, isHorizontal: true);
                RevealOrHideCardCutByLeftEdge(target);
            });
    }

    /// <summary>Scrolls so that the left edge of the strip does not cut a card. The target stays completely visible.</summary>
    private void RevealOrHideCardCutByLeftEdge(Node target)
    {
        var cutCard = _entries.Find(element => GetLeftEdge(element.Node) < -1 && GetRightEdge(element.Node) > 1);
        if (cutCard == null)
            return;
        float scrollDistanceToRevealCard = GetLeftEdge(cutCard.Node);
        float scrollDistanceToHideCard = GetRightEdge(cutCard.Node);
        float rightEdgeOfTargetAfterReveal = GetRightEdge(target) - scrollDistanceToRevealCard;
        bool wouldTargetStayVisible = rightEdgeOfTargetAfterReveal <= ScrollView.Node.Size.X;
        float scrollDistance = wouldTargetStayVisible ? scrollDistanceToRevealCard : scrollDistanceToHideCard;
        ScrollView.ScrollOffset = Vector2.Clamp(
            ScrollView.ScrollOffset + new Vector2(scrollDistance, 0),
            Vector2.Zero,
            ScrollView.MaxScrollOffset
        );
    }

    // Returns the node's left edge, relative to the left edge of the strip's visible part.
    private float GetLeftEdge(Node node) => ScrollView.Node.WorldToLocal(node.LocalToWorld(node.Rect.Min)).X - ScrollView.Node.Rect.Min.X;

    private float GetRightEdge(Node node) => GetLeftEdge(node) + node.Size.X;

    private bool IsCompletelyVisible(Node node) => GetLeftEdge(node) > -1 && GetRightEdge(node) < ScrollView.Node.Size.X + 1;

    // Changes the scroll position, even while the player cannot scroll.
    private void ChangeScrollOffsetEvenIfLocked(Action change)
    {
        bool wasScrollable = ScrollView.Horizontal;
        ScrollView.Horizontal = true;
        ScrollView.StopMovement();
        AnimateLayoutChange(change);
        ScrollView.Horizontal = wasScrollable;
    }

    private sealed class ScrollLock(TaskStripController strip) : IDisposable
    {
        public void Dispose()
        {
            strip._scrollLocks.Remove(this);
            strip.UpdateScrollingEnabled();
        }
    }
}
