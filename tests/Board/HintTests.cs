/*
 * Checks that various acts of the player stop a running merge hint and that it does not return at
 * once. The board starts with one pair of equal items. For each act the test waits for the hint,
 * confirms that the pair leans together, performs the act and confirms that the icons are back in
 * place. Leave handles the acts that go somewhere and come back.
 */
using Tests.TasksTests;
using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

/// <summary>Two items that could be merged lean together while the player does nothing.</summary>
public sealed class HintTests
{
    [Fact]
    public void WhateverSheDoesEndsAHintAndTheWaitBeginsAnew()
    {
        using var table = new Table();
        table.SetLevelAndBoosters(12, 3);
        table.SkipIntroductions();
        table.Settle();
        table.Board.DestroyItems(_ => true);
        var (left, right) = (table.PutItem("12_1", 2, 5), table.PutItem("12_1", 3, 5));
        table.PutItem("12_4", 5, 5);
        table.PutItem("22_1 jelly", 5, 4);
        table.PutItem("10_5 full", 0, 6);
        table.User.AddWonItem(11, 1, "test");
        EventBusRaiser.RaiseRewardAnimationToggled(isStarted: false);
        var hints = table.Board.MergeHintController;
        (string Name, Action Do)[] acts =
        [
            ("taps an item", () => table.Tap(At(5, 5))),
            ("sells it", () => table.Tap("SellButtonController")),
            ("takes it back", () => table.Tap("UndoButton")),
            ("moves it", () => table.Drag(At(5, 5), At(6, 5))),
            ("taps a stuck one", () => table.Tap(At(5, 4))),
            ("taps a spawner", () => table.Tap(At(0, 6))),
            ("takes a gift out", () => table.Tap("ContentNode/Button")),
            ("takes a tool and puts it back", () => Leave("Scissors/Button", "Scissors/Button")),
            ("looks in at home", () => Leave("HomeButton", "PlayButton")),
        ];
        // The order matters: "sells it" sells the item selected by the first act, "takes it back"
        // restores it, and "moves it" needs it on 5,5 again.
        foreach (var (name, act) in acts)
        {
            table.RunUntil(() => hints.IsAnimating);
            table.RunFor(0.25f);
            // The icons are exactly 1 apart at rest, so a smaller distance means that they lean.
            Assert.True(Distance() < 1, name);
            act();
            table.RunFor(0.2f);
            Assert.Equal((name, false, 1f), (name, hints.IsAnimating, Distance()));
            // With the 0.2 seconds above, no hint may show for 2.7 seconds after the act.
            table.RunFor(2.5f);
            Assert.False(hints.IsAnimating, name);
        }

        float Distance() => Vector2.Distance(left.IconNode.WorldPosition, right.IconNode.WorldPosition);

        // Meanwhile they keep still.
        void Leave(string way, string back)
        {
            table.Tap(way);
            for (var seconds = 0; seconds < 4; seconds++)
            {
                table.RunFor(1);
                Assert.False(hints.IsAnimating, way);
            }
            table.Tap(back);
        }
    }
}
