/*
 * Checks that each of the listed player actions stops the merge hint and holds the next one back.
 * Two equal items lie side by side, and the loop waits for their hint, performs an action, and
 * then looks at the controller and at the distance between the two icons. The actions share one
 * board and run in order, so each has to leave the pair in place for the next.
 */
using Tests.TasksTests;
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

/// <summary>While the player is idle, two items that can be merged lean towards each other.</summary>
public sealed class MergeHintTests
{
    [Fact]
    public void AnyPlayerActionHidesTheMergeHintAndDelaysTheNextOne()
    {
        using var table = new BoardTestGame();
        table.SetPlayerLevelAndBoosters(12, 3);
        table.SkipIntroductionPopups();
        table.WaitForIdleTaskStrip();
        // Clears the board, so that the two items put next are the only pair and the hint must be
        // about them.
        table.Board.Placer.RemoveItemsWhere(_ => true);
        var (left, right) = (table.PutItem(HairLevel1, 2, 5), table.PutItem(HairLevel1, 3, 5));
        table.PutItem(HairLevel4, 5, 5);
        table.PutItem($"{SportsGearLevel1} jelly", 5, 4);
        table.PutItem($"{MakeupBagLevel5} full", 0, 6);
        table.User.AddWonItem(MakeupSetId, 1, "test");
        EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: false);
        // Some actions below rely on earlier ones: the sale needs the tapped item, the undo brings
        // it back, and the move starts from its cell.
        var hints = table.Board.MergeHintController;
        (string Name, Action Act)[] actions =
        [
            ("taps an item", () => table.Tap(GetScreenPositionOfCell(5, 5))),
            ("sells the item", () => table.Tap("SellButtonController")),
            ("takes the sale back", () => table.Tap("UndoButton")),
            ("moves the item", () => table.Drag(GetScreenPositionOfCell(5, 5), GetScreenPositionOfCell(6, 5))),
            ("taps an item in jelly", () => table.Tap(GetScreenPositionOfCell(5, 4))),
            ("taps a spawner", () => table.Tap(GetScreenPositionOfCell(0, 6))),
            ("takes a won item", () => table.Tap("ContentNode/Button")),
            ("selects a booster and puts it back", () => TapAndReturn("Scissors/Button", "Scissors/Button")),
            ("visits the home screen", () => TapAndReturn("HomeButton", "PlayButton")),
        ];
        foreach (var (name, act) in actions)
        {
            table.RunUntil(() => hints.IsHintAnimationPlaying);
            table.RunFor(0.25f);
            // At rest the icons are exactly 1 apart, so a smaller distance means that they lean
            // towards each other.
            Assert.True(GetIconDistance() < 1, $"The hint moves no items before the player {name}");
            act();
            table.RunFor(0.2f);
            Assert.False(hints.IsHintAnimationPlaying, $"The hint goes on when the player {name}");
            Assert.True(GetIconDistance() == 1, $"The items are not back in place when the player {name}");
            table.RunFor(2.5f);
            Assert.False(hints.IsHintAnimationPlaying, $"The next hint comes too early when the player {name}");
        }

        float GetIconDistance() => Vector2.Distance(left.IconNode.WorldPosition, right.IconNode.WorldPosition);

        void TapAndReturn(string button, string buttonBack)
        {
            table.Tap(button);
            // No hint may start while the booster is chosen or the other screen is open. The tap
            // back then starts the pause that the loop checks.
            for (var seconds = 0; seconds < 4; seconds++)
            {
                table.RunFor(1);
                Assert.False(hints.IsHintAnimationPlaying, $"A hint plays after a tap on {button}");
            }
            table.Tap(buttonBack);
        }
    }
}
