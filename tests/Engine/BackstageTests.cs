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
        Sprite.LetGo(_ => true);
        var stage = new IncrementalRenderer();
        PixelPreloader.IsOpen = true;
        _game.AfterFrame += () =>
        {
            stage.LayOut(Size, SKRect.Create(Size));
            // However slow the other cores are, the game is as far when they are done.
            SpinWait.SpinUntil(() => !Sprite.IsMaking);
        };
        // The screen's own pictures are not the popup's.
        for (var made = 0L; made != Sprite.BytesInUse; _game.Step(0.5f))
            made = Sprite.BytesInUse;
    }

    public void Dispose()
    {
        PixelPreloader.IsOpen = false;
        _game.Dispose();
    }

    [Fact]
    public void APopupThatBeginsToMoveHasAllItsPixels()
    {
        var popup = Open();
        var before = Sprite.BytesInUse;
        _game.StepUntil(() => popup.Node.Scale.X > 0);
        // It grows from the first moment that it is seen.
        Assert.InRange(popup.Node.Scale.X, 0, 0.9f);
        var ready = Sprite.BytesInUse;
        Assert.True(ready > before);
        _game.StepUntil(() => !popup.IsOpening);
        Assert.Equal(ready, Sprite.BytesInUse);
    }

    [Fact]
    public void OneThatGoesWhileItWaitsTakesNothingWithIt()
    {
        var popup = Open();
        popup.Close();
        _game.Step(1);
        Assert.True(_game.TakesInput);
    }

    /// <summary>As a room does into which the view zooms.</summary>
    [Fact]
    public void ALargePictureThatIsNeededFinerStaysAsItIsUntilThatIsMade()
    {
        _game.Frames();
        var room = Sprite.Get("room");
        // And into its corner after that.
        foreach (var growth in new[] { 1.5f, 1.3f })
        {
            var coarse = room.Image(1);
            var finer = growth * coarse.Width / room.Points.X;
            Assert.Same(coarse, room.Image(finer));
            _game.StepUntil(() => room.Image(finer) != coarse);
            Assert.True(room.Image(finer).Width > coarse.Width);
        }
    }

    private BasePopup Open()
    {
        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        var popup = PopupManager.GetActivePopup()!;
        Assert.True(popup is { IsOpening: true, Node.Scale.X: 0 });
        return popup;
    }
}
