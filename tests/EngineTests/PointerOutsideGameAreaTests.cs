/*
 * Checks what a pointer in the empty strips around the game area may do: click a popup's
 * background, scroll a wide list and stop hovering a button, but not click a button or a row.
 * Screen positions have their origin at the lower left corner of the game area, so a negative x
 * lies in the left strip. The constructor builds the screen root, the helpers add nodes to it and
 * drive the engine, and each test judges the counts or flags they return. Creation order matters,
 * because a later node lies in front of an earlier one in the same place.
 */
namespace Tests.EngineTests;

/// <summary>A wide window has empty strips beside the game area, in which the pointer works too.</summary>
public sealed class PointerOutsideGameAreaTests : EngineTestBase
{
    private readonly Node _screen;

    /// <summary>
    /// xUnit creates a new instance for each test case, so no nodes are carried over from one
    /// InlineData row to the next.
    /// </summary>
    public PointerOutsideGameAreaTests() => _screen = ComponentCallRecorder.CreateScreenRoot();

    [Theory]
    [InlineData("to the left, at the height of the popup", -900, 1200)]
    [InlineData("to the right, at the height of the popup", 2000, 1200)]
    [InlineData("to the left, above the popup", -900, 2400)]
    [InlineData("below the game area", 500, -300)]
    [InlineData("above the game area", 500, 2500)]
    public void AClickOutsideTheGameAreaReachesThePopupBackgroundButNoButton(string place, float x, float y)
    {
        var backgroundClicks = 0;
        // The background must be created before the popup and its button, so that it lies behind
        // them.
        var popupBackground = CreateButton(Screen.Size);
        popupBackground.Clicked += () => backgroundClicks++;
        var buttonClicks = OpenPopupAndCountButtonClicksAfterTap(x, y);
        Assert.True(buttonClicks == 0, $"A click {place} reaches the button");
        Assert.True(backgroundClicks == 1, $"A click {place} reaches the background {backgroundClicks} times");
    }

    [Theory]
    [InlineData("at the height of the popup", -900, 1200)]
    [InlineData("above the popup", -900, 2400)]
    public void AClickToTheLeftOfTheGameAreaReachesNoButtonEvenWithoutABackground(string place, float x, float y) =>
        Assert.True(OpenPopupAndCountButtonClicksAfterTap(x, y) == 0, place);

    /// <summary>The button is as wide as the screen.</summary>
    private int OpenPopupAndCountButtonClicksAfterTap(float x, float y)
    {
        var buttonClicks = 0;
        _ = new Node("Popup", _screen) { Size = new(900, 1500), BlocksPointer = true };
        // The button is a sibling of the popup and is created after it, so the popup, which blocks
        // the pointer, does not cover it.
        CreateButton(new(Screen.Width, 300)).Clicked += () => buttonClicks++;
        // Buttons ignore clicks right after they have appeared.
        Engine.RunFor(1);
        Engine.Tap(new Vector2(x, y));
        return buttonClicks;
    }

    /// <summary>A list with this margin still counts as one that reaches from edge to edge.</summary>
    private const float MarginOfWideList = 70;

    private void CreatePageCoveringGameArea() => _ = new Node("Page", _screen) { Size = Screen.Size, BlocksPointer = true };

    /// <summary>Returns whether the mouse wheel and a swipe in the left empty strip have scrolled a list in the game area.</summary>
    private (bool ByWheel, bool BySwipe) TryToScrollFromOutsideGameArea(float listWidth)
    {
        var window = new Node("List", _screen) { Size = new(listWidth, 1000) };
        var content = new Node("Content", window) { Size = new(listWidth, 9000) };
        // The recorder is as tall as the content, so a click that wrongly lands in the list is
        // recorded wherever the list has scrolled to.
        var row = ComponentCallRecorder.Create(x: 0, y: 0, size: 9000, parent: content);
        window.AddComponent<Clip>();
        var list = window.AddComponent<ScrollView>();
        var positionOutsideGameArea = new Vector2(-900, ScreenCenter.Y);

        Engine.MovePointerTo(positionOutsideGameArea);
        Pointer.QueueAction(PointerAction.Wheel, new(0, -1));
        Engine.RunFor(0.5f);
        var isScrolledByWheel = list.ScrollOffset.Y > 100;

        // Both the remaining movement and the offset from the wheel must be cleared, or the swipe
        // would seem to have scrolled the list.
        list.StopMovement();
        list.ScrollOffset = default;
        // The swipe starts in the strip but ends inside the game area, 200 units above its center.
        Engine.Drag(positionOutsideGameArea, ScreenCenter + new Vector2(0, 200));
        Engine.RunFor(0.1f);
        var isScrolledBySwipe = list.ScrollOffset.Y != 0;
        // Neither the swipe nor this tap may click the row, even where scrolling from the strip is
        // allowed.
        Engine.Tap(positionOutsideGameArea);
        Assert.Equal(0, row.CountCalls("click"));
        return (isScrolledByWheel, isScrolledBySwipe);
    }

    /// <summary>
    /// The second width leaves 70 units free on each side, so the list is 140 units narrower than
    /// its page.
    /// </summary>
    [Theory]
    [InlineData(Screen.Width)]
    [InlineData(Screen.Width - 2 * MarginOfWideList)]
    public void AListThatFillsMostOfItsPageCanBeScrolledFromOutsideTheGameArea(float listWidth)
    {
        CreatePageCoveringGameArea();
        var (isScrolledByWheel, isScrolledBySwipe) = TryToScrollFromOutsideGameArea(listWidth);
        Assert.True(isScrolledByWheel);
        Assert.True(isScrolledBySwipe);
    }

    [Fact]
    public void ANarrowListCannotBeScrolledFromOutsideTheGameArea()
    {
        CreatePageCoveringGameArea();
        const int WidthOfNarrowList = 700;
        var (isScrolledByWheel, isScrolledBySwipe) = TryToScrollFromOutsideGameArea(WidthOfNarrowList);
        Assert.False(isScrolledByWheel);
        Assert.False(isScrolledBySwipe);
    }

    /// <summary>For example, the row of customers above a board.</summary>
    [Fact]
    public void OnlyAListOnAFullScreenPageCanBeScrolledFromOutsideTheGameArea()
    {
        // The list is as wide as in the successful case above. What differs is that no page
        // covering the game area was created.
        var (isScrolledByWheel, isScrolledBySwipe) = TryToScrollFromOutsideGameArea(Screen.Width);
        Assert.False(isScrolledByWheel);
        Assert.False(isScrolledBySwipe);
    }

    /// <summary>A hovered button is highlighted. The highlight must disappear when the pointer leaves the game area.</summary>
    [Fact]
    public void AButtonIsNotHoveredByAPointerOutsideTheGameArea()
    {
        Vector2 farOutsideGameArea = new(-900, 1200),
            justOutsideGameArea = -Vector2.One;
        var button = CreateButton(Screen.Size);
        AssertButtonIsHoveredUntilPointerMovesTo(farOutsideGameArea);
        AssertButtonIsHoveredUntilPointerMovesTo(justOutsideGameArea);

        void AssertButtonIsHoveredUntilPointerMovesTo(Vector2 position)
        {
            // Returning to the center first proves that the button is hovered, so the null
            // afterwards results from the move.
            Engine.MovePointerTo(ScreenCenter);
            Assert.Equal(button.Node, Pointer.HoveredNode);
            Engine.MovePointerTo(position);
            Assert.Null(Pointer.HoveredNode);
        }
    }

    private Button CreateButton(Vector2 size) => new Node("Button", _screen) { Size = size }.AddComponent<Button>();
}
