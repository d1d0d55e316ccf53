/*
 * Goes through the action options of the debug panel in a single running game and tries to play on
 * after each. Press triggers an option by name and waits for the game to accept input, and PlayOn
 * then returns to the board and drags an item. A fault is noted and the game started again, so the
 * loop reaches the last button and reports the faults together.
 */
namespace Tests.CheatsTests;

/// <summary>Whatever a tester presses, she can play on.</summary>
public sealed class EveryButtonTests : IDisposable
{
    private const float LongestWait = 60;

    private readonly HeadlessGame _game = new(isDeveloper: true);

    public EveryButtonTests()
    {
        // The override has to be in place before the game starts, which is why the field
        // initializer only constructs the game.
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        _game.Start();
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [TakesLong]
    [InlineData(false)]
    [InlineData(true)]
    public void TheGameGoesOnAfterEveryButton(bool isTestPlayer)
    {
        if (isTestPlayer)
            Press("LoadLocalBoardData");
        var buttons = DebugController.Instance!.Options.Where(option => option.Kind == OptionKind.Action);
        List<string> faults = [];
        foreach (var button in buttons.Select(option => option.Name).ToList())
        {
            try
            {
                Press(button);
                PlayOn();
            }
            catch (Exception fault)
            {
                // The crash and new start give the next button a running game, and clearing the
                // errors keeps this fault out of its result.
                faults.Add($"{button}: {fault.Message}");
                _game.Errors.Clear();
                _game.SimulateCrash();
                _game.Start();
            }
        }
        Assert.True(faults.Count == 0, string.Join("\n\n", faults));
    }

    private void Press(string name)
    {
        var panel = DebugController.Instance!.Panel;
        panel.PressOption(DebugController.Instance.Options.First(option => option.Name == name));
        _game.RunFor(1.5f);
        // Two options may stop the game from accepting input, so they skip the wait and are undone
        // right below.
        _game.RunUntil(() => (_game.AcceptsInput && !_game.Master.IsAdOpen) || name is "InputDisable" or "SetTimeScale", LongestWait);
        if (name is "InputDisable" or "SetTimeScale")
            Press(name == "InputDisable" ? "InputEnable" : "ResetTimeScale");
    }

    /// <summary>Closes what has opened, goes to the board, and drags an item.</summary>
    private void PlayOn()
    {
        // One round takes one step: continue if that button is visible, otherwise leave another
        // screen by the play button or close the popup with Escape. Twenty rounds without reaching
        // the board count as a fault.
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
            _game.RunUntil(() => _game.AcceptsInput, LongestWait);
        }
        _game.RunFor(0.5f); // what a closed popup leaves behind takes no taps until it is gone
        var item = _game.Board.Items.FirstOrDefault(item => item.Entity.IsMovable() && item.IsOnBoard);
        if (item == null)
        {
            // Without a movable item there is nothing to drag, so one is placed. This throws if no
            // cell is free, which is then recorded as a fault of the button.
            BoardCheats.PutItemOnCell(new(11, 1), _game.Board.GetFreeCells()[0].BoardIndex, []);
            _game.RunFor(1);
            item = _game.Board.Items.First(item => item.Entity.IsMovable());
        }
        var from = item.Entity.BoardIndex;
        // The first unlocked cell besides the start is taken if it is empty or holds a movable
        // item. For an empty cell the comparison is null != false, which is true.
        var to = _game
            .Board.Positions.First(position =>
                !position.Cell.CellEntity.IsLocked && position.Coordinate != from && position.Item?.Entity.IsMovable() != false
            )
            .Coordinate;
        _game.Drag(_game.GetCellScreenPosition(from.x, from.y), _game.GetCellScreenPosition(to.x, to.y));
        _game.RunFor(1);
        // A move, a merge and a swap all take the item away from its first cell, so this one check
        // covers the three outcomes.
        Assert.True(_game.FindItem(from.x, from.y) != item, $"{item.Entity} stays on {from}");
    }
}
