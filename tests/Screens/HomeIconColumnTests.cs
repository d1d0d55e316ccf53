namespace Tests.ScreensTests;

public sealed class HomeIconColumnTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();
    private readonly Node _screen = new("Screen");
    private readonly HomeIconColumn _column;

    public HomeIconColumnTests()
    {
        _screen.AddComponent<ScreenSpace>();
        _column = ViewFactory.Create<HomeIconColumn>("HomeIconColumn", _screen);
    }

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void IconsAreSortedByTheirSortOrderAndThenByWhenTheyWereAdded()
    {
        var icons = FillColumn(2, 1, 2, 1);
        Assert.Equal([icons[1], icons[3], icons[0], icons[2]], icons.OrderByDescending(icon => icon.Node.WorldPosition.Y));
    }

    [Theory]
    [InlineData(6, false)]
    [InlineData(7, true)]
    public void AColumnScrollsWhenItHasMoreThanSixIcons(int count, bool scrolls)
    {
        var icons = FillColumn(new int[count]);
        var before = icons[0].Node.WorldPosition.Y;
        _bench.Drag(Screen.Size / 2 - new Vector2(0, 600), Screen.Size / 2 - new Vector2(0, 200));
        _bench.RunFor(2);
        Assert.Equal(scrolls, icons[0].Node.WorldPosition.Y > before + 0.1f);
        Assert.Equal(scrolls, _column.ScrollMarkers.Active);
    }

    [Fact]
    public void IconsShrinkTowardsTheEndOfTheColumn()
    {
        var icons = FillColumn(new int[10]);
        Assert.Equal(0.4845f, icons[2].Node.Scale.X, 4);
        Assert.Equal(0.363375f, icons[9].Node.Scale.X, 4);
    }

    [Fact]
    public void AnInterruptedScrollToAnIconStillCallsBackOnce()
    {
        var icons = FillColumn(new int[12]);
        List<string> calls = [];
        _column.ScrollToIconAnimated(icons[10], () => calls.Add("first"));
        _column.ScrollToIconAnimated(icons[11], () => calls.Add("second"));
        _bench.RunFor(1);
        Assert.Equal(["first", "second"], calls);
        Assert.Equal(0, _column.ScrollPosition, 2);
    }

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 11, 0)]
    [InlineData(0.9f, 3, 0.9f)]
    public void ScrollingToAnIconMovesTheColumnOnlyIfTheIconIsOutOfView(float positionBefore, int icon, float positionAfter)
    {
        var icons = FillColumn(new int[12]);
        _column.ScrollPosition = positionBefore;
        _bench.RunFrames(2);
        _column.ScrollToIcon(icons[icon]);
        Assert.Equal(positionAfter, _column.ScrollPosition, 2);
    }

    [Fact]
    public void AnIconSlotLeavesItsColumnWhenItsContentIsHidden()
    {
        var grid = _screen.AddComponent<HomeIconColumns>(grid =>
            (grid.LeftColumn, grid.RightColumn, grid.HiddenIconsParent) = (
                _column,
                ViewFactory.Create<HomeIconColumn>("HomeIconColumn", _screen),
                new("Disabled", _screen)
            )
        );
        List<BaseHomeIcon> icons = [];
        foreach (bool left in new[] { true, false, true })
        {
            var (slot, content) = (new Node("Slot", _screen), new Node("Face", _screen));
            icons.Add(
                slot.AddComponent<HomeIconSlot>(icon =>
                    (icon.IsInLeftColumn, icon.Button, icon.Content) = (
                        left,
                        slot.AddComponent<Button>(),
                        content.AddComponent<HomeIconContent>()
                    )
                )
            );
        }
        icons.ForEach(icon => icon.Show());
        var last = ((HomeIconSlot)icons[2]).Content!;

        grid.UpdateLayout(icons);
        Assert.Equal(
            [grid.LeftColumn.IconParent, grid.RightColumn.IconParent, grid.LeftColumn.IconParent],
            icons.Select(icon => icon.Node.Parent)
        );
        last.HideInSlot();
        grid.UpdateLayout(icons);
        Assert.Equal(
            [grid.LeftColumn.IconParent, grid.RightColumn.IconParent, grid.HiddenIconsParent],
            icons.Select(icon => icon.Node.Parent)
        );
        Assert.False(last.Node.Active);
    }

    private List<BaseHomeIcon> FillColumn(params int[] sortOrders)
    {
        var icons = sortOrders
            .Select(order => new Node("Icon", _screen).AddComponent<BaseHomeIcon>(icon => icon.SortOrder = order))
            .ToList();
        _column.SetIcons(icons);
        _bench.RunFrames(3);
        return icons;
    }
}
