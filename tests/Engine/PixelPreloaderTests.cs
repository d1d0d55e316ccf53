using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>A popup starts its opening animation only when its sprites have been rendered to pixels.</summary>
public sealed class PixelPreloaderTests : IDisposable
{
    // This window has twice the resolution of other tests, so no sprites have been rendered for it yet.
    private static readonly SKSizeI WindowSize = new(870, 1884);

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public PixelPreloaderTests()
    {
        // Remove the pixels that other tests have rendered.
        Sprite.FreeCachedPixels(_ => true);
        var renderer = new IncrementalRenderer();
        PixelPreloader.IsGameWindowOpen = true;
        _game.FrameCompleted += () =>
        {
            renderer.DetectChanges(WindowSize, SKRect.Create(WindowSize));
            // Wait for the other threads, so that the result does not depend on their speed.
            SpinWait.SpinUntil(() => !Sprite.HasRunningRasterJobs);
        };
        // Wait until all sprites of the screen itself are rendered.
        for (var cachedBytes = 0L; cachedBytes != Sprite.TotalCachedBytes; _game.RunFor(0.5f))
            cachedBytes = Sprite.TotalCachedBytes;
    }

    public void Dispose()
    {
        PixelPreloader.IsGameWindowOpen = false;
        _game.Dispose();
    }

    [Fact]
    public void APopupStartsItsAnimationWithAllSpritesRendered()
    {
        var popup = OpenCalendarPopup();
        // The pixels of each rendered sprite are cached, so the cache grows only while sprites are rendered.
        var bytesBeforeAnimation = Sprite.TotalCachedBytes;
        _game.RunUntil(() => popup.Node.Scale.X > 0);
        // The popup grows from a scale of 0, and is still smaller than usual.
        const float MaxScaleAtStart = 0.9f;
        Assert.InRange(popup.Node.Scale.X, 0, MaxScaleAtStart);
        var bytesAtStart = Sprite.TotalCachedBytes;
        Assert.True(bytesAtStart > bytesBeforeAnimation);
        _game.RunUntil(() => !popup.IsOpening);
        Assert.Equal(bytesAtStart, Sprite.TotalCachedBytes);
    }

    [Fact]
    public void APopupThatIsClosedBeforeItsAnimationUnblocksTheInput()
    {
        var popup = OpenCalendarPopup();
        popup.Close();
        _game.RunFor(1);
        Assert.True(_game.AcceptsInput);
    }

    /// <summary>For example, the picture of a room must be rendered in a higher resolution when the camera zooms in.</summary>
    [Fact]
    public void ALargeSpriteStaysVisibleUntilItIsRenderedInAHigherResolution()
    {
        _game.RunFrames();
        var room = Sprite.Get("room");
        AssertImageIsReplacedWhenCameraZoomsIn(1.5f);
        // When the camera zooms in further, the new image is replaced in the same way.
        AssertImageIsReplacedWhenCameraZoomsIn(1.3f);

        void AssertImageIsReplacedWhenCameraZoomsIn(float zoom)
        {
            var coarseImage = room.GetImage(1);
            var finerScale = zoom * coarseImage.Width / room.SizeInPoints.X;
            Assert.Same(coarseImage, room.GetImage(finerScale));
            _game.RunUntil(() => room.GetImage(finerScale) != coarseImage);
            Assert.True(room.GetImage(finerScale).Width > coarseImage.Width);
        }
    }

    private BasePopup OpenCalendarPopup()
    {
        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        var popup = PopupManager.FindActivePopup()!;
        Assert.True(popup is { IsOpening: true, Node.Scale.X: 0 });
        return popup;
    }
}
