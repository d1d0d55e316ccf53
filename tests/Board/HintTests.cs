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
        table.Equip(12, 3);
        table.SkipIntroductions();
        table.Settle();
        table.Board.Sweep(_ => true);
        var (left, right) = (table.Put("12_1", 2, 5), table.Put("12_1", 3, 5));
        table.Put("12_4", 5, 5);
        table.Put("22_1 jelly", 5, 4);
        table.Put("10_5 full", 0, 6);
        table.User.Win(11, 1, "test");
        EventBusRaiser.RewardAnimationStatusChange(isStart: false);
        var hints = table.Board.MergeHintController;
        (string Name, Action Do)[] acts =
        [
            ("taps an item", () => table.Tap(At(5, 5))),
            ("sells it", () => table.Tap("SellButtonController")),
            ("takes it back", () => table.Tap("UndoButton")),
            ("moves it", () => table.Drag(At(5, 5), At(6, 5))),
            ("taps a stuck one", () => table.Tap(At(5, 4))),
            ("taps a spawner", () => table.Tap(At(0, 6))),
            ("takes a gift out", () => table.Tap("ParentView/Button")),
            ("takes a tool and puts it back", () => Leave("Scissors/Button", "Scissors/Button")),
            ("looks in at home", () => Leave("HomeButton", "PlayButton")),
        ];
        foreach (var (name, act) in acts)
        {
            table.StepUntil(() => hints.Animating);
            table.Step(0.25f);
            Assert.True(Distance() < 1, name);
            act();
            table.Step(0.2f);
            Assert.Equal((name, false, 1f), (name, hints.Animating, Distance()));
            table.Step(2.5f);
            Assert.False(hints.Animating, name);
        }

        float Distance() => Vector2.Distance(left.IconTransform.WorldPosition, right.IconTransform.WorldPosition);

        // Meanwhile they keep still.
        void Leave(string way, string back)
        {
            table.Tap(way);
            for (var seconds = 0; seconds < 4; seconds++)
            {
                table.Step(1);
                Assert.False(hints.Animating, way);
            }
            table.Tap(back);
        }
    }
}
