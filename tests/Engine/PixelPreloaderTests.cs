using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>In a window a popup waits for its pixels before it moves.</summary>
public sealed class BackstageTests : IDisposable
{
    // Twice as fine as other tests draw.
    private static readonly SKSizeI Size = new(870, 1884);

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public BackstageTests()
    {
        // No picture has its pixels yet, whatever other tests have drawn.
        Sprite.FreeMemory(_ => true);
        var stage = new IncrementalRenderer();
        PixelPreloader.HasWindow = true;
        _game.FrameCompleted += () =>
        {
            stage.DetectChanges(Size, SKRect.Create(Size));
            // However slow the other cores are, the game is as far when they are done.
            SpinWait.SpinUntil(() => !Sprite.IsMakingPixels);
        };
        // The screen's own pictures are not the popup's.
        for (var made = 0L; made != Sprite.TotalCachedBytes; _game.RunFor(0.5f))
            made = Sprite.TotalCachedBytes;
    }

    public void Dispose()
    {
        PixelPreloader.HasWindow = false;
        _game.Dispose();
    }

    [Fact]
    public void APopupThatBeginsToMoveHasAllItsPixels()
    {
        var popup = Open();
        var before = Sprite.TotalCachedBytes;
        _game.RunUntil(() => popup.Node.Scale.X > 0);
        // It grows from the first moment that it is seen.
        Assert.InRange(popup.Node.Scale.X, 0, 0.9f);
        var ready = Sprite.TotalCachedBytes;
        Assert.True(ready > before);
        _game.RunUntil(() => !popup.IsOpening);
        Assert.Equal(ready, Sprite.TotalCachedBytes);
    }

    [Fact]
    public void OneThatGoesWhileItWaitsTakesNothingWithIt()
    {
        var popup = Open();
        popup.Close();
        _game.RunFor(1);
        Assert.True(_game.AcceptsInput);
    }

    /// <summary>As a room does into which the view zooms.</summary>
    [Fact]
    public void ALargePictureThatIsNeededFinerStaysAsItIsUntilThatIsMade()
    {
        _game.RunFrames();
        var room = Sprite.Get("room");
        // And into its corner after that.
        foreach (var growth in new[] { 1.5f, 1.3f })
        {
            var coarse = room.GetImage(1);
            var finer = growth * coarse.Width / room.SizeInPoints.X;
            Assert.Same(coarse, room.GetImage(finer));
            _game.RunUntil(() => room.GetImage(finer) != coarse);
            Assert.True(room.GetImage(finer).Width > coarse.Width);
        }
    }

    private BasePopup Open()
    {
        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        var popup = PopupManager.FindActivePopup()!;
        Assert.True(popup is { IsOpening: true, Node.Scale.X: 0 });
        return popup;
    }
}
