using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>In a window a popup waits for its pixels before it moves.</summary>
public sealed class BackstageTests : IDisposable
{
    // Twice as fine as other tests draw, so that no picture has its pixels yet.
    private static readonly SKSizeI Size = new(870, 1884);

    private readonly PlayedGame _game = new PlayedGame().Start();

    public BackstageTests()
    {
        var stage = new Stage();
        Backstage.IsOpen = true;
        _game.AfterFrame += () =>
        {
            stage.LayOut(Size, SKRect.Create(Size));
            Thread.Sleep(1);
        };
        _game.Frames();
    }

    public void Dispose()
    {
        Backstage.IsOpen = false;
        _game.Dispose();
    }

    [Fact]
    public void APopupThatBeginsToMoveHasAllItsPixels()
    {
        var popup = Open();
        var before = Sprite.BytesInUse;
        _game.StepUntil(() => popup.Node.Scale.X > 0);
        var ready = Sprite.BytesInUse;
        Assert.True(ready > before);
        _game.StepUntil(() => !popup.IsOpening);
        Assert.Equal(ready, Sprite.BytesInUse);
    }

    [Fact]
    public void OneThatGoesWhileItWaitsTakesNothingWithIt()
    {
        var popup = Open();
        PopupManager.DismissPopup(popup);
        _game.Step(1);
        Assert.True(_game.TakesInput);
    }

    private BasePopup Open()
    {
        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        var popup = PopupManager.GetActivePopup()!;
        Assert.True(popup is { IsOpening: true, Node.Scale.X: 0 });
        return popup;
    }
}
