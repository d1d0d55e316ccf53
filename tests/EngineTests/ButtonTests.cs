/*
 * Checks that a button obeys its enabled state, shows it, reacts to the pointer and lays out its
 * text and icon, in an engine without a game. The constructor builds one button that covers the
 * screen centre, so a tap at ScreenCenter hits it, and connects two counters that the click tests
 * read. Tests of the look take no reference pictures from disk: they hash screenshots before and
 * after a change and compare the hashes with each other.
 */
namespace Tests.EngineTests;

public sealed class ButtonTests : EngineTestBase
{
    private readonly Button _button;
    private int _clickCount,
        _clickSoundCount;

    public ButtonTests()
    {
        _button = ViewFactory.Create<Button>("GreenButton", ComponentCallRecorder.CreateScreenRoot());
        _button.Node.GetComponentInChildren<Label>()!.Text = "Play";
        _button.Clicked += () => _clickCount++;
        // This event belongs to the class and not to _button, so it is counted apart from Clicked.
        // A click must raise both.
        Button.AnyButtonClicked += _ => _clickSoundCount++;
        Engine.RunFrames();
    }

    [Fact]
    public void ADisabledButtonIgnoresClicksUntilItIsEnabledAgain()
    {
        _button.Interactable = false;
        Engine.Tap(ScreenCenter);
        // Tap goes through the pointer, while Click calls the button directly. Both paths have to
        // respect Interactable, or one of the counters would leave 0.
        _button.Click();
        Assert.Equal(0, _clickCount);
        Assert.Equal(0, _clickSoundCount);

        _button.Interactable = true;
        Engine.Tap(ScreenCenter);
        Assert.Equal(1, _clickCount);
        Assert.Equal(1, _clickSoundCount);
    }

    [FactWithGameFonts]
    public void ADisabledButtonLooksDifferentUntilItIsEnabledAgain()
    {
        var usualLook = GetScreenshotHash();
        _button.Interactable = false;
        var disabledLook = GetScreenshotHash();
        Assert.NotEqual(usualLook, disabledLook);

        _button.Interactable = true;
        Assert.Equal(usualLook, GetScreenshotHash());
        _button.Interactable = false;
        Assert.Equal(disabledLook, GetScreenshotHash());
    }

    /// <summary>The text and icon become paler, and the text gets another outline if the button has one for disabled texts.</summary>
    [FactWithGameFonts]
    public void TheContentOfAButtonCanLookDisabledAlthoughTheButtonIsEnabled()
    {
        var usualLook = GetScreenshotHash();
        _button.Interactable = false;
        var disabledLook = GetScreenshotHash();
        _button.Interactable = true;

        _button.SetContentDimmed(isDimmed: true);
        var lookWithDisabledOutline = GetScreenshotHash();
        _button.DisabledOutline = null;
        // Dimming is applied again after the outline was removed, so that this picture shows
        // dimmed content without the outline for disabled texts.
        _button.SetContentDimmed(isDimmed: true);
        var lookWithUsualOutline = GetScreenshotHash();
        Assert.Distinct([usualLook, disabledLook, lookWithDisabledOutline, lookWithUsualOutline]);

        _button.SetContentDimmed(isDimmed: false);
        Assert.Equal(usualLook, GetScreenshotHash());
    }

    [Fact]
    public void AButtonIsHighlightedOnlyWhileThePointerIsOverIt()
    {
        var usualLook = GetScreenshotHash();
        Engine.MovePointerTo(ScreenCenter);
        // The engine runs on before the picture is taken, so that a gradual change of colour has
        // time to finish. The same holds after the pointer has left.
        Engine.RunFor(1);
        Assert.NotEqual(usualLook, GetScreenshotHash());
        Vector2 cornerOfScreen = new(1, 1);
        Engine.MovePointerTo(cornerOfScreen);
        Engine.RunFor(1);
        Assert.Equal(usualLook, GetScreenshotHash());
    }

    [Theory]
    [InlineData("Play")]
    [InlineData("Weiterspielen")]
    public void TheTextOfAButtonLeavesRoomForItsIcon(string text)
    {
        var caption = _button.Node.GetComponentInChildren<Label>()!;
        var icon = new Node("Icon", _button.Content) { Size = new(90) };
        caption.Text = text;
        // The text and the icon were changed after the constructor ran its frames, so the layout
        // needs new frames before positions are read.
        Engine.RunFrames(2);
        Assert.False(caption.Node.WorldRect.Overlaps(icon.WorldRect));
        Assert.False(caption.IsTooLargeForNode);
        AssertIsInsideButton(caption.Node);
        AssertIsInsideButton(icon);

        void AssertIsInsideButton(Node node)
        {
            Assert.True(_button.Node.WorldRect.Contains(node.WorldRect.Min));
            Assert.True(_button.Node.WorldRect.Contains(node.WorldRect.Max));
        }
    }

    [Theory]
    [InlineData(0, 10, 0)]
    [InlineData(80, 60, 1)]
    public void AClickBesideAButtonCountsOnlyWithinItsPadding(float padding, float distanceFromButton, int expectedClicks)
    {
        _button.Node.HitPadding = padding;
        // Half the width leads from the centre to the right edge, and the distance is added beyond
        // it. With a padding of 80, a tap 60 outside the edge still counts; with 0, a tap 10
        // outside does not.
        Engine.Tap(ScreenCenter + new Vector2(_button.Node.Size.X / 2 + distanceFromButton, 0));
        Assert.Equal(expectedClicks, _clickCount);
    }

    /// <summary>
    /// Equal hashes mean identical screenshot bytes, so even one changed pixel counts as another
    /// look. A failed assertion then prints a short text instead of the whole picture.
    /// </summary>
    private static string GetScreenshotHash() =>
        Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(Renderer.TakeScreenshot(0.4f)));
}
