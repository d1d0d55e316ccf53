namespace Tests.EngineTests;

/// <summary>A window that fills the screen shows much beside the surface, and whoever rests the pointer there wants to go on, too.</summary>
public sealed class BesideTests : EngineTest
{
    private readonly Node _screen;

    public BesideTests() => _screen = Probe.NewScreen();

    /// <summary>Out there lies what covers everything, whatever stands before it at that height. On a board nothing does.</summary>
    [Theory]
    [InlineData(-900, 1200, true, 1)]
    [InlineData(2000, 1200, true, 1)]
    [InlineData(-900, 2400, true, 1)]
    [InlineData(500, -300, true, 1)]
    [InlineData(500, 2500, true, 1)]
    [InlineData(-900, 1200, false, 0)]
    [InlineData(-900, 2400, false, 0)]
    public void AClickThereMeansTheDimAndNoButtonBeforeIt(float x, float y, bool hasDim, int clicks)
    {
        var (dimmed, pressed) = (0, 0);
        if (hasDim)
            NewButton(Screen.Size).Clicked += () => dimmed++;
        _ = new Node("Card", _screen) { Size = new(900, 1500), BlocksPointer = true };
        NewButton(new(Screen.Width, 300)).Clicked += () => pressed++;
        // What has just come takes no click yet.
        Bench.RunFor(1);
        Bench.Tap(new Vector2(x, y));
        Assert.Equal((clicks, 0), (dimmed, pressed));
    }

    /// <summary>The list of a page that takes the place of the screen, but not the customers above a board.</summary>
    [Theory]
    [InlineData(1125, true, true)]
    [InlineData(985, true, true)]
    [InlineData(700, true, false)]
    [InlineData(1125, false, false)]
    public void AListFromEdgeToEdgeMovesByWheelAndSwipe(float width, bool hasPage, bool moves)
    {
        if (hasPage)
            _ = new Node("Page", _screen) { Size = Screen.Size, BlocksPointer = true };
        var window = new Node("List", _screen) { Size = new(width, 1000) };
        var content = new Node("Content", window) { Size = new(width, 9000) };
        var row = Probe.At(0, 0, 9000, content);
        window.AddComponent<Clip>();
        var list = window.AddComponent<ScrollView>();
        var beside = new Vector2(-900, Middle.Y);

        Bench.MoveTo(beside);
        Pointer.QueueAction(PointerAction.Wheel, new(0, -1));
        Bench.RunFor(0.5f);
        Assert.Equal(moves, list.Offset.Y > 100);

        list.StopMovement();
        list.Offset = default;
        Bench.Drag(beside, Middle + new Vector2(0, 200));
        Bench.RunFor(0.1f);
        Assert.Equal(moves, list.Offset.Y != 0);
        Bench.Tap(beside);
        Assert.Equal(0, row.Count("click"));
    }

    /// <summary>It would stay swollen when the pointer has left the window.</summary>
    [Fact]
    public void NothingRisesToAPointerThatIsBesideIt()
    {
        var button = NewButton(Screen.Size);
        foreach (
            var (place, isHovered) in new[] { (Middle, true), (new Vector2(-900, 1200), false), (Middle, true), (-Vector2.One, false) }
        )
        {
            Bench.MoveTo(place);
            Assert.Equal(isHovered ? button.Node : null, Pointer.HoveredNode);
        }
    }

    private Button NewButton(Vector2 size) => new Node("Button", _screen) { Size = size }.AddComponent<Button>();
}
