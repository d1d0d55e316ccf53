/*
 * Drives a three-page pager and its tab bar with simulated drags, taps and wheel turns. Each test
 * creates the view, sends input, lets simulated time pass until the scrolling has come to rest,
 * and then checks the page index, the raised events or the positions on the screen. A new pager
 * shows the middle page, so tests that start elsewhere jump there first.
 */
namespace Tests.GroundworkTests;

/// <summary>Tests pagers, which stop at a page, and their tabs.</summary>
public class PagerTests : UiTestBase
{
    public PagerTests() => HeadlessGame.RegisterViewClasses();

    /// <summary>Each drag starts on the second of three pages.</summary>
    [Theory]
    [InlineData("a quick drag to the left", -150, 0.15f, LastPage)]
    [InlineData("a quick drag to the right", 150, 0.15f, FirstPage)]
    [InlineData("a slow and short drag", -150, 0.6f, MiddlePage)]
    [InlineData("a slow and long drag", -600, 0.6f, LastPage)]
    public void AQuickOrLongHorizontalDragOfAListInsideAPagerChangesThePage(string drag, float x, float seconds, int expectedPage)
    {
        // The vertical distance is 0. A negative x drags the content to the left and so leads to
        // the next page. 150 units turn the page within 0.15 seconds but not within 0.6, whereas
        // 600 units do so even in 0.6 seconds.
        var (page, hasListScrolled) = DragListInsidePager(new Vector2(x, 0), seconds);
        Assert.True(expectedPage == page, $"{drag} leads to page {page}");
        Assert.False(hasListScrolled);
    }

    [Fact]
    public void AMostlyVerticalDragOfAListInsideAPagerScrollsTheListAndKeepsThePage()
    {
        // The vertical part of 400 outweighs the horizontal 60, so the list gets the drag. Its
        // duration is that of the quick drags that turn the page when they are horizontal.
        var (page, hasListScrolled) = DragListInsidePager(new Vector2(-60, 400), seconds: 0.15f);
        Assert.Equal(MiddlePage, page);
        Assert.True(hasListScrolled);
    }

    private (int Page, bool HasListScrolled) DragListInsidePager(Vector2 distance, float seconds)
    {
        var pager = CreatePager();
        var list = Canvas.GetComponentInChildren<RecyclingList>()!;
        var start = new Vector2(800, 1200);
        Engine.Drag(start, start + distance, seconds);
        // Gives the pager time to finish its movement. The check of the centered page would fail
        // during the animation.
        Engine.RunFor(1.5f);
        AssertPageIsCentered(pager, pager.CurrentPage);
        // The list counts as scrolled once its first row has left the visible area.
        return (pager.CurrentPage, list.GetFirstVisibleRowIndex() > 0);
    }

    [Fact]
    public void TheMouseWheelTurnsOnePagePerNotchAndStopsAtTheLastPage()
    {
        var pager = CreatePager();
        int turnedPages = 0;
        PagedScroller.PageTurnedByPlayer += () => turnedPages++;
        pager.JumpToPage(FirstPage);
        TurnWheelAndAssertPage(notches: -1, expectedPage: MiddlePage);
        // Touchpads send fractions of a notch.
        TurnWheelAndAssertPage(notches: -0.4f, expectedPage: MiddlePage);
        // Adds up with the -0.4 before it to a whole notch, so the pager must remember fractions
        // between wheel events, even with 1.5 seconds between them.
        TurnWheelAndAssertPage(notches: -0.6f, expectedPage: LastPage);
        TurnWheelAndAssertPage(notches: -1, expectedPage: LastPage);
        TurnWheelAndAssertPage(notches: 1, expectedPage: MiddlePage);
        // The turns are first to middle, middle to last and last to middle. The jump at the start,
        // the incomplete notch and the attempt to pass the last page do not count.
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
        PagedScroller.PageTurnedByPlayer += () => turnedPages++;
        pager.JumpToPage(page);
        // A positive distance drags to the right, towards the page before the first. A negative
        // one drags towards the page after the last.
        Engine.Drag(new Vector2(500, 1200), new Vector2(500 + distance, 1200), seconds);
        Engine.RunFor(1.5f);
        AssertPageIsCentered(pager, page);
        // Springing back to the same page must not be reported as a page turned by the player.
        Assert.True(turnedPages == 0, swipe);
    }

    [Fact]
    public void APageStaysCenteredWhenTheWindowShrinks()
    {
        var pager = CreatePager();
        pager.JumpToPage(MiddlePage);
        // Reduces the width to 80 percent. The scroll offset that centered the page before no
        // longer fits, so the pager has to adapt it without any input.
        pager.Node.Size *= new Vector2(0.8f, 1);
        Engine.RunFor(0.1f);
        AssertPageIsCentered(pager, pager.CurrentPage);
    }

    [Fact]
    public void TabsShareTheHighlightWhileThePagerIsBetweenTheirPages()
    {
        var tabs = CreateView<TabBar>("PagerExample");
        Engine.RunFrames(2);
        // Three pages lie at the scroll fractions 0, 0.5 and 1, so halfway between the second and
        // the third is 0.75.
        const float BetweenSecondAndThirdPage = (0.5f + 1) / 2;
        tabs.OnScrolledFractionChanged(BetweenSecondAndThirdPage);
        Assert.Equal([0, 0.5f, 0.5f], tabs.buttons.Select(tab => tab.title.Alpha));
        // A fully highlighted tab is one and a half times as wide as the others.
        const float RelativeWidthWithHalfHighlight = (1 + 1.5f) / 2;
        var (tabWithoutHighlight, tabWithHalfHighlight) = (tabs.buttons[0].Node, tabs.buttons[1].Node);
        // With half the highlight, a tab is (1 + 1.5) / 2 = 1.25 times as wide as one without.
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
        // The selector must cover the tab exactly, in position and size.
        Assert.Equal(tabs.buttons[0].Node.WorldRect, tabs.selector.WorldRect);
    }

    [Fact]
    public void APagerRaisesEventsWhenItSelectsAPageAndWhenItArrivesThere()
    {
        var pager = CreatePager();
        List<string> events = [];
        pager.PageSelected += page => events.Add($"selected {page}");
        pager.ScrollEnded += (page, scroll) => events.Add($"arrived at {page} from {scroll.FromPage}");

        // Drags 600 pixels to the left, which is far enough to turn the page even at this low
        // speed.
        Engine.Drag("px:900,1200", "px:300,1200", 0.6f);
        Engine.RunFor(1.5f);
        // The page is selected before the pager arrives there, and the second event still knows
        // the page where the movement began.
        Assert.Equal([$"selected {LastPage}", $"arrived at {LastPage} from {MiddlePage}"], events);

        events.Clear();
        // There is no page after the last one.
        pager.ShowNextPage();
        // This call alone may cause events. The one before it, on the last page, must not raise
        // any.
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
        // Tries both directions, because the middle page has a neighbour on either side.
        foreach (int notches in new[] { 1, -1 })
        {
            pager.ScrollView.OnWheel(notches);
            Engine.RunFor(1.5f);
            Assert.Equal(MiddlePage, pager.CurrentPage);
        }
        // An unlocked pager would turn the page, since 150 units in 0.15 seconds are already
        // enough.
        Engine.Drag("px:900,1200", "px:750,1200", 0.1f);
        Engine.RunFor(1.5f);
        Assert.Equal(MiddlePage, pager.CurrentPage);
        Assert.Empty(selectedPages);
    }

    /// <summary>
    /// Page indices start at 0 and match the order of the children of the scroll content.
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
    /// Compares the horizontal centers in world coordinates, so the check holds whatever the size
    /// of the pager.
    /// </summary>
    private static void AssertPageIsCentered(PagedScroller pager, int page) =>
        Assert.Equal(pager.Node.WorldRect.Center.X, pager.ScrollView.Content.Children[page].WorldRect.Center.X, 0.01f);
}
