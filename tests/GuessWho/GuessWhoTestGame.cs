using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.GuessWhoTests;

/// <summary>A game on the first day of the event Guess Who, in which the player breaks the tiles of a wall to find items.</summary>
public sealed class GuessWhoTestGame(bool lessons = false)
    : EnergyEventTestGame("GuessWho", FeatureIDs.GuessWho, (int)TutorialStepId.GuessWho, SecondsUntilEventStarts, lessons)
{
    private const double SecondsUntilEventStarts = 1_376_400;

    public GuessWhoHandler GuessWho => Master.FeatureManager.GetHandlerEvenIfUninitialized<GuessWhoHandler>(FeatureIDs.GuessWho)!;

    public int HammerCount => GuessWho.GetEventCurrencyAmount();

    public List<Coordinate> BrokenTiles => Master.BoardEntity.FeatureEntity!.GuessWhoExtraEntity!.TileAreaEntity.DestroyedTilePositions;

    private GuessWhoMainPopup MainPopup => PopupManager.FindTopLayerPopup<GuessWhoMainPopup>()!;

    public void HitTile(int x, int y) =>
        this.TapOn(
            MainPopup
                .Node.GetComponentsInChildren<GuessWhoTileView>()
                .First(tile => tile.Cell.Position == new Coordinate(x, y))
                .ClickButton.Node
        );

    /// <summary>Breaks all tiles that hide an item, closes the rewards show, and waits for the next wall.</summary>
    public void BreakAllItemTiles(bool returnsAfterLastHit = false)
    {
        var step = GuessWho.CurrentStepNumber;
        foreach (var cell in GuessWho.TileArea.Items.SelectMany(item => item.Cells).Where(cell => !cell.IsDestroyed).ToList())
        {
            HitTile(cell.Position.x, cell.Position.y);
            if (GuessWho.CurrentStepNumber > step && returnsAfterLastHit)
                return;
            RunFor(0.8f);
        }
        // A further tap hits neither this wall nor the next.
        this.TapOn(MainPopup.Node.GetComponentsInChildren<GuessWhoTileView>().First(tile => !tile.Cell.IsDestroyed).ClickButton.Node);
        RunUntil(() => PopupName == nameof(RewardPresentationPopup));
        CloseRewardPresentation();
        RunUntil(() => AcceptsInput);
        RunFor(1);
    }
}
