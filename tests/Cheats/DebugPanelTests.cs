namespace Tests.CheatsTests;

public sealed class DebugPanelTests : IDisposable
{
    private PlayedGame _game = new PlayedGame(developer: true).Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ANewcomerFindsTheCoins()
    {
        _game.PressKey(Key.F2);
        Type("coin");
        _game.Tap("AddCoin/Field");
        Type("500");
        _game.Tap("UpdateUserCurrencies");
        _game.PressKey(Key.Escape);
        _game.Step(1);
        Assert.Equal((500, "board"), (_game.User.Coin, _game.ScreenName));
        _game.Drag("1,5", "2,5");
        _game.Step(1);
        Assert.Equal("11_2", $"{_game.ItemAt(2, 5)!.Entity}");
    }

    [Fact]
    public void ThePanelAloneHearsTheTesterWhileTheGameWaitsOrStandsStill()
    {
        var hold = ScreenInput.Hold();
        _game.CallCheat("SetTimeScale", "TimeScale=0");
        _game.PressKey(Key.F2);
        _game.Drag("1,5", "2,5");
        Type("e");
        var list = Node.Root.GetInChildren<DebugPanel>()!.Scroll;
        Pointer.Queue(PointerAction.Wheel, new Vector2(0, -3));
        _game.Step(0.5f);
        Assert.True(list.Offset.Y > 0);

        hold.Dispose();
        _game.CallCheat("ResetTimeScale");
        _game.Drag("1,5", "2,5");
        _game.PressKey(Key.F2);
        _game.Step(1);
        Assert.Equal("11_1", $"{_game.ItemAt(2, 5)!.Entity}");
    }

    [Fact]
    public void PlayersNeverSeeIt()
    {
        _game.Dispose();
        _game = new PlayedGame().Start();
        _game.PressKey(Key.F2);
        _game.Step(0.5f);
        Assert.False(DpDebuggerController.Instance!.Panel.Node.Active);
        Assert.Null(Bench.Visible("FpsText"));
    }

    private void Type(string text)
    {
        _game.Frames();
        Keyboard.Queue(text);
        _game.Frames(2);
    }
}
