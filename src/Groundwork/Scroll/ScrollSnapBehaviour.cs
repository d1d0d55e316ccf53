namespace Groundwork;

/// <summary>The page that a move began on and the page it went to.</summary>
public record struct ScrollResult(int From, int To);

/// <summary>Makes a pager of the horizontal scroll view beside it: each child of the content is a page.</summary>
public sealed partial class ScrollSnapBehaviour : Component
{
    private const float ArrivalDistanceSquared = 10;

    public int startingPage;

    /// <summary>Each frame a glide covers this many times the frame's seconds of the way that is left.</summary>
    public float decelerationRate = 5;

    public bool centerSelectedItem = true;
    public bool forceSize;
    public float widthMultiplier = 0.6f;
    public Button? prevButton;
    public Button? nextButton;

    private readonly List<float> _pagePositions = [];
    private readonly List<ScrollSnapItem?> _items = [];
    private ScrollResult _scrollResult;
    private Vector2 _viewSize;

    public event Action<Vector2>? onScrolled;
    public event Action<float>? onScrolledPercentage;
    public event Action<int>? onScrollToPage;
    public event Action? onScrollStarted;
    public event Action<int, ScrollResult>? onScrollEnded;

    public ScrollView ScrollView => field ??= Node.Get<ScrollView>()!;

    public int CurrentPage { get; private set; }

    public bool IsLerping { get; private set; }

    public bool DidInit => _pagePositions.Count > 0;

    private float Position
    {
        get => -ScrollView.Offset.X;
        set => ScrollView.Offset = new(-value, 0);
    }

    /// <summary>Lays the pages out side by side and shows the starting one. It is done again when the view changes size.</summary>
    public void Setup()
    {
        var pages = ScrollView.Content.Children;
        (_viewSize, IsLerping) = (Node.Size, false);
        _pagePositions.Clear();
        _items.Clear();
        if (pages.Count == 0)
            return;

        float WidthOf(Node page) => forceSize ? _viewSize.X * widthMultiplier : page.Size.X;
        float padding = centerSelectedItem ? (int)(_viewSize.X - WidthOf(pages[0])) / 2 : 0,
            left = 0;
        foreach (var page in pages)
        {
            float width = WidthOf(page);
            (page.AnchorMin, page.AnchorMax) = (Vector2.Zero, Vector2.UnitY);
            page.SetOffsets(new(padding + left, 0), new(padding + left + width, 0));
            _pagePositions.Add(-left);
            _items.Add(page.Get<ScrollSnapItem>());
            left += width;
        }
        ScrollView.Content.Size = ScrollView.Content.Size with { X = left + 2 * padding, Y = _viewSize.Y };
        SetPage(startingPage);
    }

    public void SetPage(int aPageIndex)
    {
        if (!DidInit)
            return;
        CurrentPage = Math.Clamp(aPageIndex, 0, _pagePositions.Count - 1);
        Position = _pagePositions[CurrentPage];
        InvokeScrollEvents();
    }

    public void LerpToPage(int aPageIndex)
    {
        if (!DidInit)
            return;
        _scrollResult = new(CurrentPage, Math.Clamp(aPageIndex, 0, _pagePositions.Count - 1));
        (CurrentPage, IsLerping, _isDecelerating) = (_scrollResult.To, true, false);
    }

    public void NextScreen() => Turn(CurrentPage + 1);

    public void PreviousScreen() => Turn(CurrentPage - 1);

    public int GetNearestPage() => DidInit ? _pagePositions.Index().MinBy(page => MathF.Abs(page.Item - Position)).Index : CurrentPage;

    public void InvokeScrollEvents()
    {
        float pitch = _pagePositions.Count > 1 ? _pagePositions[0] - _pagePositions[1] : 1;
        for (int i = 0; i < _items.Count; i++)
            _items[i]?.Show(Maths.Clamp01(1 - MathF.Abs(Position - _pagePositions[i]) / pitch));
        onScrolled?.Invoke(ScrollView.Content.AnchoredPosition);
        onScrolledPercentage?.Invoke(_pagePositions.Count < 2 ? 1 : Maths.InverseLerp(_pagePositions[0], _pagePositions[^1], Position));
    }

    protected override void OnCreate()
    {
        prevButton?.Clicked += PreviousScreen;
        nextButton?.Clicked += NextScreen;
        ScrollView.DragsFromButtons = false;
        ScrollView.DragBegan += OnBeginDrag;
        ScrollView.DragEnded += OnEndDrag;
        ScrollView.Wheeled = OnWheel;
    }

    protected override void Update()
    {
        if (Node.Size != _viewSize)
            Setup();
        if (IsLerping)
            Glide();
        else if (_dragging)
        {
            MeasureMove();
            InvokeScrollEvents();
        }
        else if (_isDecelerating)
            Coast();
    }

    /// <returns>Whether there is such a page.</returns>
    private bool Turn(int page)
    {
        if (page < 0 || page >= _pagePositions.Count)
            return false;
        LerpToPage(page);
        onScrollStarted?.Invoke();
        onScrollToPage?.Invoke(page);
        return true;
    }

    private void Glide()
    {
        float target = _pagePositions[CurrentPage],
            next = Maths.Lerp(Position, target, decelerationRate * Time.Delta);
        IsLerping = (next - target) * (next - target) >= ArrivalDistanceSquared;
        ScrollView.Velocity = Vector2.Zero;
        Position = IsLerping ? next : target;
        InvokeScrollEvents();
        if (!IsLerping)
            onScrollEnded?.Invoke(CurrentPage, _scrollResult);
    }
}

/// <summary>A page that grows to its full size as it comes to the middle of the pager.</summary>
public sealed class ScrollSnapItem : Component
{
    public float AsideScale = 0.85f;

    /// <param name="state">1 in the middle, falling to 0 one page away.</param>
    public void Show(float state) => Node.SetScale(Maths.Lerp(AsideScale, 1, state));
}
