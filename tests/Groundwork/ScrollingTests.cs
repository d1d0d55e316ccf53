/*
 * Runs row lists, pagers and a plain scroll view in a simulated engine and checks where they come
 * to rest. A typical test builds a view, starts a movement by a call, a drag, the wheel or a tap,
 * and then advances time itself with RunFor or RunFrames before it looks at the result. Results
 * are read from world rectangles, page numbers and raised events. The pager tests start from
 * CreatePager, which leaves the example on its middle page, and the tests that scroll to a node
 * start from CreateListWithFiveItems, whose sizes determine the expected distances.
 */
namespace Tests.GroundworkTests;

/// <summary>Tests lists that have cells only for the visible rows, and pagers, which stop at a page.</summary>
public class ScrollingTests : UiTestBase
{
    /// <summary>
    /// xUnit creates a new instance for each test, so the registration has run before a test body
    /// calls CreateView.
    /// </summary>
    public ScrollingTests() => HeadlessGame.RegisterViewClasses();

    [Fact]
    public void AListScrollsToARowInHalfASecond()
    {
        var list = CreateView<RecyclingList>("RecyclingListExample");
        bool hasArrived = false;
        // The task is not awaited, because it can only progress while this test runs the engine.
        list.Scroller.AnimateScrollToRow(RowIndexFarFromStart, SpeedOfHalfSecondScroll, () => hasArrived = true).FireAndForget();
        // The two checks enclose the expected 0.5 s: nothing has arrived after 0.45 s, and the
        // callback has run after 0.55 s.
        Engine.RunFor(0.45f);
        Assert.False(hasArrived);
        Engine.RunFor(0.1f);
        Assert.True(hasArrived);
        var cell = list.FindRowCell(RowIndexFarFromStart)!;
        // Indices count from zero but labels from one, so row 700 shows "Row 701".
        Assert.Equal($"Row {RowIndexFarFromStart + 1}", cell.GetComponentInChildren<Label>()!.Text);
        // Without centering, the row ends flush with the edge of the list that has the larger Y.
        Assert.Equal(list.Node.WorldRect.Max.Y, cell.WorldRect.Max.Y, 0.1f);
    }

    [Fact]
    public void AListHasCellsOnlyForTheVisibleRows()
    {
        var list = CreateView<RecyclingList>("RecyclingListExample");
        list.Scroller.AnimateScrollToRow(RowIndexFarFromStart, SpeedOfHalfSecondScroll).FireAndForget();
        Engine.RunFor(0.55f);
        Assert.Null(list.FindRowCell(0));
        // At least 6 cells are needed to fill the view. The upper bound of 12 leaves room for
        // hidden cells but fails if cells pile up along the 700 rows that were passed.
        const int RowsThatFit = 6;
        // The list keeps hidden cells to use them again.
        Assert.InRange(list.content.ChildCount, RowsThatFit, 2 * RowsThatFit);
    }

    [Fact]
    public void AListThatIsFilledAgainStartsAtItsFirstRow()
    {
        var list = CreateView<RecyclingList>("RecyclingListExample");
        list.Scroller.ScrollToRow(RowIndexFarFromStart, SpeedOfScrollWithoutAnimation, centersRow: false);
        Engine.RunFrames(20);
        // This proves that the list has left its start. Otherwise the last check could pass
        // without any reset.
        Assert.Null(list.FindRowCell(0));
        // The query is lazy. The spread in the next statement reads all 1000 rows before
        // Initialize is entered, so the list still has its old content while it is read.
        var sameRows = Enumerable.Range(0, 1000).Select(row => list.FindRow(row)!);
        list.Initialize([.. sameRows]);
        // No frame runs after Initialize, so the first cell must be back at once.
        Assert.Equal("Row 1", list.FindRowCell(0)!.GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void AListThatDoesNotMoveAllocatesNoMemory()
    {
        CreateView<RecyclingList>("RecyclingListExample")
            .Scroller.ScrollToRow(RowIndexFarFromStart, SpeedOfScrollWithoutAnimation, centersRow: false);
        // The jump and the creation of cells may allocate, so they have to be over before the
        // measurement starts.
        Engine.RunFrames(20);
        // This counter covers only the current thread and does not fall when garbage is collected,
        // so equal values mean that not a single byte was allocated on it.
        long before = GC.GetAllocatedBytesForCurrentThread();
        Engine.RunFrames(100);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void AHorizontalListScrollsAnItemToItsCenter()
    {
        var list = CreateView<RecyclingList>("RecyclingListExample");
        list.ScrollView.Horizontal = true;
        list.ScrollView.Vertical = false;
        // The example is laid out vertically at first. The reload comes after the change of axis
        // so that the cells are placed along the new one.
        list.ReloadAndJumpToStart();
        const int Item = 40;
        // The duration is one divided by the speed: 1 / 4 = 0.25 s, which the 0.3 s below exceed.
        const float SpeedOfQuarterSecondScroll = 4;
        list.Scroller.AnimateScrollToRow(Item, SpeedOfQuarterSecondScroll, centersRow: true).FireAndForget();
        Engine.RunFor(0.3f);
        Assert.Equal(0, Vector2.Distance(list.Node.WorldRect.Center, list.FindRowCell(Item)!.WorldRect.Center), 0.02f);
    }

    /// <summary>Each drag starts on the second of three pages.</summary>
    [Theory]
    [InlineData("a quick drag to the left", -150, 0.15f, LastPage)]
    [InlineData("a quick drag to the right", 150, 0.15f, FirstPage)]
    [InlineData("a slow and short drag", -150, 0.6f, MiddlePage)]
    [InlineData("a slow and long drag", -600, 0.6f, LastPage)]
    public void AQuickOrLongHorizontalDragOfAListInsideAPagerChangesThePage(string drag, float x, float seconds, int expectedPage)
    {
        // The distance of 150 turns the page in 0.15 s, at 1000 per second, but not in 0.6 s, at
        // 250 per second. A drag to the left, with negative x, leads to the next page.
        var (page, hasListScrolled) = DragListInsidePager(new Vector2(x, 0), seconds);
        Assert.True(expectedPage == page, $"{drag} leads to page {page}");
        Assert.False(hasListScrolled);
    }

    [Fact]
    public void AMostlyVerticalDragOfAListInsideAPagerScrollsTheListAndKeepsThePage()
    {
        // The drag goes nearly seven times as far vertically as horizontally, so the list has to
        // take it although the pager also sees some sideways movement.
        var (page, hasListScrolled) = DragListInsidePager(new Vector2(-60, 400), seconds: 0.15f);
        Assert.Equal(MiddlePage, page);
        Assert.True(hasListScrolled);
    }

    /// <summary>
    /// Counts from zero and must stay below the 1000 rows of the example, yet be far enough for row
    /// 0 to lose its cell.
    /// </summary>
    private const int RowIndexFarFromStart = 700;

    /// <summary>At this speed, each scroll takes half a second, whatever its length.</summary>
    private const float SpeedOfHalfSecondScroll = 2;

    /// <summary>
    /// Drags from a point over the list, waits until the pager rests, and returns its page and
    /// whether row 0 has left the view. It also checks that the pager rests exactly on a page,
    /// whichever that is.
    /// </summary>
    private (int Page, bool HasListScrolled) DragListInsidePager(Vector2 distance, float seconds)
    {
        var pager = CreatePager();
        // The list is part of the pager example, so it can only be found after CreatePager.
        var list = Canvas.GetComponentInChildren<RecyclingList>()!;
        var start = new Vector2(800, 1200);
        Engine.Drag(start, start + distance, seconds);
        Engine.RunFor(1.5f);
        AssertPageIsCentered(pager, pager.CurrentPage);
        return (pager.CurrentPage, list.GetFirstVisibleRowIndex() > 0);
    }

    [Fact]
    public void TheMouseWheelTurnsOnePagePerNotchAndStopsAtTheLastPage()
    {
        var pager = CreatePager();
        int turnedPages = 0;
        // The event belongs to the type and not to this pager, so it is subscribed to by the class
        // name.
        PagedScroller.PageTurnedByPlayer += () => turnedPages++;
        pager.JumpToPage(FirstPage);
        TurnWheelAndAssertPage(notches: -1, expectedPage: MiddlePage);
        // Touchpads send fractions of a notch.
        TurnWheelAndAssertPage(notches: -0.4f, expectedPage: MiddlePage);
        // Together with the -0.4 before, this makes one whole notch, although 1.5 s have passed in
        // between.
        TurnWheelAndAssertPage(notches: -0.6f, expectedPage: LastPage);
        // The notch beyond the end is dropped and not saved up, as the single notch back right
        // after it already turns the page.
        TurnWheelAndAssertPage(notches: -1, expectedPage: LastPage);
        TurnWheelAndAssertPage(notches: 1, expectedPage: MiddlePage);
        // Two turns forward and one back. The jump, the partial notch and the notch beyond the end
        // do not count.
        Assert.Equal(3, turnedPages);

        void TurnWheelAndAssertPage(float notches, int expectedPage)
        {
            pager.ScrollView.OnWheel(notches);
            Engine.RunFor(1.5f);
            Assert.Equal(expectedPage, pager.CurrentPage);
            AssertPageIsCentered(pager, expectedPage);
        }
    }

    [Theory]
    [InlineData("quickly beyond the first page", FirstPage, 200, 0.1f)]
    [InlineData("slowly beyond the first page", FirstPage, 200, 0.6f)]
    [InlineData("quickly beyond the last page", LastPage, -200, 0.1f)]
    public void ASwipeBeyondTheFirstOrLastPageSpringsBack(string swipe, int page, int distance, float seconds)
    {
        var pager = CreatePager();
        int turnedPages = 0;
        // Springing back to the same page must not be reported as a turned page.
        PagedScroller.PageTurnedByPlayer += () => turnedPages++;
        pager.JumpToPage(page);
        Engine.Drag(new Vector2(500, 1200), new Vector2(500 + distance, 1200), seconds);
        Engine.RunFor(1.5f);
        AssertPageIsCentered(pager, page);
        Assert.True(turnedPages == 0, swipe);
    }

    [Fact]
    public void APageStaysCenteredWhenTheWindowShrinks()
    {
        var pager = CreatePager();
        pager.JumpToPage(MiddlePage);
        // Only the width shrinks, to 80 percent. No scroll is requested afterwards, so the pager
        // has to center its page again by itself.
        pager.Node.Size *= new Vector2(0.8f, 1);
        Engine.RunFor(0.1f);
        AssertPageIsCentered(pager, pager.CurrentPage);
    }

    [Fact]
    public void TabsShareTheHighlightWhileThePagerIsBetweenTheirPages()
    {
        var tabs = CreateView<TabBar>("PagerExample");
        Engine.RunFrames(2);
        // The fraction runs from 0 to 1 over three pages, so the second page is at 0.5 and the
        // third at 1. Halfway between them is 0.75.
        const float BetweenSecondAndThirdPage = (0.5f + 1) / 2;
        // The handler is called directly, so the highlight is tested without moving the pager.
        tabs.OnScrolledFractionChanged(BetweenSecondAndThirdPage);
        Assert.Equal([0, 0.5f, 0.5f], tabs.buttons.Select(tab => tab.title.Alpha));
        // A fully highlighted tab is one and a half times as wide as the others.
        const float RelativeWidthWithHalfHighlight = (1 + 1.5f) / 2;
        // With half the highlight, a tab is 1.25 times as wide as the first tab, which has none.
        var (tabWithoutHighlight, tabWithHalfHighlight) = (tabs.buttons[0].Node, tabs.buttons[1].Node);
        Assert.Equal(RelativeWidthWithHalfHighlight, tabWithHalfHighlight.Size.X / tabWithoutHighlight.Size.X, 0.001f);
    }

    [Fact]
    public void TappingATabShowsItsPageAndMovesTheSelectorToTheTab()
    {
        var tabs = CreateView<TabBar>("PagerExample");
        Engine.RunFrames(2);
        Engine.Tap("ShopTab");
        // A button looks different while the pointer is over it.
        Engine.MovePointerTo(Vector2.One);
        Engine.RunFor(1.5f);
        Assert.Equal(FirstPage, tabs.PagedScroller!.CurrentPage);
        // The rectangles are compared without tolerance, so the selector must have finished moving
        // in position and size.
        Assert.Equal(tabs.buttons[0].Node.WorldRect, tabs.selector.WorldRect);
    }

    [Fact]
    public void APagerRaisesEventsWhenItSelectsAPageAndWhenItArrivesThere()
    {
        var pager = CreatePager();
        List<string> events = [];
        // The handlers are added after the pager has settled, so its start on the middle page is
        // not recorded.
        pager.PageSelected += page => events.Add($"selected {page}");
        pager.ScrollEnded += (page, scroll) => events.Add($"arrived at {page} from {scroll.FromPage}");

        Engine.Drag("px:900,1200", "px:300,1200", 0.6f);
        Engine.RunFor(1.5f);
        // The order matters: the selection is reported before the arrival, and each of them once.
        Assert.Equal([$"selected {LastPage}", $"arrived at {LastPage} from {MiddlePage}"], events);

        events.Clear();
        // There is no page after the last one.
        pager.ShowNextPage();
        // Called without a pause after the request that leads nowhere, which must neither raise an
        // event nor block this one.
        pager.ShowPreviousPage();
        Engine.RunFor(1.5f);
        Assert.Equal([$"selected {MiddlePage}", $"arrived at {MiddlePage} from {LastPage}"], events);
    }

    /// <summary>Tutorials lock a pager to keep the player on its page.</summary>
    [Fact]
    public void ALockedPagerStaysAtItsPage()
    {
        var pager = CreatePager();
        List<int> selectedPages = [];
        pager.PageSelected += selectedPages.Add;
        pager.IsScrollingLocked = true;
        // The middle page has a neighbor on both sides, so only the lock can stop the wheel in
        // either direction.
        foreach (int notches in new[] { 1, -1 })
        {
            pager.ScrollView.OnWheel(notches);
            Engine.RunFor(1.5f);
            Assert.Equal(MiddlePage, pager.CurrentPage);
        }
        // 150 in 0.1 s is faster than the quick drag that turns the page of an unlocked pager.
        Engine.Drag("px:900,1200", "px:750,1200", 0.1f);
        Engine.RunFor(1.5f);
        Assert.Equal(MiddlePage, pager.CurrentPage);
        Assert.Empty(selectedPages);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void JumpingToAnItemCentersItAsFarAsTheListAllows(bool isHorizontal)
    {
        var (list, items) = CreateListWithFiveItems(isHorizontal);
        // The first and the last item cannot reach the center of the list.
        const float DistanceAtEnds = 150;
        // The content is 5000 long and the list 900, so the view can move 2500 - 450 = 2050 from
        // the middle. The outer items lie at 2200, which leaves 150.
        float[] expectedDistances = [-DistanceAtEnds, 0, 0, 0, DistanceAtEnds];
        foreach (var (item, expectedDistance) in items.Zip(expectedDistances))
        {
            list.JumpToNode(item, isHorizontal);
            Engine.RunFrames(2);
            Assert.Equal(expectedDistance, GetItemDistanceFromListCenter(list, item, isHorizontal), 1f);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ScrollingToAnItemCentersItInHalfASecond(bool isHorizontal)
    {
        var (list, items) = CreateListWithFiveItems(isHorizontal);
        // The way leads from the far end to the second item, about 3150 units, so the item is
        // still clearly off center after 0.3 of 0.5 s.
        var (target, lastItem) = (items[1], items[^1]);
        list.JumpToNode(lastItem, isHorizontal);
        Engine.RunFrames(2);
        list.ScrollToNode(target, SpeedOfHalfSecondScroll, isHorizontal).FireAndForget();
        Engine.RunFor(0.3f);
        Assert.True(MathF.Abs(GetItemDistanceFromListCenter(list, target, isHorizontal)) > 50, "The item is still on its way.");
        Engine.RunFor(0.3f);
        Assert.Equal(0, GetItemDistanceFromListCenter(list, target, isHorizontal), 1f);
    }

    /// <summary>
    /// A negative speed makes ScrollToRow jump.
    /// </summary>
    private const float SpeedOfScrollWithoutAnimation = -1;

    /// <summary>
    /// Builds a square list of 900 with five items along one axis and runs two frames, so that
    /// world rectangles can be read afterwards.
    /// </summary>
    private (ScrollView List, List<Node> Items) CreateListWithFiveItems(bool isHorizontal)
    {
        var axis = GetScrollAxis(isHorizontal);
        var list = new Node("List", Canvas) { Size = new(900) }.AddComponent<ScrollView>();
        (list.Horizontal, list.Vertical) = (isHorizontal, !isHorizontal);
        // The content is 900 across and 900 + 4100 = 5000 along the scroll axis.
        var content = new Node("Content", list.Node) { Size = new Vector2(900) + 4100 * axis };
        // The items lie at -2200, -1100, 0, 1100 and 2200. Their spacing exceeds the size of the
        // list, so a centered item is alone in view.
        var items = Enumerable
            .Range(-2, 5)
            .Select(index => new Node($"{index}", content) { Size = new(100), Position = 1100 * index * axis })
            .ToList();
        Engine.RunFrames(2);
        return (list, items);
    }

    /// <summary>
    /// Projects the offset between the centers onto the scroll axis and converts it to screen
    /// units. The sign tells on which side of the center the item lies.
    /// </summary>
    private static float GetItemDistanceFromListCenter(ScrollView list, Node item, bool isHorizontal) =>
        Vector2.Dot(item.WorldRect.Center - list.Node.WorldRect.Center, GetScrollAxis(isHorizontal)) * Screen.ScreenUnitsPerWorldUnit;

    private static Vector2 GetScrollAxis(bool isHorizontal) => isHorizontal ? Vector2.UnitX : Vector2.UnitY;

    /// <summary>
    /// These are also the indices of the pages among the children of the pager's content and of
    /// their tabs.
    /// </summary>
    private const int FirstPage = 0,
        MiddlePage = 1,
        LastPage = 2;

    private PagedScroller CreatePager()
    {
        var pager = CreateView<PagedScroller>("PagerExample");
        Engine.RunFrames(2);
        return pager;
    }

    /// <summary>
    /// Compares only X, as pages lie side by side. The page must be a valid child index.
    /// </summary>
    private static void AssertPageIsCentered(PagedScroller pager, int page) =>
        Assert.Equal(pager.Node.WorldRect.Center.X, pager.ScrollView.Content.Children[page].WorldRect.Center.X, 0.01f);
}
