using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.GuessWhoTests;

/// <summary>A game on the first day of the event Guess Who, in which the player breaks the tiles of a wall to find items.</summary>
public sealed class GuessWhoGame(bool lessons = false)
    : EnergyEventGame("GuessWho", FeatureIDs.GuessWho, (int)TutorialStepId.GuessWho, SecondsUntilEvent, lessons)
{
    private const double SecondsUntilEvent = 1_376_400;

    public GuessWhoHandler GuessWho => Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<GuessWhoHandler>(FeatureIDs.GuessWho)!;

    public int HammerCount => GuessWho.GetEventCurrencyAmount();

    public List<Coordinate> BrokenTiles => Master.BoardEntity.FeatureEntity!.GuessWhoExtraEntity!.TileAreaEntity.DestroyedTilePositions;

    private GuessWhoMainPopup Popup => PopupManager.FindTopLayerPopup<GuessWhoMainPopup>()!;

    public void HitTile(int x, int y) =>
        this.TapOn(
            Popup
                .Node.GetComponentsInChildren<GuessWhoTileView>()
                .First(tile => tile.Cell.Position == new Coordinate(x, y))
                .ClickButton.Node
        );

    /// <summary>Breaks all tiles that hide an item, closes the rewards show, and waits for the next wall.</summary>
    public void SolveWall(bool stopAtLastHit = false)
    {
        var step = GuessWho.Step;
        foreach (var cell in GuessWho.TileArea.Items.SelectMany(item => item.Cells).Where(cell => !cell.IsDestroyed).ToList())
        {
            HitTile(cell.Position.x, cell.Position.y);
            if (GuessWho.Step > step && stopAtLastHit)
                return;
            RunFor(0.8f);
        }
        // A further tap hits neither this wall nor the next.
        this.TapOn(Popup.Node.GetComponentsInChildren<GuessWhoTileView>().First(tile => !tile.Cell.IsDestroyed).ClickButton.Node);
        RunUntil(() => PopupName == nameof(RewardsShowPopup));
        CloseRewardsShow();
        RunUntil(() => AcceptsInput);
        RunFor(1);
    }
}
