namespace Tests.EngineTests;

/// <summary>
/// The game is drawn on a surface in portrait format. A wide window shows empty strips beside it, in which the pointer works too.
/// </summary>
public sealed class PointerBesideGameSurfaceTests : EngineTestBase
{
    private readonly Node _screen;

    public PointerBesideGameSurfaceTests() => _screen = CallRecorder.CreateScreen();

    /// <summary>The dark background of a popup covers the whole surface, and a click on it closes the popup.</summary>
    [Theory]
    // To the left and to the right of the surface, at the height of the popup and above it.
    [InlineData(-900, 1200)]
    [InlineData(2000, 1200)]
    [InlineData(-900, 2400)]
    // Below and above the surface.
    [InlineData(500, -300)]
    [InlineData(500, 2500)]
    public void AClickBesideTheGameSurfaceReachesThePopupBackgroundButNoButton(float x, float y)
    {
        var backgroundClicks = 0;
        CreateButton(Screen.Size).Clicked += () => backgroundClicks++;
        Assert.Equal(0, CountButtonClicksAfterTap(x, y));
        Assert.Equal(1, backgroundClicks);
    }

    [Theory]
    [InlineData(-900, 1200)]
    [InlineData(-900, 2400)]
    public void AClickBesideTheGameSurfaceReachesNoButtonEvenWithoutABackground(float x, float y) =>
        Assert.Equal(0, CountButtonClicksAfterTap(x, y));

    /// <summary>Creates a popup with a button that is as wide as the screen, taps at a position and counts the clicks of the button.</summary>
    private int CountButtonClicksAfterTap(float x, float y)
    {
        var buttonClicks = 0;
        _ = new Node("Popup", _screen) { Size = new(900, 1500), BlocksPointer = true };
        CreateButton(new(Screen.Width, 300)).Clicked += () => buttonClicks++;
        // Buttons take no clicks right after they have appeared.
        Engine.RunFor(1);
        Engine.Tap(new Vector2(x, y));
        return buttonClicks;
    }

    private void CreatePage() => _ = new Node("Page", _screen) { Size = Screen.Size, BlocksPointer = true };

    /// <summary>
    /// Uses the wheel and then a swipe to the left of the surface, and returns which of them has scrolled a list on it. A tap there must not
    /// click a row of the list.
    /// </summary>
    private (bool ByWheel, bool BySwipe) ScrollBesideGameSurface(float listWidth)
    {
        var window = new Node("List", _screen) { Size = new(listWidth, 1000) };
        var content = new Node("Content", window) { Size = new(listWidth, 9000) };
        var row = CallRecorder.Create(0, 0, 9000, content);
        window.AddComponent<Clip>();
        var list = window.AddComponent<ScrollView>();
        var beside = new Vector2(-900, ScreenCenter.Y);

        Engine.MovePointerTo(beside);
        Pointer.QueueAction(PointerAction.Wheel, new(0, -1));
        Engine.RunFor(0.5f);
        var isScrolledByWheel = list.ScrollOffset.Y > 100;

        list.StopMovement();
        list.ScrollOffset = default;
        Engine.Drag(beside, ScreenCenter + new Vector2(0, 200));
        Engine.RunFor(0.1f);
        var isScrolledBySwipe = list.ScrollOffset.Y != 0;
        Engine.Tap(beside);
        Assert.Equal(0, row.CountCalls("click"));
        return (isScrolledByWheel, isScrolledBySwipe);
    }

    [Theory]
    [InlineData(Screen.Width)]
    [InlineData(Screen.Width - 140)]
    public void AListThatIsAlmostAsWideAsItsPageCanBeScrolledBesideTheGameSurface(float listWidth)
    {
        CreatePage();
        Assert.Equal((true, true), ScrollBesideGameSurface(listWidth));
    }

    [Fact]
    public void ANarrowListCannotBeScrolledBesideTheGameSurface()
    {
        CreatePage();
        Assert.Equal((false, false), ScrollBesideGameSurface(listWidth: 700));
    }

    /// <summary>For example, the row of customers above a board.</summary>
    [Fact]
    public void AListWithoutAFullSizePageCannotBeScrolledBesideTheGameSurface() =>
        Assert.Equal((false, false), ScrollBesideGameSurface(Screen.Width));

    /// <summary>Otherwise the button would stay highlighted after the pointer has left the window.</summary>
    [Fact]
    public void AButtonIsNotHoveredByAPointerBesideTheGameSurface()
    {
        var button = CreateButton(Screen.Size);
        Engine.MovePointerTo(ScreenCenter);
        Assert.Equal(button.Node, Pointer.HoveredNode);
        Engine.MovePointerTo(new(-900, 1200));
        Assert.Null(Pointer.HoveredNode);

        Engine.MovePointerTo(ScreenCenter);
        Assert.Equal(button.Node, Pointer.HoveredNode);
        Engine.MovePointerTo(-Vector2.One);
        Assert.Null(Pointer.HoveredNode);
    }

    private Button CreateButton(Vector2 size) => new Node("Button", _screen) { Size = size }.AddComponent<Button>();
}
