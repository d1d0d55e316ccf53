/*
 * Plays a wall event in tests the way a player would: it taps tiles in the popup and reads the
 * outcome from the handler and the board entity. SolveWall builds on Hit and runs the game until
 * the next wall accepts input.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.GuessWhoTests;

/// <summary>The first day of a case.</summary>
public sealed class CaseGame(bool lessons = false) : EnergyEventPlay("GuessWho", FeatureIDs.GuessWho, 137, 1_376_400, lessons)
{
    public GuessWhoHandler Case => Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<GuessWhoHandler>(FeatureIDs.GuessWho)!;

    public int Hammers => Case.GetEventCurrencyAmount();

    public List<Coordinate> Broken => Master.BoardEntity.FeatureEntity!.GuessWhoExtraEntity!.TileAreaEntity.DestroyedTilePositions;

    private GuessWhoMainPopup Popup => PopupManager.FindTopLayerPopup<GuessWhoMainPopup>()!;

    /// <summary>
    /// The popup must be open and show a tile at this position, otherwise the lookup fails.
    /// </summary>
    public void Hit(int x, int y) =>
        this.TapOn(
            Popup
                .Node.GetComponentsInChildren<GuessWhoTileView>()
                .First(tile => tile.Cell.Position == new Coordinate(x, y))
                .ClickButton.Node
        );

    /// <summary>Breaks the tiles that hide something, and sees the next wall arrive.</summary>
    public void SolveWall(bool stopAtLastHit = false)
    {
        var step = Case.Step;
        // The list is a snapshot, because each hit changes which cells are destroyed.
        foreach (var cell in Case.TileArea.Items.SelectMany(item => item.Cells).Where(cell => !cell.IsDestroyed).ToList())
        {
            Hit(cell.Position.x, cell.Position.y);
            // The step advances with the last needed hit. Returning here leaves the rewards popup
            // and the next wall to the caller.
            if (Case.Step > step && stopAtLastHit)
                return;
            RunFor(0.8f);
        }
        // Whoever taps on hits neither this wall nor the next.
        this.TapOn(Popup.Node.GetComponentsInChildren<GuessWhoTileView>().First(tile => !tile.Cell.IsDestroyed).ClickButton.Node);
        RunUntil(() => PopupName == nameof(RewardsShowPopup));
        SeeShow();
        RunUntil(() => AcceptsInput);
        RunFor(1);
    }
}
