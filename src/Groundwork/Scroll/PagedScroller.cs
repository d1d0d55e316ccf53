/*
 * Moves the content so that one page is selected at a time, and reports the movement through
 * events. LayOutPages records the content position that belongs to each page, and the other
 * methods work with these positions. ScrollToPage merely sets the target and a flag; Update then
 * moves the content a little in each frame until ContinueScrollingToPage finds it close enough.
 * The flags for scrolling, dragging and decelerating decide what Update does, with scrolling to a
 * page taking precedence.
 */
namespace Groundwork;

/// <summary>
/// Both pages are the same when the content returns to the page that was already selected.
/// </summary>
public record struct PageTransition(int FromPage, int ToPage);

/// <summary>Turns a horizontal scroll view into a list of pages. Each child of the scroll view's content is a page.</summary>
public sealed partial class PagedScroller : Component
{
    /// <summary>
    /// The content snaps to its target once it is less than about 3.2 units away, the square root
    /// of 10.
    /// </summary>
    private const float PageReachedDistanceSquared = 10;

    public int startingPage;

    /// <summary>
    /// In each frame, the content moves by the remaining distance, multiplied by this value and the frame's duration in seconds.
    /// </summary>
    public float decelerationRate = 5;

    public bool CentersSelectedPage = true;
    public bool IsPageWidthRelativeToView;
    public float PageWidthFractionOfView = 0.6f;
    public Button? prevButton;
    public Button? nextButton;

    /// <summary>
    /// The content's X position for each page, starting at 0 and falling: pages 600 wide give 0,
    /// -600 and -1200.
    /// </summary>
    private readonly List<float> _pagePositions = [];
    /// <summary>
    /// Has the same indices as _pagePositions. An entry is null if the page has no ScrollerPage,
    /// and the page is then not scaled.
    /// </summary>
    private readonly List<ScrollerPage?> _pages = [];
    private PageTransition _currentPageTransition;
    /// <summary>
    /// The size at the last layout. It starts at zero, so the first Update with a node of another
    /// size lays out the pages.
    /// </summary>
    private Vector2 _viewSize;

    public event Action<Vector2>? Scrolled;
    public event Action<float>? ScrolledFractionChanged;
    public event Action<int>? PageSelected;
    public event Action? ScrollStarted;
    public event Action<int, PageTransition>? ScrollEnded;

    public ScrollView ScrollView => field ??= Node.GetComponent<ScrollView>()!;

    public int CurrentPage { get; private set; }

    public bool IsScrollingToPage { get; private set; }

    public bool IsInitialized => _pagePositions.Count > 0;

    private float ContentPositionX
    {
        get => -ScrollView.ScrollOffset.X;
        set => ScrollView.ScrollOffset = new(-value, 0);
    }

    /// <summary>Arranges the pages side by side and shows the starting page. Repeated when the view's size changes.</summary>
    public void LayOutPages()
    {
        var pages = ScrollView.Content.Children;
        _viewSize = Node.Size;
        IsScrollingToPage = false;
        _pagePositions.Clear();
        _pages.Clear();
        if (pages.Count == 0)
            return;

        // The cast makes this an integer division, which keeps the padding whole: a view of 1001
        // and a page of 600 give 401 / 2 = 200. The first page's width stands for all pages.
        float padding = CentersSelectedPage ? (int)(_viewSize.X - GetPageWidth(pages[0])) / 2 : 0;
        float widthOfAllPages = PlacePagesAndGetTotalWidth(pages, padding);
        ScrollView.Content.Size = ScrollView.Content.Size with { X = widthOfAllPages + 2 * padding, Y = _viewSize.Y };
        JumpToPage(startingPage);
    }

    private float PlacePagesAndGetTotalWidth(IReadOnlyList<Node> pages, float padding)
    {
        float left = 0;
        foreach (var page in pages)
        {
            float width = GetPageWidth(page);
            page.AnchorMin = Vector2.Zero;
            page.AnchorMax = Vector2.UnitY;
            page.SetOffsets(new(padding + left, 0), new(padding + left + width, 0));
            // Leaves out the padding, because a page that is offset by the padding is centered
            // when the content has moved by the widths before it.
            _pagePositions.Add(-left);
            _pages.Add(page.GetComponent<ScrollerPage>());
            left += width;
        }
        return left;
    }

    private float GetPageWidth(Node page) => IsPageWidthRelativeToView ? _viewSize.X * PageWidthFractionOfView : page.Size.X;

    /// <summary>
    /// Moves without animation and does not raise PageSelected or ScrollEnded.
    /// </summary>
    public void JumpToPage(int pageIndex)
    {
        if (!IsInitialized)
            return;
        CurrentPage = Math.Clamp(pageIndex, 0, _pagePositions.Count - 1);
        ContentPositionX = _pagePositions[CurrentPage];
        ScalePagesAndRaiseScrollEvents();
    }

    public void ScrollToPage(int pageIndex)
    {
        if (!IsInitialized)
            return;
        int page = Math.Clamp(pageIndex, 0, _pagePositions.Count - 1);
        // Must be stored before CurrentPage changes, which happens at once and not when the
        // content arrives.
        _currentPageTransition = new(CurrentPage, page);
        CurrentPage = page;
        IsScrollingToPage = true;
        _isDecelerating = false;
    }

    public void ShowNextPage() => TryTurnToPage(CurrentPage + 1);

    public void ShowPreviousPage() => TryTurnToPage(CurrentPage - 1);

    /// <summary>
    /// At -700, with pages at 0, -600 and -1200, the distances are 700, 100 and 500, so the result
    /// is 1. The check is needed because MinBy throws on an empty sequence of tuples.
    /// </summary>
    public int GetPageNearestToScrollPosition() =>
        IsInitialized ? _pagePositions.Index().MinBy(page => MathF.Abs(page.Item - ContentPositionX)).Index : CurrentPage;

    public void ScalePagesAndRaiseScrollEvents()
    {
        // With a pitch of 600 and the content at -150, page 0 gets a closeness of 0.75 and page 1
        // gets 0.25. A single page has no neighbor to measure from, so 1 avoids a division by
        // zero.
        float pitch = _pagePositions.Count > 1 ? _pagePositions[0] - _pagePositions[1] : 1;
        for (int i = 0; i < _pages.Count; i++)
            _pages[i]?.UpdateScale(Maths.Clamp01(1 - MathF.Abs(ContentPositionX - _pagePositions[i]) / pitch));
        Scrolled?.Invoke(ScrollView.Content.AnchoredPosition);
        ScrolledFractionChanged?.Invoke(
            _pagePositions.Count < 2 ? 1 : Maths.InverseLerp(_pagePositions[0], _pagePositions[^1], ContentPositionX)
        );
    }

    protected override void OnCreate()
    {
        prevButton?.Clicked += ShowPreviousPage;
        nextButton?.Clicked += ShowNextPage;
        ScrollView.CanScrollByDraggingButtons = false;
        ScrollView.DragStarted += OnBeginDrag;
        ScrollView.DragEnded += OnEndDrag;
        ScrollView.WheelActionInsteadOfScrolling = OnWheel;
    }

    protected override void Update()
    {
        // Comes first because a new layout replaces the positions and cancels a running scroll.
        if (Node.Size != _viewSize)
            LayOutPages();
        if (IsScrollingToPage)
            ContinueScrollingToPage();
        else if (_isDragging)
        {
            UpdateFurthestDragDistance();
            ScalePagesAndRaiseScrollEvents();
        }
        else if (_isDecelerating)
            UpdateDeceleration();
    }

    /// <returns>True if the page exists.</returns>
    private bool TryTurnToPage(int page)
    {
        // Rejects missing pages instead of clamping them as ScrollToPage does, so that no events
        // are raised at either end.
        if (page < 0 || page >= _pagePositions.Count)
            return false;
        ScrollToPage(page);
        ScrollStarted?.Invoke();
        PageSelected?.Invoke(page);
        return true;
    }

    private void ContinueScrollingToPage()
    {
        // Covers a share of the remaining distance: at a rate of 5 and 0.02 seconds per frame,
        // 10%, or 60 of 600. The steps keep shrinking, hence the tolerance below.
        float target = _pagePositions[CurrentPage],
            next = Maths.Lerp(ContentPositionX, target, decelerationRate * Time.DeltaSeconds);
        IsScrollingToPage = (next - target) * (next - target) >= PageReachedDistanceSquared;
        // Stops the scroll view's own movement, which would otherwise compete with this one.
        ScrollView.Velocity = Vector2.Zero;
        ContentPositionX = IsScrollingToPage ? next : target;
        ScalePagesAndRaiseScrollEvents();
        // Raised after the flag is cleared and the content is on its target, so a listener can
        // start the next scroll.
        if (!IsScrollingToPage)
            ScrollEnded?.Invoke(CurrentPage, _currentPageTransition);
    }
}

/// <summary>A page that grows to its full size as it approaches the center.</summary>
public sealed class ScrollerPage : Component
{
    /// <summary>
    /// The scale at a distance of one page or more. Halfway there, the default gives 0.925.
    /// </summary>
    public float UnselectedScale = 0.85f;

    /// <param name="closenessToCenter">1 in the center, 0 at a distance of one page or more.</param>
    public void UpdateScale(float closenessToCenter) => Node.SetScale(Maths.Lerp(UnselectedScale, 1, closenessToCenter));
}
