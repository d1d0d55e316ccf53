namespace RibbonRoom;

/// <summary>Scrolls the task strip to its entries, and determines when the player can scroll it.</summary>
public sealed partial class TaskStripScrolling(ScrollView scrollView, TaskStripRow row, CancellationToken stripDestroyed)
{
    private const float SecondsBeforeScrollBack = 1;

    private readonly HashSet<ScrollLock> _locks = [];
    private int _pendingScrollBackCount;
    private IDisposable? _lockUntilScrollBack;
    private Vector2? _offsetToScrollBackTo;

    public bool IsLocked => _locks.Count > 0;

    /// <summary>False while a tutorial or a popup prevents the player from scrolling. Locks do not change this value.</summary>
    public bool IsEnabled
    {
        get;
        set
        {
            field = value;
            UpdateScrollView();
        }
    } = true;

    /// <summary>Returns a lock. Until all locks are disposed, the player cannot scroll the strip.</summary>
    public IDisposable Lock()
    {
        var scrollLock = new ScrollLock(this);
        _locks.Add(scrollLock);
        UpdateScrollView();
        return scrollLock;
    }

    public void ScrollToEntry(Node entryNode, bool ignoresTutorial = false)
    {
        _offsetToScrollBackTo = null;
        if (ignoresTutorial || Tutorials.ActiveStep is not { KeepsTaskStripPosition: true })
            ChangeOffsetEvenIfLocked(() =>
            {
                scrollView.JumpToNode(entryNode, isHorizontal: true);
                RevealOrHideCardCutByLeftEdge(entryNode);
            });
    }

    /// <summary>Scrolls to the first customer who can be served, unless the card of such a customer is already completely visible.</summary>
    public void ScrollToReadyCustomerIfNoneIsVisible()
    {
        var readyCards = row.TaskCards.FindAll(card => card.AreGoalsSatisfied);
        if (readyCards.Count > 0 && !readyCards.Exists(card => IsCompletelyVisible(card.Node)))
            ScrollToEntry(readyCards[0].Node);
    }

    /// <summary>Scrolls to an earlier position, or to a customer who can be served if none is visible there.</summary>
    public void ScrollBackTo(Vector2 offset)
    {
        ChangeOffsetEvenIfLocked(() => scrollView.ScrollOffset = Vector2.Clamp(offset, Vector2.Zero, scrollView.MaxScrollOffset));
        ScrollToReadyCustomerIfNoneIsVisible();
    }

    /// <summary>Scrolls to an entry, to which rewards fly, and locks the strip until UnlockAndScrollBack is called.</summary>
    public void ScrollToEntryAndLock(Node entryNode)
    {
        _pendingScrollBackCount++;
        _lockUntilScrollBack ??= Lock();
        var oldOffset = _offsetToScrollBackTo ?? scrollView.ScrollOffset;
        // Scrolling clears the saved scroll offset, so the offset is set again afterwards.
        ScrollToEntry(entryNode);
        _offsetToScrollBackTo = oldOffset;
    }

    public void UnlockAndScrollBack()
    {
        _pendingScrollBackCount--;
        if (_pendingScrollBackCount > 0)
            return;
        _lockUntilScrollBack?.Dispose();
        _lockUntilScrollBack = null;
        RestoreOffset().FireAndForget();
    }

    /// <summary>Waits for a moment. Returns true if the player has not scrolled meanwhile.</summary>
    public async Task<bool> WaitAndCheckIfPlayerDidNotScroll()
    {
        var oldOffset = scrollView.ScrollOffset;
        await Async.Delay(SecondsBeforeScrollBack, stripDestroyed);
        return scrollView.ScrollOffset == oldOffset && !scrollView.IsDragging && !Tutorials.IsTutorialActive;
    }

    private async Task RestoreOffset()
    {
        bool isUntouched = await WaitAndCheckIfPlayerDidNotScroll();
        if (_pendingScrollBackCount > 0 || _offsetToScrollBackTo is not { } oldOffset)
            return;
        _offsetToScrollBackTo = null;
        if (isUntouched)
            ChangeOffsetEvenIfLocked(() => scrollView.ScrollOffset = oldOffset);
    }

    private void UpdateScrollView() => scrollView.Horizontal = IsEnabled && !IsLocked;

    /// <summary>Scrolls so that the left edge of the strip does not cut a card. The target stays completely visible.</summary>
    private void RevealOrHideCardCutByLeftEdge(Node target)
    {
        var cutCard = row.Entries.FirstOrDefault(entry => GetLeftEdge(entry.Node) < -1 && GetRightEdge(entry.Node) > 1);
        if (cutCard == null)
            return;
        float scrollDistanceToRevealCard = GetLeftEdge(cutCard.Node);
        float scrollDistanceToHideCard = GetRightEdge(cutCard.Node);
        float rightEdgeOfTargetAfterReveal = GetRightEdge(target) - scrollDistanceToRevealCard;
        bool wouldTargetStayVisible = rightEdgeOfTargetAfterReveal <= scrollView.Node.Size.X;
        float scrollDistance = wouldTargetStayVisible ? scrollDistanceToRevealCard : scrollDistanceToHideCard;
        scrollView.ScrollOffset = Vector2.Clamp(
            scrollView.ScrollOffset + new Vector2(scrollDistance, 0),
            Vector2.Zero,
            scrollView.MaxScrollOffset
        );
    }

    // Returns the node's left edge, relative to the left edge of the strip's visible part.
    private float GetLeftEdge(Node node) => scrollView.Node.WorldToLocal(node.LocalToWorld(node.Rect.Min)).X - scrollView.Node.Rect.Min.X;

    private float GetRightEdge(Node node) => GetLeftEdge(node) + node.Size.X;

    private bool IsCompletelyVisible(Node node) => GetLeftEdge(node) > -1 && GetRightEdge(node) < scrollView.Node.Size.X + 1;

    private void ChangeOffsetEvenIfLocked(Action change)
    {
        bool wasScrollable = scrollView.Horizontal;
        scrollView.Horizontal = true;
        scrollView.StopMovement();
        row.MoveEntriesSmoothly(change);
        scrollView.Horizontal = wasScrollable;
    }

    private sealed class ScrollLock(TaskStripScrolling scrolling) : IDisposable
    {
        public void Dispose()
        {
            scrolling._locks.Remove(this);
            scrolling.UpdateScrollView();
        }
    }
}
