/*
 * Checks how a column on the home screen orders, scrolls, scales and drops its icons. The
 * constructor places one column under a screen root, and FillColumn gives it icons and runs a few
 * frames so that their positions can be read. Scroll positions run from 1 at the top to 0 at the
 * bottom. The last test adds a second column and a parent for hidden icons to see where
 * UpdateLayout moves them.
 */
namespace Tests.ScreensTests;

public sealed class HomeIconColumnTests : IDisposable
{
    /// <summary>
    /// Field initializers run in the order of their text, so the game exists before the first node
    /// is created.
    /// </summary>
    private readonly HeadlessGame _game = new();
    private readonly Node _screen = new("Screen");
    private readonly HomeIconColumn _column;

    public HomeIconColumnTests()
    {
        _screen.AddComponent<ScreenSpaceRoot>();
        _column = ViewFactory.Create<HomeIconColumn>("HomeIconColumn", _screen);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void IconsAreSortedByTheirSortOrderAndThenByWhenTheyWereAdded()
    {
        // The orders 2, 1, 2, 1 must give the indices 1, 3, 0, 2 from top to bottom: equal orders
        // keep the sequence in which they were added.
        var icons = FillColumn(sortOrders: [2, 1, 2, 1]);
        BaseHomeIcon[] iconsOfOrder1 = [icons[1], icons[3]],
            iconsOfOrder2 = [icons[0], icons[2]];
        var iconsFromTopToBottom = icons.OrderByDescending(icon => icon.Node.WorldPosition.Y);
        Assert.Equal([.. iconsOfOrder1, .. iconsOfOrder2], iconsFromTopToBottom);
    }

    [Theory]
    [InlineData(6, false)]
    [InlineData(7, true)]
    public void AColumnCanBeScrolledIfItHasMoreThanSixIcons(int iconCount, bool canBeScrolled)
    {
        var icons = FillColumnWithIcons(iconCount);
        var heightBefore = icons[0].Node.WorldPosition.Y;
        DragColumnUp();
        // The drag goes 400 pixels upwards, so a column that scrolls lifts its first icon. The
        // margin ignores tiny movements of one that does not.
        Assert.Equal(canBeScrolled, icons[0].Node.WorldPosition.Y > heightBefore + 0.1f);
        Assert.Equal(canBeScrolled, _column.ScrollArrow.Active);

        void DragColumnUp()
        {
            _game.Drag(Screen.Size / 2 - new Vector2(0, 600), Screen.Size / 2 - new Vector2(0, 200));
            _game.RunFor(2);
        }
    }

    [Fact]
    public void IconsShrinkToThreeQuartersOfTheirSizeAtTheEdgeOfTheColumn()
    {
        var icons = FillColumnWithIcons(10);
        // The column shows about six icons, so index 2 is well inside it and index 9 is far below
        // its edge, where the scale has reached its minimum.
        BaseHomeIcon iconInTheMiddle = icons[2],
            iconBeyondTheEdge = icons[9];
        const float NormalScale = HomeIconColumn.IconScale;
        Assert.Equal(NormalScale, iconInTheMiddle.Node.Scale.X, 4);
        Assert.Equal(NormalScale * 0.75f, iconBeyondTheEdge.Node.Scale.X, 4);
    }

    [Fact]
    public void AnInterruptedScrollToAnIconStillCallsItsCallbackOnce()
    {
        var icons = FillColumnWithIcons(LastIconIndex + 1);
        List<string> calls = [];
        // No frame runs between the two calls, so the first scroll is replaced before it can move.
        // Its callback must still come, and before that of the second.
        _column.ScrollToIconAnimated(icons[LastIconIndex - 1], () => calls.Add("interrupted"));
        _column.ScrollToIconAnimated(icons[LastIconIndex], () => calls.Add("finished"));
        _game.RunFor(1);
        Assert.Equal(["interrupted", "finished"], calls);
        Assert.Equal(BottomScrollPosition, _column.ScrollPosition, 2);
    }

    private const int FirstIconIndex = 0,
        LastIconIndex = 11;

    private const int TopScrollPosition = 1,
        BottomScrollPosition = 0;

    /// <summary>
    /// Both cases start at the opposite end, where the target icon is out of view.
    /// </summary>
    [Theory]
    [InlineData(BottomScrollPosition, FirstIconIndex, TopScrollPosition)]
    [InlineData(TopScrollPosition, LastIconIndex, BottomScrollPosition)]
    public void ScrollingToAnIconOutOfViewMovesTheColumnToIt(float positionBefore, int iconIndex, float expectedPosition) =>
        Assert.Equal(expectedPosition, ScrollToIconAndGetPosition(positionBefore, iconIndex), 2);

    [Fact]
    public void ScrollingToAnIconInViewDoesNotMoveTheColumn()
    {
        const float NearTop = 0.9f;
        Assert.Equal(NearTop, ScrollToIconAndGetPosition(NearTop, iconIndex: 3), 2);
    }

    /// <summary>
    /// The two frames let the new position take effect before the column decides whether the icon
    /// is in view. The result is read without another frame, so ScrollToIcon must move at once,
    /// unlike ScrollToIconAnimated.
    /// </summary>
    private float ScrollToIconAndGetPosition(float positionBefore, int iconIndex)
    {
        var icons = FillColumnWithIcons(LastIconIndex + 1);
        _column.ScrollPosition = positionBefore;
        _game.RunFrames(2);
        _column.ScrollToIcon(icons[iconIndex]);
        return _column.ScrollPosition;
    }

    [Fact]
    public void AnIconLeavesItsColumnWhenItIsHidden()
    {
        var columns = _screen.AddComponent<HomeIconColumns>(columns =>
        {
            columns.LeftColumn = _column;
            columns.RightColumn = ViewFactory.Create<HomeIconColumn>("HomeIconColumn", _screen);
            columns.HiddenIconsParent = new("Disabled", _screen);
        });
        HomeIconWithHideableContent leftIcon = CreateIcon(isLeft: true),
            rightIcon = CreateIcon(isLeft: false),
            iconToHide = CreateIcon(isLeft: true);

        columns.UpdateLayout([leftIcon, rightIcon, iconToHide]);
        Assert.Same(columns.LeftColumn.IconParent, leftIcon.Node.Parent);
        Assert.Same(columns.RightColumn.IconParent, rightIcon.Node.Parent);
        Assert.Same(columns.LeftColumn.IconParent, iconToHide.Node.Parent);

        // Hiding the content alone is not expected to move the icon. The next UpdateLayout sorts
        // it out of its column and must leave the other two where they are.
        iconToHide.Content!.HideContent();
        columns.UpdateLayout([leftIcon, rightIcon, iconToHide]);
        Assert.Same(columns.LeftColumn.IconParent, leftIcon.Node.Parent);
        Assert.Same(columns.RightColumn.IconParent, rightIcon.Node.Parent);
        Assert.Same(columns.HiddenIconsParent, iconToHide.Node.Parent);
        Assert.False(iconToHide.Content.Node.Active);

        HomeIconWithHideableContent CreateIcon(bool isLeft)
        {
            var iconNode = new Node("Icon", _screen);
            // The callback sets the column, button and content, and Show is called only once they
            // are in place.
            var icon = iconNode.AddComponent<HomeIconWithHideableContent>(icon =>
            {
                icon.IsInLeftColumn = isLeft;
                icon.Button = iconNode.AddComponent<Button>();
                icon.Content = new Node("Face", _screen).AddComponent<HideableHomeIconContent>();
            });
            icon.Show();
            return icon;
        }
    }

    /// <summary>
    /// A new array holds zeros, so all icons share one sort order and keep the sequence of the
    /// list.
    /// </summary>
    private List<BaseHomeIcon> FillColumnWithIcons(int iconCount) => FillColumn(new int[iconCount]);

    private List<BaseHomeIcon> FillColumn(params int[] sortOrders)
    {
        var icons = sortOrders
            .Select(order => new Node("Icon", _screen).AddComponent<BaseHomeIcon>(icon => icon.SortOrder = order))
            .ToList();
        _column.SetIcons(icons);
        _game.RunFrames(3);
        return icons;
    }
}
