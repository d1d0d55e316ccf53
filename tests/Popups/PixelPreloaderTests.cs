using SkiaSharp;

namespace Tests.PopupsTests;

/// <summary>A popup starts its opening animation only when its sprites have been rendered to pixels.</summary>
public sealed class PixelPreloaderTests : IDisposable
{
    // Other tests use half of this resolution, so no sprites have been rendered for it yet.
    private static readonly SKSizeI WindowSize = new(870, 1884);

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public PixelPreloaderTests()
    {
        Sprite.FreeCachedPixels(_ => true);
        var renderer = new IncrementalRenderer();
        PixelPreloader.IsGameWindowOpen = true;
        _game.FrameCompleted += () =>
        {
            renderer.DetectChanges(WindowSize, SKRect.Create(WindowSize));
            // Makes the result independent of the speed of other threads.
            SpinWait.SpinUntil(() => !Sprite.HasRunningRasterJobs);
        };
        for (var cachedBytes = 0L; cachedBytes != Sprite.TotalCachedByteCount; _game.RunFor(0.5f))
            cachedBytes = Sprite.TotalCachedByteCount;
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
        // The cache grows only while sprites are rendered.
        var bytesBeforeAnimation = Sprite.TotalCachedByteCount;
        _game.RunUntil(() => popup.Node.Scale.X > 0);
        const float MaxScaleAtStart = 0.9f;
        Assert.InRange(popup.Node.Scale.X, 0, MaxScaleAtStart);
        var bytesAtStart = Sprite.TotalCachedByteCount;
        Assert.True(bytesAtStart > bytesBeforeAnimation);
        _game.RunUntil(() => !popup.IsOpening);
        Assert.Equal(bytesAtStart, Sprite.TotalCachedByteCount);
    }

    [Fact]
    public void TheInputIsUnblockedIfAPopupIsClosedBeforeItsAnimationStarts()
    {
        var popup = OpenCalendarPopup();
        popup.Close();
        _game.RunFor(1);
        Assert.True(_game.AcceptsInput);
    }

    /// <summary>For example, the picture of a room is rendered again when the camera zooms in.</summary>
    [Fact]
    public void ALargeSpriteStaysVisibleUntilItIsRenderedInAHigherResolution()
    {
        _game.RunFrames();
        var room = Sprite.Get("room");
        AssertImageIsReplacedWhenCameraZoomsIn(1.5f);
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
