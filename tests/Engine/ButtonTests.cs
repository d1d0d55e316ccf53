/*
 * Checks a captioned button by counting its clicks and by comparing what is drawn. The constructor
 * builds the button on a new screen and runs frames, so each test starts from a button that is
 * already laid out. Input goes in through Bench, and Look turns the drawn picture into a string
 * that differs as soon as the picture does.
 */
namespace Tests.EngineTests;

public sealed class ButtonTests : EngineTest
{
    private readonly Button _button;
    /// <summary>
    /// One counts this button's own event and the other the static AnyClicked, so a press has to
    /// raise both or neither.
    /// </summary>
    private int _clicks,
        _sounds;

    public ButtonTests()
    {
        _button = Views.Create<Button>("GreenButton", Probe.NewScreen());
        _button.Node.GetComponentInChildren<Label>()!.Text = "Play";
        _button.Clicked += () => _clicks++;
        Button.AnyClicked += _ => _sounds++;
        Bench.RunFrames();
    }

    /// <summary>Its face is grey, and so are its letters' edges; what stands on it is faint.</summary>
    [Fact]
    [NeedsFonts]
    public void OneThatCannotBePressedLooksItAndHasItsOwnLookAgainLater()
    {
        var usual = Look();
        _button.Interactable = false;
        var disabled = Look();
        // A tap and a direct call of Click are both tried, since a disabled button must ignore
        // either.
        Bench.Tap(Middle);
        _button.Click();
        Assert.Equal((0, 0), (_clicks, _sounds));
        Assert.NotEqual(usual, disabled);

        _button.Interactable = true;
        Assert.Equal(usual, Look());
        _button.Interactable = false;
        Assert.Equal(disabled, Look());
        _button.Interactable = true;
        Assert.Equal(usual, Look());
        Bench.Tap(Middle);
        Assert.Equal((1, 1), (_clicks, _sounds));

        // Each part of that look counts for itself.
        Bench.MoveTo(new(1, 1));
        // As in the hover test, the pointer is away for a second, because a shine left on the
        // button would make its look differ from the usual one.
        Bench.RunFor(1);
        _button.SetContentDisabled(isDisabled: true);
        var muted = Look();
        Assert.True(muted != usual && muted != disabled);
        _button.DisabledOutline = null;
        // The call is repeated so that the look is applied again, now without an outline colour.
        _button.SetContentDisabled(isDisabled: true);
        var faint = Look();
        Assert.True(faint != muted && faint != usual);
        _button.SetContentDisabled(isDisabled: false);
        Assert.Equal(usual, Look());
    }

    [Fact]
    public void ItShinesOnlyWhileThePointerRestsOnIt()
    {
        var usual = Look();
        Bench.MoveTo(Middle);
        Bench.RunFor(1);
        Assert.NotEqual(usual, Look());
        Bench.MoveTo(new(1, 1));
        Bench.RunFor(1);
        Assert.Equal(usual, Look());
    }

    [Fact]
    public void ALongCaptionLeavesRoomForAnIcon()
    {
        var caption = _button.Node.GetComponentInChildren<Label>()!;
        var icon = new Node("Icon", _button.Content) { Size = new(90) };
        foreach (var text in new[] { "Play", "Weiterspielen" })
        {
            caption.Text = text;
            // The rectangles are read only after the new text has been laid out.
            Bench.RunFrames(2);
            Assert.False(caption.Node.WorldRect.Overlaps(icon.WorldRect));
            Assert.All([caption.Node, icon], node =>
                Assert.True(_button.Node.WorldRect.Contains(node.WorldRect.Min) && _button.Node.WorldRect.Contains(node.WorldRect.Max))
            );
            Assert.False(caption.IsTooLargeForNode);
        }
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(80, 60, 1)]
    public void APaddingMakesItEasierToHit(float padding, float beside, int clicks)
    {
        _button.Node.HitPadding = padding;
        // Without padding the tap lands 10 beyond the right edge and misses, whatever beside says;
        // with a padding of 80 a tap 60 beyond it still counts.
        Bench.Tap(Middle + new Vector2(_button.Node.Size.X / 2 + (padding > 0 ? beside : 10), 0));
        Assert.Equal(clicks, _clicks);
    }

    private string Look() => Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(Renderer.TakeScreenshot(0.4f)));
}
