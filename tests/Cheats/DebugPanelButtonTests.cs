/*
 * Presses the action buttons of the debug panel one after another and checks after each that an
 * item can still be dragged on the board. PressButton waits until the game accepts input again,
 * and ReturnToBoardAndDragAnItem closes what has opened. The buttons share one game, so each
 * starts from the state that the previous one left. Failures are collected, so one run reports all
 * of them.
 */
using static Tests.ItemCodes;

namespace Tests.CheatsTests;

public sealed class DebugPanelButtonTests : IDisposable
{
    private const float MaxSecondsUntilInputIsAccepted = 60;

    private readonly HeadlessGame _game = new(isDeveloper: true);

    public DebugPanelButtonTests()
    {
        // The setting is changed between construction and start, so it is in place when the game
        // starts.
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        _game.Start();
    }

    public void Dispose() => _game.Dispose();

    /// <param name="isTestPlayer">True for a test player with much progress, false for a new player.</param>
    [Theory]
    [SlowTest]
    [InlineData(false)]
    [InlineData(true)]
    public void TheGameCanBePlayedAfterEachButtonOfTheDebugPanel(bool isTestPlayer)
    {
        if (isTestPlayer)
            PressButton("LoadLocalBoardData");
        var buttons = DebugPanelController.Instance!.Options.Where(option => option.Kind == DebugOptionKind.Action);
        List<string> errors = [];
        // The names are copied before the loop because a button may restart the game. PressButton
        // then looks up the option by name in the current panel.
        foreach (var button in buttons.Select(option => option.Name).ToList())
        {
            try
            {
                PressButton(button);
                ReturnToBoardAndDragAnItem();
            }
            catch (Exception error)
            {
                // After a failure, the logged errors are cleared and the game starts anew, so that
                // the next button is not blamed for this one.
                errors.Add($"{button}: {error.Message}");
                _game.LoggedErrors.Clear();
                _game.SimulateCrash();
                _game.Start();
            }
        }
        Assert.True(errors.Count == 0, string.Join("\n\n", errors));
    }

    private void PressButton(string name)
    {
        var panel = DebugPanelController.Instance!.Panel;
        panel.PressOption(DebugPanelController.Instance.Options.First(option => option.Name == name));
        _game.RunFor(1.5f);
        // InputDisable and SetTimeScale can keep the game from accepting input, so the condition
        // is true at once for them. Waiting would only end in a timeout.
        _game.RunUntil(
            () => (_game.AcceptsInput && !_game.GameRoot.IsAdOpen) || name is "InputDisable" or "SetTimeScale",
            MaxSecondsUntilInputIsAccepted
        );
        // The opposite button is pressed by a recursive call, which ends there because neither
        // opposite is in this list.
        if (name is "InputDisable" or "SetTimeScale")
            PressButton(name == "InputDisable" ? "InputEnable" : "ResetTimeScale");
    }

    /// <summary>The drag checks that the game still accepts input.</summary>
    private void ReturnToBoardAndDragAnItem()
    {
        for (var tries = 0; _game.PopupName != "none" || _game.ScreenName != "board"; tries++)
        {
            Assert.True(tries < 20, $"{_game.PopupName} does not close");
            if (HeadlessEngine.FindVisibleNode("ContinueButton") != null)
                _game.Tap("ContinueButton");
            else if (_game.PopupName == "none")
                _game.Tap("PlayButton");
            else
                _game.PressKey(Key.Escape);
            _game.RunFor(1);
            _game.RunUntil(() => _game.AcceptsInput, MaxSecondsUntilInputIsAccepted);
        }
        // A popup still catches taps while it closes.
        _game.RunFor(0.5f);
        // The board may have no movable item left. Then one is put on the first free cell, which
        // requires that a free cell exists.
        var item = _game.Board.Items.FirstOrDefault(item => item.Entity.IsMovable() && item.IsOnBoard);
        if (item == null)
        {
            BoardCheats.PutItemOnCell(new(MakeupSetId, 1), _game.Board.Grid.GetFreeCells()[0].BoardIndex, []);
            _game.RunFor(1);
            item = _game.Board.Items.First(item => item.Entity.IsMovable());
        }
        var from = item.Entity.BoardIndex;
        // A target is an unlocked cell other than the start. An empty cell qualifies too, because
        // null != false is true.
        var to = _game
            .Board.Grid.Positions.First(position =>
                !position.Cell.CellEntity.IsLocked && position.Coordinate != from && position.Item?.Entity.IsMovable() != false
            )
            .Coordinate;
        _game.Drag(_game.GetCellScreenPosition(from.x, from.y), _game.GetCellScreenPosition(to.x, to.y));
        _game.RunFor(1);
        Assert.True(_game.FindItem(from.x, from.y) != item, $"{item.Entity} stays on {from}");
    }
}
