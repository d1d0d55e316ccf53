using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.CheatsTests;

public sealed class DebugPanelTests : IDisposable
{
    private HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ASearchInTheDebugPanelFindsTheCheatForCoins()
    {
        _game.PressKey(Key.F2);
        TypeText("coin");
        _game.Tap("AddCoin/InputField");
        TypeText("500");
        _game.Tap("UpdateUserCurrencies");
        _game.PressKey(Key.Escape);
        _game.RunFor(1);
        Assert.Equal(500, _game.User.Coin);
        AssertItemsCanBeMergedAfterPanelIsClosed();

        void AssertItemsCanBeMergedAfterPanelIsClosed()
        {
            Assert.Equal("board", _game.ScreenName);
            _game.Drag("1,5", "2,5");
            _game.RunFor(1);
            Assert.Equal(Makeup2, $"{_game.FindItem(2, 5)!.Entity}");
        }
    }

    [Fact]
    public void ThePanelKeepsItsInputsWhenItsButtonsRestartTheGame()
    {
        _game.PressKey(Key.F2);
        TypeText("gameplay");
        foreach (var level in (int[])[12, 13])
        {
            SkipToLevelAndWaitForRestart(level);
            Assert.Equal(level, _game.User.Level);
            Assert.Equal(level, DebugOptions.Current.SkipToGameplayLevel);
        }

        AssertClosedPanelStaysClosedAfterRestart();

        void AssertClosedPanelStaysClosedAfterRestart()
        {
            _game.PressKey(Key.F2);
            _game.Master.RestartApp();
            _game.WaitForIdleTaskStrip();
            Assert.False(DebugController.Instance!.Panel.Node.Active);
        }
    }

    [Fact]
    public void TheInputsOfThePanelAreEmptyWhenTheGameStartsAgainAfterALongPause()
    {
        const int FiveHours = 5 * 3600;
        _game.PressKey(Key.F2);
        TypeText("gameplay");
        SkipToLevelAndWaitForRestart(12);
        _game.PressKey(Key.F2);
        Assert.Equal(12, DebugOptions.Current.SkipToGameplayLevel);
        _game.MinimizeWindowFor(FiveHours);
        Assert.Equal(0, DebugOptions.Current.SkipToGameplayLevel);
    }

    /// <summary>A tester who resets the game wants to see the tutorials, and the panel stays open during the restart.</summary>
    [Fact]
    public void ATutorialWaitsUntilTheDebugPanelIsClosed()
    {
        _game.Dispose();
        _game = new HeadlessGame(isDeveloper: true, hasTutorials: true).Start();
        _game.PressKey(Key.F2);
        TypeText("clearprefs");
        _game.Tap("ClearPrefs");
        _game.RunFor(30);
        _game.PressKey(Key.F2);
        _game.RunFor(3);
        Assert.Equal(TutorialStepId.FirstMerge, TutorialController.Instance.ActiveTutorialStepId);
    }

    [Fact]
    public void TheOpenPanelGetsAllInputEvenIfTheGameIsBlockedOrPaused()
    {
        var inputBlock = ScreenInput.Block();
        _game.CallCheat("SetTimeScale", "TimeScale=0");
        _game.PressKey(Key.F2);
        _game.Drag("1,5", "2,5");
        TypeText("e");
        var list = Node.Root.GetComponentInChildren<DebugPanel>()!.OptionsScrollView;
        Pointer.QueueAction(PointerAction.Wheel, new Vector2(0, -3));
        _game.RunFor(0.5f);
        Assert.True(list.ScrollOffset.Y > 0);

        // The panel also keeps input from the game when the game runs again.
        inputBlock.Dispose();
        _game.CallCheat("ResetTimeScale");
        _game.Drag("1,5", "2,5");
        _game.PressKey(Key.F2);
        _game.RunFor(1);
        Assert.Equal(Makeup1, $"{_game.FindItem(2, 5)!.Entity}");
    }

    [Fact]
    public void InputOutsideTheOpenPanelDoesNotReachTheBoard()
    {
        _game.Drag("3,5", "4,5");
        _game.RunFor(1);
        var card = _game.TaskCards[0];
        _game.PutItemsForTaskOnBoard(card);
        _game.TapDoneButton(card);
        _game.RunFor(0.5f);
        _game.PressKey(Key.F2);
        // Rewards of the task fly meanwhile.
        for (var i = 0; i < 10; i++)
        {
            _game.Drag("1,5", "2,5");
            _game.Tap("HomeButton");
        }
        _game.PressKey(Key.F2);
        _game.WaitForIdleTaskStrip();
        Assert.Equal(Makeup1, $"{_game.FindItem(2, 5)!.Entity}");
        Assert.Equal("board", _game.ScreenName);
    }

    [Fact]
    public void ABlockedScreenCanBeUnblockedFromTheDebugPanel()
    {
        PressDebugOption("InputDisable");
        _game.Drag("1,5", "2,5");
        _game.RunFor(1);
        Assert.Equal(Makeup1, $"{_game.FindItem(2, 5)!.Entity}");

        PressDebugOption("InputEnable");
        _game.Drag("1,5", "2,5");
        _game.RunFor(1);
        Assert.Equal(Makeup2, $"{_game.FindItem(2, 5)!.Entity}");
    }

    [Fact]
    public void PlayersCannotOpenTheDebugPanel()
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
    public void LogsForTestersAreWrittenOnlyForDevelopers(bool isTester)
    {
        _game.Dispose();
        _game = new HeadlessGame(isDeveloper: isTester).StartAtBeginningOfLevel(12);
        Assert.Equal(isTester, HotSalesTesterLog.Instance.GetLogEntries().Count > 0);
        Assert.Equal(isTester, TaskGenerationRecorder.GenerationsByTaskNo.Count > 0);
    }

    /// <summary>Opens the panel, finds the option by name, presses it and closes the panel.</summary>
    private void PressDebugOption(string option)
    {
        _game.PressKey(Key.F2);
        TypeText(option);
        _game.Tap(option);
        _game.PressKey(Key.F2);
    }

    private void TypeText(string text)
    {
        _game.RunFrames();
        Keyboard.QueueInput(text);
        _game.RunFrames(2);
    }

    private void SkipToLevelAndWaitForRestart(int level)
    {
        _game.Tap("SkipToGameplayLevel/InputField");
        TypeText($"{level}");
        _game.Tap("UpdateGameplayLevel");
        _game.WaitForIdleTaskStrip();
    }
}
