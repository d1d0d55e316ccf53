/*
 * Drives the event Guess Who for tests: it reads progress, broken tiles and currency from the
 * handler and the save, and plays by tapping tile views in the main popup. The handler tells which
 * cells to break, and TapTile finds the view whose cell has the same position. The main popup must
 * therefore be in the top layer before a tile is tapped.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.GuessWhoTests;

/// <summary>A game on the first day of the event Guess Who.</summary>
public sealed class GuessWhoTestGame(bool hasTutorials = false)
    : EventPopupTestGame("GuessWho", FeatureIDs.GuessWho, (int)TutorialStepId.GuessWho, SecondsFromGameStartToEvent, hasTutorials)
{
    private const double SecondsFromGameStartToEvent = 1_376_400;

    public GuessWhoHandler GuessWhoHandler => GameRoot.FeatureManager.FindRecurringEvent<GuessWhoHandler>(FeatureIDs.GuessWho)!;

    public int HammerCount => GuessWhoHandler.GetEventCurrencyAmount();

    public List<Coordinate> BrokenTiles => GameRoot.PlayerSave.FeatureEntity!.GuessWhoExtraEntity!.TileAreaEntity.DestroyedTilePositions;

    private GuessWhoMainPopup MainPopup => PopupManager.FindPopupInTopLayer<GuessWhoMainPopup>()!;

    public void TapTile(int x, int y) =>
        this.TapNode(
            MainPopup
                .Node.GetComponentsInChildren<GuessWhoTileView>()
                .First(tile => tile.Cell.Position == new Coordinate(x, y))
                .TileButton.Node
        );

    /// <summary>Also closes the presentation of the rewards, and waits for the next wall.</summary>
    public void BreakAllTilesOverItems(bool stopsWhenWallIsSolved = false)
    {
        // A later step number greater than this one means that the wall has been solved by the
        // last tap.
        var step = GuessWhoHandler.Progress.CurrentStepNumber;
        // ToList fixes the cells before the first tap, because taps change IsTileBroken while the
        // loop runs.
        foreach (var cell in GuessWhoHandler.CurrentWall.Items.SelectMany(item => item.Cells).Where(cell => !cell.IsTileBroken).ToList())
        {
            TapTile(cell.Position.x, cell.Position.y);
            if (GuessWhoHandler.Progress.CurrentStepNumber > step && stopsWhenWallIsSolved)
                return;
            RunFor(0.8f);
        }
        this.TapNode(MainPopup.Node.GetComponentsInChildren<GuessWhoTileView>().First(tile => !tile.Cell.IsTileBroken).TileButton.Node);
        RunUntil(() => PopupName == nameof(RewardPresentationPopup));
        CloseRewardPresentation();
        RunUntil(() => AcceptsInput);
        RunFor(1);
    }
}
