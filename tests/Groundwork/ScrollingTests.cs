namespace Tests.GroundworkTests;

public class ScrollTests : UiBench
{
    [Fact]
    public void A_thousand_rows_are_shown_by_a_handful_of_cells()
    {
        var list = Create<BaseRecyclingController>("ListExample");
        bool arrived = false;
        list.Scroller.AnimateScrollToRow(700, 2, () => arrived = true).FireAndForget();
        Bench.RunFor(0.45f);
        Assert.False(arrived);
        Bench.RunFor(0.1f);

        Assert.True(arrived);
        var cell = list.FindCell(700)!;
        Assert.Equal("Row 701", cell.GetComponentInChildren<Label>()!.Text);
        Assert.Equal(list.Node.WorldRect.Max.Y, cell.WorldRect.Max.Y, 0.1f);
        Assert.Null(list.FindCell(0));
        Assert.InRange(list.content.ChildCount, 6, 12);
        // Filled anew, it begins at the top.
        list.Initialize([.. Enumerable.Range(0, 1000).Select(row => list.FindRowModel(row)!)]);
        Assert.Equal("Row 1", list.FindCell(0)!.GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void A_resting_list_allocates_nothing()
    {
        Create<BaseRecyclingController>("ListExample").Scroller.ScrollToRow(700, -1, isCenter: false);
        Bench.RunFrames(20);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Bench.RunFrames(100);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void A_sideways_list_glides_along_its_own_axis()
    {
        var list = Create<BaseRecyclingController>("ListExample");
        (list.ScrollView.Horizontal, list.ScrollView.Vertical) = (true, false);
        list.ReloadFromFirstRow();
        list.Scroller.AnimateScrollToRow(40, 4, isCenter: true).FireAndForget();
        Bench.RunFor(0.3f);
        Assert.Equal(0, Vector2.Distance(list.Node.WorldRect.Center, list.FindCell(40)!.WorldRect.Center), 0.02f);
    }

    [Theory]
    [InlineData(-150, 0, 0.15f, 2)]
    [InlineData(150, 0, 0.15f, 0)]
    [InlineData(-150, 0, 0.6f, 1)]
    [InlineData(-600, 0, 0.6f, 2)]
    [InlineData(-60, 400, 0.15f, 1)]
    public void A_drag_on_a_list_inside_a_pager_turns_the_page_only_when_it_goes_across(float x, float y, float seconds, int page)
    {
        var pager = Create<ScrollSnapBehaviour>("PagerExample");
        var list = Canvas.GetComponentInChildren<BaseRecyclingController>()!;
        Bench.RunFrames(2);
        Bench.Drag(new Vector2(800, 1200), new Vector2(800 + x, 1200 + y), seconds);
        Bench.RunFor(1.5f);

        Assert.Equal(page, pager.CurrentPage);
        Assert.Equal(pager.Node.WorldRect.Center.X, pager.ScrollView.Content.Children[page].WorldRect.Center.X, 0.01f);
        Assert.Equal(y > 0, list.GetFirstVisibleRow() > 0);
    }

    [Fact]
    public void A_notch_of_the_wheel_turns_a_page_and_the_pager_always_rests_on_one()
    {
        var pager = Create<ScrollSnapBehaviour>("PagerExample");
        int turns = 0;
        ScrollSnapBehaviour.PageTurnedByPlayer += () => turns++;
        Bench.RunFrames(2);
        pager.JumpToPage(0);
        foreach (var (notches, page) in new[] { (-1f, 1), (-0.4f, 1), (-0.6f, 2), (-1, 2), (1, 1) })
        {
            pager.ScrollView.OnWheel(notches);
            Bench.RunFor(1.5f);
            Assert.Equal(page, pager.CurrentPage);
            AssertInTheMiddle(page);
        }
        // A lesson keeps it where it is.
        pager.IsLocked = true;
        pager.ScrollView.OnWheel(-1);
        Bench.RunFor(1.5f);
        Assert.Equal(1, pager.CurrentPage);
        pager.IsLocked = false;
        // A swipe beyond the first or last page springs back, however quick, and the page stays in the middle of a window that shrinks.
        foreach (var (page, way, seconds) in new[] { (0, 200, 0.1f), (0, 200, 0.6f), (2, -200, 0.1f) })
        {
            pager.JumpToPage(page);
            Bench.Drag(new Vector2(500, 1200), new Vector2(500 + way, 1200), seconds);
            Bench.RunFor(1.5f);
            AssertInTheMiddle(page);
        }
        Assert.Equal(3, turns);
        pager.JumpToPage(1);
        pager.Node.Size *= new Vector2(0.8f, 1);
        Bench.RunFor(0.1f);
        AssertInTheMiddle(pager.CurrentPage);

        void AssertInTheMiddle(int page) =>
            Assert.Equal(pager.Node.WorldRect.Center.X, pager.ScrollView.Content.Children[page].WorldRect.Center.X, 0.01f);
    }

    [Fact]
    public void Tabs_share_the_selected_look_while_the_pager_is_between_their_pages()
    {
        var tabs = Create<TabBar>("PagerExample");
        Bench.RunFrames(2);
        tabs.OnScrolled(0.75f);
        Assert.Equal([0, 0.5f, 0.5f], tabs.buttons.Select(tab => tab.title.Alpha));
        Assert.Equal(1.25f, tabs.buttons[1].Node.Size.X / tabs.buttons[0].Node.Size.X, 0.001f);

        Bench.Tap("ShopTab");
        Bench.MoveTo(Vector2.One);
        Bench.RunFor(1.5f);
        Assert.Equal(0, tabs.scrollSnapRect!.CurrentPage);
        Assert.Equal(tabs.buttons[0].Node.WorldRect, tabs.selector.WorldRect);
    }

    /// <summary>The tabs, the pages and the sounds go by it.</summary>
    [Fact]
    public void A_pager_tells_where_it_goes_and_when_it_has_come_there()
    {
        var pager = Create<ScrollSnapBehaviour>("PagerExample");
        Bench.RunFrames(2);
        List<string> told = [];
        pager.PageSelected += page => told.Add($"to {page}");
        pager.ScrollEnded += (page, way) => told.Add($"at {page} from {way.From}");

        Bench.Drag("px:900,1200", "px:300,1200", 0.6f);
        Bench.RunFor(1.5f);
        pager.ShowNextPage();
        pager.ShowPreviousPage();
        Bench.RunFor(1.5f);
        Assert.Equal(["to 2", "at 2 from 1", "to 1", "at 1 from 2"], told);

        pager.IsLocked = true;
        pager.ScrollView.OnWheel(1);
        Bench.Drag("px:900,1200", "px:750,1200", 0.1f);
        Bench.RunFor(1.5f);
        Assert.Equal((1, 4), (pager.CurrentPage, told.Count));
    }

    /// <summary>Or as near to it as the ends of the list allow.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_is_looked_for_comes_to_the_middle_of_its_list(bool isSideways)
    {
        var way = isSideways ? Vector2.UnitX : Vector2.UnitY;
        var list = new Node("List", Canvas) { Size = new(900) }.AddComponent<ScrollView>();
        (list.Horizontal, list.Vertical) = (isSideways, !isSideways);
        var content = new Node("Content", list.Node) { Size = new Vector2(900) + 4100 * way };
        var items = Enumerable
            .Range(-2, 5)
            .Select(place => new Node($"{place}", content) { Size = new(100), Position = 1100 * place * way })
            .ToList();
        Bench.RunFrames(2);
        foreach (var (item, distance) in items.Zip([-150f, 0, 0, 0, 150]))
        {
            list.JumpToItem(item, isSideways);
            Bench.RunFrames(2);
            Assert.Equal(distance, Distance(item), 1f);
        }

        list.ScrollToItem(items[1], speed: 2, isSideways).FireAndForget();
        Bench.RunFor(0.3f);
        Assert.True(MathF.Abs(Distance(items[1])) > 50);
        Bench.RunFor(0.3f);
        Assert.Equal(0, Distance(items[1]), 1f);

        float Distance(Node item) => Vector2.Dot(item.WorldRect.Center - list.Node.WorldRect.Center, way) * Screen.UnitsPerWorldUnit;
    }
}
