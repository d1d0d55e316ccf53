namespace RibbonRoom;

public partial class TaskStripController
    : IEventReceiver<TaskEvents.ScrollToTaskStripElement>,
        IEventReceiver<BoardEvents.UpdateTaskStrip>,
        IEventReceiver<BoardEvents.SetTaskStripScrollable>
{
    private readonly HashSet<ScrollLock> _scrollLocks = [];
    private bool _isScrollingEnabled = true;
    private Action? _pendingSort;

    /// <summary>The player can't scroll the row, nor does it sort itself anew, until the last of these has ended.</summary>
    public IDisposable LockScrolling()
    {
        var scrollLock = new ScrollLock(this);
        _scrollLocks.Add(scrollLock);
        UpdateScrollingEnabled();
        return scrollLock;
    }

    /// <summary>Sorts the row. While it is held still only the latest request is kept, unless it asks to be done at once.</summary>
    public void SortElements(TaskStripElement? elementToFocus, bool isImmediate = false)
    {
        bool mustWait = _scrollLocks.Count > 0 && !isImmediate;
        if (mustWait)
        {
            _pendingSort = () => SortElements(elementToFocus);
            return;
        }
        _pendingSort = null;
        SortAndFocus(elementToFocus).FireAndForget();
    }

    public void OnEvent(TaskEvents.ScrollToTaskStripElement e)
    {
        if (e.Index >= _elements.Count)
        {
            ChangeScrollOffset(ScrollView.JumpToRight);
            return;
        }
        var target = e.Item ?? _elements.ElementAtOrDefault(e.Index)?.Node;
        if (target is { IsDestroyed: false })
            ScrollToElement(target, e.IsForced);
        else
            LogManager.LogWarning("FocusBoardTaskItem wont perform");
    }

    public void OnEvent(BoardEvents.UpdateTaskStrip e)
    {
        if (_layout.Enabled)
            ChangeLayoutSmoothly(UpdateLayout);
    }

    public void OnEvent(BoardEvents.SetTaskStripScrollable e)
    {
        LogManager.Log($"UpdateScrollableAreaScrolltatus ChangeScrollable {e.IsScrollable}");
        _isScrollingEnabled = e.IsScrollable;
        UpdateScrollingEnabled();
    }

    protected override void UpdateTick()
    {
        // What grows or shrinks beside a customer who leaves waits until the row closes up.
        _layout.Enabled = !IsCustomerLeaving;
        if (_scrollLocks.Count > 0)
            return;
        _pendingSort?.Invoke();
        _featureIcons?.UpdateIfDue();
    }

    private async Task SortAndFocus(TaskStripElement? elementToFocus)
    {
        // Customers who are equally far stand as they came, also after a restart.
        var sorted = _elements.Order().ThenBy(item => item.ArrivalNumber).ToList();
        _elements.Clear();
        _elements.AddRange(sorted);
        for (int i = 0; i < sorted.Count; i++)
            sorted[i].Node.SiblingIndex = i;
        ChangeLayoutSmoothly(UpdateLayout);
        if (!elementToFocus.IsAlive())
            return;
        await Async.WaitForNextFrame(DestroyToken);
        if (_elements.Contains(elementToFocus))
            ScrollToElement(elementToFocus.Node, forceFocus: false);
    }

    private void UpdateLayout() => _layout.PlaceChildren();

    private void UpdateScrollingEnabled() => ScrollView.Horizontal = _isScrollingEnabled && _scrollLocks.Count == 0;

    private void ScrollToElement(Node target, bool forceFocus)
    {
        _scrollOffsetBeforeFocus = null;
        if (forceFocus || ActiveTutorialStepId != TutorialStepId.TwoGoals)
            ChangeScrollOffset(() =>
            {
                ScrollView.JumpToItem(target, isHorizontal: true);
                SnapLeftCardToEdge(target);
            });
    }

    /// <summary>On the right a cut card says that there is more; on the left it would only look torn.</summary>
    private void SnapLeftCardToEdge(Node target)
    {
        var cutElement = _elements.Find(element => GetLeftEdge(element.Node) < -1 && GetRightEdge(element.Node) > 1);
        if (cutElement == null)
            return;
        float cutElementLeft = GetLeftEdge(cutElement.Node);
        bool fitsWithTarget = GetRightEdge(target) - cutElementLeft <= ScrollView.Node.Size.X;
        float scrollDistance = fitsWithTarget ? cutElementLeft : GetRightEdge(cutElement.Node);
        ScrollView.Offset = Vector2.Clamp(ScrollView.Offset + new Vector2(scrollDistance, 0), Vector2.Zero, ScrollView.MaxOffset);
    }

    // From the left end of what is seen.
    private float GetLeftEdge(Node node) => ScrollView.Node.WorldToLocal(node.LocalToWorld(node.Rect.Min)).X - ScrollView.Node.Rect.Min.X;

    private float GetRightEdge(Node node) => GetLeftEdge(node) + node.Size.X;

    // The game may scroll also while the player may not.
    private void ChangeScrollOffset(Action change)
    {
        bool wasScrollable = ScrollView.Horizontal;
        ScrollView.Horizontal = true;
        ScrollView.StopMovement();
        ChangeLayoutSmoothly(change);
        ScrollView.Horizontal = wasScrollable;
    }

    // Places change at once, so that flights aim rightly; only the pictures follow softly. A lesson points at those and needs them still,
    // unless somebody has left a gap.
    private void ChangeLayoutSmoothly(Action change, TaskStripElement? newElement = null, AnimationLoop? slide = null)
    {
        var oldPositions = _elements
            .Where(element => element != newElement && element.TakesSpace)
            .Select(element => (Element: element, element.Node.WorldPosition))
            .ToList();
        change();
        if (slide == null && IsTutorialActive())
            return;
        foreach (var (element, oldWorldPosition) in oldPositions)
            element.SlideFromOldPosition(oldWorldPosition, slide);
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
