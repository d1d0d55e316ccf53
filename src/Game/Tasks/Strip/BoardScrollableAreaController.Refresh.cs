namespace RibbonRoom;

public partial class BoardScrollableAreaController
    : IEventReceiver<TaskEvent.FocusScrollableItem>,
        IEventReceiver<BoardEvent.UpdateScrollableUI>,
        IEventReceiver<BoardEvent.UpdateScrollableAreaScrollStatus>
{
    private readonly HashSet<Stillness> _stillness = [];
    private bool _mayScroll = true;
    private Action? _waitingRefresh;

    /// <summary>The player can't scroll the row, nor does it sort itself anew, until the last of these has ended.</summary>
    public IDisposable HoldStill()
    {
        var still = new Stillness(this);
        _stillness.Add(still);
        ArrangeScrolling();
        return still;
    }

    /// <summary>Sorts the row. While it is held still only the latest request is kept, unless it asks to be done at once.</summary>
    public void Refresh(ScrollableItem? focusItem, bool isImmediate = false)
    {
        _waitingRefresh = _stillness.Count > 0 && !isImmediate ? () => Refresh(focusItem) : null;
        if (_waitingRefresh == null)
            SortedUpdate(focusItem).Forget();
    }

    public void OnEvent(TaskEvent.FocusScrollableItem e)
    {
        if (e.OptionalIndex >= _scrollableItems.Count)
        {
            Scroll(ScrollView.FocusToRight);
        }
        else if ((e.OptionalItem ?? _scrollableItems.ElementAtOrDefault(e.OptionalIndex)?.Node) is { IsDestroyed: false } target)
        {
            ScrollToItemImmediate(target, e.Force);
        }
        else
        {
            LogManager.LogWarning("FocusBoardTaskItem wont perform");
        }
    }

    public void OnEvent(BoardEvent.UpdateScrollableUI e)
    {
        if (_layout.Enabled)
            Glide(UpdateLayout);
    }

    public void OnEvent(BoardEvent.UpdateScrollableAreaScrollStatus e)
    {
        LogManager.Log($"UpdateScrollableAreaScrolltatus ChangeScrollable {e.Scrollable}");
        _mayScroll = e.Scrollable;
        ArrangeScrolling();
    }

    protected override void UpdateTick()
    {
        // What grows or shrinks beside a customer who leaves waits until the row closes up.
        _layout.Enabled = !IsSomebodyLeaving;
        if (_stillness.Count > 0)
            return;
        _waitingRefresh?.Invoke();
        _featureIcons?.Watch();
    }

    private async Task SortedUpdate(ScrollableItem? focusItem)
    {
        // Customers who are equally far stand as they came, also after a restart.
        var sorted = _scrollableItems.Order().ThenBy(item => item.Arrival).ToList();
        _scrollableItems.Clear();
        _scrollableItems.AddRange(sorted);
        for (int i = 0; i < sorted.Count; i++)
            sorted[i].Node.SiblingIndex = i;
        Glide(UpdateLayout);
        if (!focusItem.IsAlive())
            return;
        await Async.NextFrame(Life);
        if (_scrollableItems.Contains(focusItem))
            ScrollToItemImmediate(focusItem.Node, forceFocus: false);
    }

    private void UpdateLayout() => _layout.Apply();

    private void ArrangeScrolling() => ScrollView.Horizontal = _mayScroll && _stillness.Count == 0;

    private void ScrollToItemImmediate(Node target, bool forceFocus)
    {
        _viewBeforeVisit = null;
        if (forceFocus || ActiveIndex != TutorialIndex.TwoGoals)
            Scroll(() =>
            {
                ScrollView.FocusOnItem(target, isHorizontal: true);
                ShowWholeCards(target);
            });
    }

    /// <summary>On the right a cut card says that there is more; on the left it would only look torn.</summary>
    private void ShowWholeCards(Node target)
    {
        if (_scrollableItems.Find(item => Edges(item.Node) is var (left, right) && left < -1 && right > 1) is not { } cut)
            return;
        var (start, end) = Edges(cut.Node);
        float wayBack = Edges(target).End - start <= ScrollView.Node.Size.X ? start : end;
        ScrollView.Offset = Vector2.Clamp(ScrollView.Offset + new Vector2(wayBack, 0), Vector2.Zero, ScrollView.Range);

        // From the left end of what is seen.
        (float Start, float End) Edges(Node node)
        {
            float start = ScrollView.Node.ToLocal(node.ToWorld(node.Rect.Min)).X - ScrollView.Node.Rect.Min.X;
            return (start, start + node.Size.X);
        }
    }

    // The game may scroll also while the player may not.
    private void Scroll(Action move)
    {
        bool wasScrollable = ScrollView.Horizontal;
        ScrollView.Horizontal = true;
        ScrollView.StopMovement();
        Glide(move);
        ScrollView.Horizontal = wasScrollable;
    }

    // Places change at once, so that flights aim rightly; only the pictures follow softly. A lesson points at those and needs them still,
    // unless somebody has left a gap.
    private void Glide(Action change, ScrollableItem? newcomer = null, AnimationLoop? slide = null)
    {
        var before = _scrollableItems
            .Where(item => item != newcomer && item.IsVisible)
            .Select(item => (item, item.Node.WorldPosition))
            .ToList();
        change();
        if (slide != null || !IsTutorialActive())
            before.ForEach(old => old.item.GlideFrom(old.WorldPosition, slide));
    }

    private sealed class Stillness(BoardScrollableAreaController strip) : IDisposable
    {
        public void Dispose()
        {
            strip._stillness.Remove(this);
            strip.ArrangeScrolling();
        }
    }
}
