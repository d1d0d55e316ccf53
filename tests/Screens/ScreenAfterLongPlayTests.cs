/*
 * Compares a screen after play with the same screen after a restart, so that anything play leaves
 * behind, and a restart clears, shows up as a difference. One game runs through the whole test: it
 * serves customers, sells items and opens popups on the board screen, then does a popup round on
 * the home screen. The second comparison therefore starts from the game that the first one
 * restarted.
 */
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

/// <summary>After long play, a screen must look the same as after a restart.</summary>
public sealed class ScreenAfterLongPlayTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EachScreenLooksTheSameAfterPlayAndAfterARestart()
    {
        _game.StartAtLevel(7);
        ServeCustomers(2);
        // The buttons of owned boosters show a number.
        _game.SetPlayerLevelAndBoosters(level: 7, boosters: 3);
        ServeCustomers(3);

        foreach (var item in (string[])[MakeupLevel7, HairLevel7])
        {
            // Looked up anew for each item, because the first item has taken its cell by the
            // second round.
            var free = _game.Board.Grid.GetFreeCells()[0].BoardIndex;
            _game.PutItem(item, free.x, free.y);
        }
        const string PositionWithoutButton = "px:800,400";
        TapInOrder(MakeupLevel7, "SellButtonController", "UndoButton");
        // The first sale is undone, but this one becomes final through a tap elsewhere, so both
        // endings of a sale precede the comparison.
        TapInOrder(HairLevel7, "SellButtonController", PositionWithoutButton);
        TapInOrder("InventoryButton", "InventoryPopup/CloseButton", "ShopButton", "ShopPopup/CloseButton");
        AssertScreenLooksSameAfterRestart();
        TapInOrder("HomeButton");
        _game.CloseAllPopups();
        TapInOrder("SettingsButtonController", "SettingsPopup/CloseButton", "AlbumButton", "ItemCollectionPopup/CloseButton");
        AssertScreenLooksSameAfterRestart();
    }

    private void ServeCustomers(int count)
    {
        // A new recorder for each call makes the count start at zero again.
        var served = new RecordedBusEvents<CustomerTaskEvents.CustomerTaskCompleted>();
        new SimulatedPlayer(_game).PlayUntil(() => served.Count >= count);
        _game.CloseAllPopups();
    }

    private void TapInOrder(params string[] targets)
    {
        foreach (var place in targets)
        {
            _game.Tap(place);
            _game.RunFor(1.5f);
            // A popup may still block input after the fixed wait, and the next tap would then be
            // lost.
            _game.RunUntil(() => _game.AcceptsInput);
        }
    }

    private void AssertScreenLooksSameAfterRestart()
    {
        // Without full energy, the countdown would differ after the restart.
        _game.User.ChangeEnergy(100);
        // Both snapshots follow a wait of four seconds, which gives passing effects time to end.
        _game.RunFor(4);
        var partsAfterPlay = GetVisibleElements();
        var screen = _game.ScreenName;
        _game.Restart();
        _game.CloseAllPopups();
        // The game may start on a different screen from the one it was on before.
        if (_game.ScreenName != screen)
            TapInOrder(screen == "home" ? "HomeButton" : "PlayButton");
        _game.RunFor(4);
        var difference = VisibleElement.DescribeDifferences(partsAfterPlay, GetVisibleElements());
        Assert.True(difference == "", $"On the {screen} screen after play and a new start:\n{difference}");
    }

    /// <summary>Leaves out the task cards, which may have moved.</summary>
    private static List<VisibleElement> GetVisibleElements() =>
        VisibleElement.FindVisibleElements(isExcluded: node => node.GetComponentInParents<TaskCardController>() != null);
}
