namespace Tests.ScreensTests;

public sealed class HomeIconColumnTests : IDisposable
{
    private readonly HeadlessEngine _engine = new();
    private readonly Node _screen = new("Screen");
    private readonly HomeIconColumn _column;

    public HomeIconColumnTests()
    {
        _screen.AddComponent<ScreenSpace>();
        _column = ViewFactory.Create<HomeIconColumn>("HomeIconColumn", _screen);
    }

    public void Dispose() => _engine.Dispose();

    [Fact]
    public void IconsAreSortedByTheirSortOrderAndThenByWhenTheyWereAdded()
    {
        if (FillColumn(2, 1, 2, 1) is not [var firstOfOrder2, var firstOfOrder1, var secondOfOrder2, var secondOfOrder1] icons)
            throw new InvalidOperationException("The column must have four icons.");
        var iconsFromTopToBottom = icons.OrderByDescending(icon => icon.Node.WorldPosition.Y);
        Assert.Equal([firstOfOrder1, secondOfOrder1, firstOfOrder2, secondOfOrder2], iconsFromTopToBottom);
    }

    [Theory]
    [InlineData(6, false)]
    [InlineData(7, true)]
    public void AColumnScrollsWhenItHasMoreThanSixIcons(int count, bool scrolls)
    {
        var icons = FillColumn(new int[count]);
        var before = icons[0].Node.WorldPosition.Y;
        _engine.Drag(Screen.Size / 2 - new Vector2(0, 600), Screen.Size / 2 - new Vector2(0, 200));
        _engine.RunFor(2);
        Assert.Equal(scrolls, icons[0].Node.WorldPosition.Y > before + 0.1f);
        Assert.Equal(scrolls, _column.ScrollMarkers.Active);
    }

    [Fact]
    public void IconsShrinkToThreeQuartersOfTheirSizeAtTheEdgeOfTheColumn()
    {
        var icons = FillColumn(new int[10]);
        const float Scale = HomeIconColumn.IconScale;
        Assert.Equal(Scale, icons[2].Node.Scale.X, 4);
        Assert.Equal(Scale * 0.75f, icons[9].Node.Scale.X, 4);
    }

    [Fact]
    public void AnInterruptedScrollToAnIconStillCallsItsCallbackOnce()
    {
        var icons = FillColumn(new int[12]);
        List<string> calls = [];
        _column.ScrollToIconAnimated(icons[10], () => calls.Add("interrupted"));
        _column.ScrollToIconAnimated(icons[11], () => calls.Add("finished"));
        _engine.RunFor(1);
        Assert.Equal(["interrupted", "finished"], calls);
        Assert.Equal(BottomScrollPosition, _column.ScrollPosition, 2);
    }

    private const int TopScrollPosition = 1,
        BottomScrollPosition = 0;

    [Theory]
    [InlineData(BottomScrollPosition, 0, TopScrollPosition)]
    [InlineData(TopScrollPosition, 11, BottomScrollPosition)]
    public void ScrollingToAnIconOutOfViewMovesTheColumnToIt(float positionBefore, int iconIndex, float expectedPosition) =>
        Assert.Equal(expectedPosition, ScrollToIconAndGetPosition(positionBefore, iconIndex), 2);

    [Fact]
    public void ScrollingToAnIconInViewDoesNotMoveTheColumn()
    {
        const float NearTop = 0.9f;
        Assert.Equal(NearTop, ScrollToIconAndGetPosition(NearTop, iconIndex: 3), 2);
    }

    private float ScrollToIconAndGetPosition(float positionBefore, int iconIndex)
    {
        var icons = FillColumn(new int[12]);
        _column.ScrollPosition = positionBefore;
        _engine.RunFrames(2);
        _column.ScrollToIcon(icons[iconIndex]);
        return _column.ScrollPosition;
    }

    [Fact]
    public void AnIconSlotLeavesItsColumnWhenItsIconIsHidden()
    {
        var columns = _screen.AddComponent<HomeIconColumns>(columns =>
        {
            columns.LeftColumn = _column;
            columns.RightColumn = ViewFactory.Create<HomeIconColumn>("HomeIconColumn", _screen);
            columns.HiddenIconsParent = new("Disabled", _screen);
        });
        HideableHomeIcon first = CreateSlot(isLeft: true),
            second = CreateSlot(isLeft: false),
            third = CreateSlot(isLeft: true);

        columns.UpdateLayout([first, second, third]);
        Assert.Same(columns.LeftColumn.IconParent, first.Node.Parent);
        Assert.Same(columns.RightColumn.IconParent, second.Node.Parent);
        Assert.Same(columns.LeftColumn.IconParent, third.Node.Parent);

        third.Content!.HideContent();
        columns.UpdateLayout([first, second, third]);
        Assert.Same(columns.LeftColumn.IconParent, first.Node.Parent);
        Assert.Same(columns.RightColumn.IconParent, second.Node.Parent);
        Assert.Same(columns.HiddenIconsParent, third.Node.Parent);
        Assert.False(third.Content.Node.Active);

        HideableHomeIcon CreateSlot(bool isLeft)
        {
            var slotNode = new Node("Slot", _screen);
            var slot = slotNode.AddComponent<HideableHomeIcon>(slot =>
            {
                slot.IsInLeftColumn = isLeft;
                slot.Button = slotNode.AddComponent<Button>();
                slot.Content = new Node("Face", _screen).AddComponent<HideableHomeIconContent>();
            });
            slot.Show();
            return slot;
        }
    }

    private List<BaseHomeIcon> FillColumn(params int[] sortOrders)
    {
        var icons = sortOrders
            .Select(order => new Node("Icon", _screen).AddComponent<BaseHomeIcon>(icon => icon.SortOrder = order))
            .ToList();
        _column.SetIcons(icons);
        _engine.RunFrames(3);
        return icons;
    }
}
