/*
 * Operates the debug panel by keys, taps and typed text, and checks which input reaches the panel
 * and which reaches the board. A typical test opens the panel, types a search so that the wanted
 * option is visible, taps it and closes the panel. Whether the board got input is read from cell
 * 2,5: a drag from 1,5 merges two equal items there. Tests that need other settings dispose the
 * game and put a new one into the shared field.
 */
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.CheatsTests;

public sealed class DebugPanelTests : IDisposable
{
    /// <summary>
    /// The field is not readonly because some tests replace the game. Dispose then releases
    /// whichever game is current.
    /// </summary>
    private HeadlessGame _game = new HeadlessGame(isDeveloper: true).Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ASearchInTheDebugPanelFindsTheCheatForCoins()
    {
        OpenPanel();
        // Text typed right after opening goes to the search. The tap on the input field afterwards
        // directs the typing of 500 to that field.
        TypeText("coin");
        _game.Tap("AddCoin/InputField");
        TypeText("500");
        _game.Tap("UpdateUserCurrencies");
        _game.PressKey(Key.Escape);
        _game.RunFor(1);
        Assert.Equal(500, _game.User.Coin);
    }

    [Fact]
    public void TheEscapeKeyClosesOnlyTheDebugPanelAndTheBoardAcceptsInputAgain()
    {
        OpenPanel();
        TypeText("coin");
        _game.PressKey(Key.Escape);
        _game.RunFor(1);
        Assert.Equal("board", _game.ScreenName);
        // The merge succeeds only if the closed panel no longer catches the drag.
        DragItemOntoEqualItem();
        _game.RunFor(1);
        AssertItemsAreMerged();
    }

    [Fact]
    public void ThePanelKeepsItsInputsWhenItsButtonsRestartTheGame()
    {
        OpenPanel();
        TypeText("gameplay");
        SkipToLevelAndAssertInputIsKept(12);
        // The panel is still open after the restart.
        SkipToLevelAndAssertInputIsKept(13);

        void SkipToLevelAndAssertInputIsKept(int level)
        {
            SkipToLevelAndWaitForRestart(level);
            Assert.Equal(level, _game.User.Level);
            Assert.Equal(level, DebugOptions.Current.SkipToGameplayLevel);
        }
    }

    [Fact]
    public void AClosedPanelStaysClosedWhenTheGameRestarts()
    {
        // The panel is opened once before it is closed, so a restart that restored the earlier
        // open state would be noticed.
        OpenPanel();
        ClosePanel();
        _game.GameRoot.GameRestart.RestartApp();
        _game.WaitForIdleTaskStrip();
        Assert.False(DebugPanelController.Instance!.Panel.Node.Active);
    }

    [Fact]
    public void TheInputsOfThePanelAreEmptyWhenTheGameStartsAgainAfterALongPause()
    {
        const int FiveHours = 5 * 3600,
            TypedLevel = 12,
            EmptyInput = 0;
        OpenPanel();
        TypeText("gameplay");
        SkipToLevelAndWaitForRestart(TypedLevel);
        ClosePanel();
        // The input is checked before the pause as well, so that the empty value afterwards can
        // come only from the pause.
        Assert.Equal(TypedLevel, DebugOptions.Current.SkipToGameplayLevel);
        // After such a long pause, the game restarts automatically.
        _game.MinimizeWindowFor(FiveHours);
        Assert.Equal(EmptyInput, DebugOptions.Current.SkipToGameplayLevel);
    }

    /// <summary>
    /// A tutorial step is skipped if the player cannot reach its target for some seconds, but not while the debug panel is open.
    /// </summary>
    [Fact]
    public void NoTutorialStepIsSkippedWhileTheDebugPanelCoversItsTarget()
    {
        // The first game was started without asking for tutorials, so it is replaced by one that
        // has them.
        _game.Dispose();
        _game = new HeadlessGame(isDeveloper: true, hasTutorials: true).Start();
        OpenPanel();
        TypeText("clearprefs");
        _game.Tap("ClearPrefs");
        // Clearing the save makes a new player whose first step waits for a merge. The panel stays
        // open long enough for that step to be skipped if nothing prevented it.
        const int MoreSecondsThanRestartAndSkippingTake = 30;
        _game.RunFor(MoreSecondsThanRestartAndSkippingTake);
        ClosePanel();
        _game.RunFor(3);
        Assert.Equal(TutorialStepId.FirstMerge, Tutorials.ActiveStepId);
    }

    [Fact]
    public void TheOpenPanelGetsInputEvenIfTheGameIsBlockedAndPaused()
    {
        // The block lasts until the test ends, and a time scale of 0 pauses the game, so the panel
        // must depend on neither.
        using var inputBlock = InputBlocker.Block();
        _game.CallCheat("SetTimeScale", "TimeScale=0");
        OpenPanel();
        // The search finds enough options to scroll the list.
        TypeText("e");
        var list = Node.Root.GetComponentInChildren<DebugPanel>()!.OptionsScrollView;
        // The pointer is moved over the list first so that the wheel acts on it. The negative
        // wheel value scrolls down, which makes the offset positive.
        Pointer.QueueAction(PointerAction.Move, Camera.WorldToScreen(list.Node.WorldRect.Center));
        Pointer.QueueAction(PointerAction.Wheel, new Vector2(0, -3));
        _game.RunFor(0.5f);
        Assert.True(list.ScrollOffset.Y > 0);
    }

    [Fact]
    public void TheOpenPanelKeepsInputFromTheBoardWhenAnInputBlockAndAPauseEnd()
    {
        // This block is disposed by hand in the middle of the test. The first drag meets the
        // block, the pause and the panel, but the second one meets only the panel.
        var inputBlock = InputBlocker.Block();
        _game.CallCheat("SetTimeScale", "TimeScale=0");
        OpenPanel();
        DragItemOntoEqualItem();
        inputBlock.Dispose();
        _game.CallCheat("ResetTimeScale");
        DragItemOntoEqualItem();
        ClosePanel();
        _game.RunFor(1);
        AssertItemsAreNotMerged();
    }

    [Fact]
    public void InputOutsideTheOpenPanelDoesNotReachTheBoardWhileTaskRewardsFlyAndAfterwards()
    {
        CompleteTaskSoThatItsRewardsFly();
        OpenPanel();
        const int AttemptsDuringAndAfterFlight = 10;
        // The attempts are repeated because the rewards' flight may end between any two of them.
        // Each tries a drag, which would merge items, and a tap on the home button, which would
        // leave the board.
        for (var attempt = 0; attempt < AttemptsDuringAndAfterFlight; attempt++)
        {
            DragItemOntoEqualItem();
            _game.Tap("HomeButton");
        }
        ClosePanel();
        _game.WaitForIdleTaskStrip();
        AssertItemsAreNotMerged();
        Assert.Equal("board", _game.ScreenName);

        void CompleteTaskSoThatItsRewardsFly()
        {
            // This merge frees a cell for the task's items.
            _game.Drag("3,5", "4,5");
            _game.RunFor(1);
            var card = _game.TaskCards[0];
            _game.PutTaskItemsOnBoard(card);
            _game.TapDoneButton(card);
            // After half a second the rewards are still flying, so the panel opens in the middle
            // of the flight.
            _game.RunFor(0.5f);
        }
    }

    [Fact]
    public void ABlockedScreenCanBeUnblockedFromTheDebugPanel()
    {
        PressDebugOption("InputDisable");
        DragItemOntoEqualItem();
        _game.RunFor(1);
        // The panel is already closed here, so only the disabled input can have stopped the drag.
        // The panel itself must still respond, or the input could not be enabled again.
        AssertItemsAreNotMerged();

        PressDebugOption("InputEnable");
        DragItemOntoEqualItem();
        _game.RunFor(1);
        AssertItemsAreMerged();
    }

    [Fact]
    public void PlayersCannotOpenTheDebugPanel()
    {
        _game.Dispose();
        _game = new HeadlessGame(isDeveloper: false).Start();
        OpenPanel();
        _game.RunFor(0.5f);
        Assert.False(DebugPanelController.Instance!.Panel.Node.Active);
        // A tap on the frame rate opens the panel, so players must not see it.
        const string FrameRatePath = "FpsText";
        Assert.Null(HeadlessEngine.FindVisibleNode(FrameRatePath));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void SalesAndGeneratedTasksAreLoggedOnlyForDevelopers(bool isDeveloper)
    {
        const int LevelWithSalesAndGeneratedTasks = 12;
        _game.Dispose();
        _game = new HeadlessGame(isDeveloper: isDeveloper).StartAtBeginningOfLevel(LevelWithSalesAndGeneratedTasks);
        // Comparing with the flag covers both cases: developers need at least one entry, and
        // players must have none.
        Assert.Equal(isDeveloper, HotSalesTesterLog.Instance.GetLogEntries().Count > 0);
        Assert.Equal(isDeveloper, TaskDebugRecorder.RecordsByTaskNumber.Count > 0);
    }

    [Fact]
    public void ThePanelShowsAnErrorThatTheEngineLogsWhenAButtonIsPressed()
    {
        const string Error = "a broken animation";
        _game.ExpectedErrorText = Error;
        OpenPanel();
        var panel = DebugPanelController.Instance!.Panel;
        // This option is made up for the test. Its exception is caught and logged, so the panel
        // can learn of it only through the log.
        panel.PressOption(new("Break", new("test"), () => Log.RunAndLogErrors(() => throw new InvalidOperationException(Error))));
        _game.RunFrames();
        Assert.Contains(Error, panel.LatestLogText.Text);
    }

    private void PressDebugOption(string option)
    {
        OpenPanel();
        TypeText(option);
        _game.Tap(option);
        ClosePanel();
    }

    /// <summary>
    /// F2 toggles the panel, so opening and closing send the same key and must alternate. A second
    /// call of OpenPanel would close it.
    /// </summary>
    private void OpenPanel() => _game.PressKey(Key.F2);

    private void ClosePanel() => _game.PressKey(Key.F2);

    private void DragItemOntoEqualItem() => _game.Drag("1,5", "2,5");

    /// <summary>
    /// The merged item lies on the target cell of the drag, so that cell shows level 2 after a
    /// merge and level 1 without one.
    /// </summary>
    private void AssertItemsAreMerged() => Assert.Equal(MakeupLevel2, $"{_game.FindItem(2, 5)!.Entity}");

    private void AssertItemsAreNotMerged() => Assert.Equal(MakeupLevel1, $"{_game.FindItem(2, 5)!.Entity}");

    private void TypeText(string text)
    {
        // The first frame lets an earlier key press or tap take effect, so that the text goes to
        // the right field. The frames afterwards process the text.
        _game.RunFrames();
        Keyboard.QueueInput(text);
        _game.RunFrames(2);
    }

    private void SkipToLevelAndWaitForRestart(int playerLevel)
    {
        // The panel must be open with this option visible. Typing replaces the old input: 13 typed
        // over 12 must give 13, not 1213.
        _game.Tap("SkipToGameplayLevel/InputField");
        TypeText($"{playerLevel}");
        _game.Tap("UpdateGameplayLevel");
        _game.WaitForIdleTaskStrip();
    }
}
