/*
 * Checks scrolling and jumping to an item, both in recycling lists made from the
 * RecyclingListExample view and in plain scroll views with five nodes. Animated scrolls are
 * started without waiting for them; the test then advances the engine time itself and looks at
 * where the item has arrived. The duration of a scroll in seconds is 1 divided by its speed, so a
 * speed of 2 takes 0.5 seconds and a speed of 4 takes 0.25. The tests for both directions share
 * their numbers, because CreateListWithFiveItems builds the same layout along either axis.
 */
namespace Tests.EngineTests;

/// <summary>Tests scrolling to an item, and lists that have cells only for the visible rows.</summary>
public class ScrollingTests : UiTestBase
{
    /// <summary>
    /// The classes have to be registered before a test calls CreateView, so this happens in the
    /// constructor.
    /// </summary>
    public ScrollingTests() => ViewFactory.RegisterClassesForViews(typeof(RecyclingListExample).Assembly);

    [Fact]
    public void AListScrollsToARowInHalfASecond()
    {
        var list = CreateView<RecyclingList>("RecyclingListExample");
        bool hasArrived = false;
        list.Scroller.AnimateScrollToRow(RowIndexFarFromStart, SpeedOfHalfSecondScroll, () => hasArrived = true).FireAndForget();
        // The checks at 0.45 and 0.55 seconds enclose the expected arrival at 0.5 seconds, with
        // room for the length of a frame.
        Engine.RunFor(0.45f);
        Assert.False(hasArrived);
        Engine.RunFor(0.1f);
        Assert.True(hasArrived);
        var cell = list.FindRowCell(RowIndexFarFromStart)!;
        // Row indices start at 0 and the texts at 1, so the row with index 700 shows "Row 701".
        Assert.Equal($"Row {RowIndexFarFromStart + 1}", cell.GetComponentInChildren<Label>()!.Text);
        // Without centering, the row stops with its upper edge at the upper edge of the list.
        Assert.Equal(list.Node.WorldRect.Max.Y, cell.WorldRect.Max.Y, 0.1f);
    }

    [Fact]
    public void AListHasCellsOnlyForTheVisibleRows()
    {
        var list = CreateView<RecyclingList>("RecyclingListExample");
        list.Scroller.AnimateScrollToRow(RowIndexFarFromStart, SpeedOfHalfSecondScroll).FireAndForget();
        Engine.RunFor(0.55f);
        Assert.Null(list.FindRowCell(0));
        // With 6 visible rows, the content may have 6 to 12 children, far fewer than the more than
        // 700 rows of the list.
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
        // The cell of the first row has to be gone, or finding it after the list is filled again
        // would prove nothing.
        Assert.Null(list.FindRowCell(0));
        var sameRows = Enumerable.Range(0, 1000).Select(row => list.FindRow(row)!);
        // The spread reads all 1000 rows into a new collection before Initialize is called, so the
        // lazy query never reads from a list that is being refilled. No frame runs before the
        // check, so Initialize itself has to create the cell of the first row.
        list.Initialize([.. sameRows]);
        Assert.Equal("Row 1", list.FindRowCell(0)!.GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void AListThatDoesNotMoveAllocatesNoMemory()
    {
        CreateView<RecyclingList>("RecyclingListExample")
            .Scroller.ScrollToRow(RowIndexFarFromStart, SpeedOfScrollWithoutAnimation, centersRow: false);
        // These frames let the list finish its jump and create its cells, which may allocate
        // memory. Only the 100 frames after them are measured.
        Engine.RunFrames(20);
        // This counter covers only the current thread, so tests that run on other threads don't
        // disturb it.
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
        // The view was created before its direction changed, so its cells have to be laid out
        // again along the new axis.
        list.ReloadAndJumpToStart();
        const int Item = 40;
        const float SpeedOfQuarterSecondScroll = 4;
        list.Scroller.AnimateScrollToRow(Item, SpeedOfQuarterSecondScroll, centersRow: true).FireAndForget();
        Engine.RunFor(0.3f);
        // The distance is in world units and covers both axes, so the item must not be shifted
        // vertically either.
        Assert.Equal(0, Vector2.Distance(list.Node.WorldRect.Center, list.FindRowCell(Item)!.WorldRect.Center), 0.02f);
    }

    private const int RowIndexFarFromStart = 700;

    /// <summary>At this speed, each scroll takes half a second, whatever its length.</summary>
    private const float SpeedOfHalfSecondScroll = 2;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void JumpingToAnItemCentersItAsFarAsTheListAllows(bool isHorizontal)
    {
        var (list, items) = CreateListWithFiveItems(isHorizontal);
        // The first and the last item cannot reach the center of the list.
        const float DistanceAtEnds = 150;
        // The content is 5000 long and the list 900, so the list can move 2050 to either side of
        // the middle. The outer items are 2200 away from the middle, which leaves 2200 - 2050 =
        // 150.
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
        var (target, lastItem) = (items[1], items[^1]);
        // Starting at the far end gives the scroll a long way: from 2050 on one side of the middle
        // to 1100 on the other, 3150 units in all.
        list.JumpToNode(lastItem, isHorizontal);
        Engine.RunFrames(2);
        list.ScrollToNode(target, SpeedOfHalfSecondScroll, isHorizontal).FireAndForget();
        Engine.RunFor(0.3f);
        Assert.True(MathF.Abs(GetItemDistanceFromListCenter(list, target, isHorizontal)) > 50, "The item is still on its way.");
        Engine.RunFor(0.3f);
        Assert.Equal(0, GetItemDistanceFromListCenter(list, target, isHorizontal), 1f);
    }

    /// <summary>
    /// A negative speed makes the list jump to the row, so the tests only wait some frames for its
    /// cells.
    /// </summary>
    private const float SpeedOfScrollWithoutAnimation = -1;

    /// <summary>
    /// The items lie at -2200, -1100, 0, 1100 and 2200 along the scroll axis, in this order. List,
    /// items and content are equally large across both directions, which lets a test use the same
    /// numbers for each.
    /// </summary>
    private (ScrollView List, List<Node> Items) CreateListWithFiveItems(bool isHorizontal)
    {
        var axis = GetScrollAxis(isHorizontal);
        var list = new Node("List", Canvas) { Size = new(900) }.AddComponent<ScrollView>();
        (list.Horizontal, list.Vertical) = (isHorizontal, !isHorizontal);
        var content = new Node("Content", list.Node) { Size = new Vector2(900) + 4100 * axis };
        var items = Enumerable
            .Range(-2, 5)
            .Select(index => new Node($"{index}", content) { Size = new(100), Position = 1100 * index * axis })
            .ToList();
        Engine.RunFrames(2);
        return (list, items);
    }

    /// <summary>
    /// The dot product keeps only the part along the scroll axis, positive to the right or upward.
    /// The factor turns world units into the units of the node sizes, so that results can be
    /// compared with numbers such as 150.
    /// </summary>
    private static float GetItemDistanceFromListCenter(ScrollView list, Node item, bool isHorizontal) =>
        Vector2.Dot(item.WorldRect.Center - list.Node.WorldRect.Center, GetScrollAxis(isHorizontal)) * Screen.ScreenUnitsPerWorldUnit;

    private static Vector2 GetScrollAxis(bool isHorizontal) => isHorizontal ? Vector2.UnitX : Vector2.UnitY;
}
