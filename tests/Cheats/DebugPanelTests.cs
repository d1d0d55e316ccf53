using Tests.TasksTests;

namespace Tests.CheatsTests;

public sealed class DebugPanelTests : IDisposable
{
    private HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ANewcomerFindsTheCoins()
    {
        _game.PressKey(Key.F2);
        Type("coin");
        _game.Tap("AddCoin/InputField");
        Type("500");
        _game.Tap("UpdateUserCurrencies");
        _game.PressKey(Key.Escape);
        _game.RunFor(1);
        Assert.Equal((500, "board"), (_game.User.Coin, _game.ScreenName));
        _game.Drag("1,5", "2,5");
        _game.RunFor(1);
        Assert.Equal("11_2", $"{_game.FindItem(2, 5)!.Entity}");
    }

    /// <summary>Until she leaves: then nothing of it is left to surprise her.</summary>
    [Fact]
    public void ThePanelStaysAsItIsWhileItsButtonsStartTheGameAnew()
    {
        _game.PressKey(Key.F2);
        Type("gameplay");
        foreach (var level in (int[])[12, 13])
        {
            _game.Tap("SkipToGameplayLevel/InputField");
            Type($"{level}");
            _game.Tap("UpdateGameplayLevel");
            _game.Settle();
            Assert.Equal((level, level), (_game.User.Level, DebugOptions.Current.SkipToGameplayLevel));
        }

        _game.PressKey(Key.F2);
        _game.Master.RestartApp();
        _game.Settle();
        Assert.False(DebugController.Instance!.Panel.Node.Active);
        _game.MinimizeFor(5 * 3600);
        Assert.Equal(0, DebugOptions.Current.SkipToGameplayLevel);
    }

    /// <summary>Mostly a tester begins anew to see them, and the panel stays open over the start.</summary>
    [Fact]
    public void LessonsWaitBehindThePanel()
    {
        _game.Dispose();
        _game = new HeadlessGame(isDeveloper: true, hasTutorials: true).Start();
        _game.PressKey(Key.F2);
        Type("clearprefs");
        _game.Tap("ClearPrefs");
        _game.RunFor(30);
        _game.PressKey(Key.F2);
        _game.RunFor(3);
        Assert.Equal(TutorialStepId.FirstMerge, TutorialController.Instance.ActiveTutorialStepId);
    }

    [Fact]
    public void ThePanelAloneHearsTheTesterWhileTheGameWaitsOrStandsStill()
    {
        var hold = ScreenInput.Block();
        _game.CallCheat("SetTimeScale", "TimeScale=0");
        _game.PressKey(Key.F2);
        _game.Drag("1,5", "2,5");
        Type("e");
        var list = Node.Root.GetComponentInChildren<DebugPanel>()!.OptionsScroll;
        Pointer.QueueAction(PointerAction.Wheel, new Vector2(0, -3));
        _game.RunFor(0.5f);
        Assert.True(list.Offset.Y > 0);

        hold.Dispose();
        _game.CallCheat("ResetTimeScale");
        _game.Drag("1,5", "2,5");
        _game.PressKey(Key.F2);
        _game.RunFor(1);
        Assert.Equal("11_1", $"{_game.FindItem(2, 5)!.Entity}");
    }

    [Fact]
    public void WhileRewardsFlyAPressBesideThePanelMovesNothing()
    {
        _game.Drag("3,5", "4,5");
        _game.RunFor(1);
        var card = _game.Cards[0];
        _game.Supply(card);
        _game.PressDone(card);
        _game.RunFor(0.5f);
        _game.PressKey(Key.F2);
        for (var i = 0; i < 10; i++)
        {
            _game.Drag("1,5", "2,5");
            _game.Tap("HomeButton");
        }
        _game.PressKey(Key.F2);
        _game.Settle();
        Assert.Equal(("11_1", "board"), ($"{_game.FindItem(2, 5)!.Entity}", _game.ScreenName));
    }

    [Fact]
    public void AHeldScreenIsFreedFromThePanel()
    {
        Press("InputDisable");
        _game.Drag("1,5", "2,5");
        _game.RunFor(1);
        Assert.Equal("11_1", $"{_game.FindItem(2, 5)!.Entity}");

        Press("InputEnable");
        _game.Drag("1,5", "2,5");
        _game.RunFor(1);
        Assert.Equal("11_2", $"{_game.FindItem(2, 5)!.Entity}");
    }

    [Fact]
    public void PlayersNeverSeeIt()
    {
        _game.Dispose();
        _game = new HeadlessGame().Start();
        _game.PressKey(Key.F2);
        _game.RunFor(0.5f);
        Assert.False(DebugController.Instance!.Panel.Node.Active);
        Assert.Null(HeadlessEngine.FindVisibleNode("FpsText"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlyForTestersTheGameNotesWhatItChose(bool isTester)
    {
        _game.Dispose();
        _game = new HeadlessGame(isDeveloper: isTester).StartAt(12);
        Assert.Equal(
            (isTester, isTester),
            (HotSalesTesterLog.Instance.GetLogEntries().Count > 0, TaskDebugDataCollector.GenerationsByTaskNo.Count > 0)
        );
    }

    /// <summary>Opens the panel, finds the option by name, presses it and closes the panel.</summary>
    private void Press(string option)
    {
        _game.PressKey(Key.F2);
        Type(option);
        _game.Tap(option);
        _game.PressKey(Key.F2);
    }

    private void Type(string text)
    {
        _game.RunFrames();
        Keyboard.QueueInput(text);
        _game.RunFrames(2);
    }
}
