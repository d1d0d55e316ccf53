/*
 * Tests selling an item and taking the sale back, including taps that come while the item is still
 * disappearing. Select puts an item of set 11 and level 5 into the middle cell and selects it. The
 * tests then sell it and check the saved board with SavedMiddle or CountSaved, and the buttons
 * with Sees.
 */
namespace Tests.ScreensTests;

public class SellTests : ScreenTest
{
    private const string Elsewhere = "px:800,400";

    [Fact]
    public void ASaleCanBeUndoneUntilTheNextTapElsewhere()
    {
        Select(level: 2);
        // The second round shows that an item brought back can be sold and restored again.
        for (var sale = 0; sale < 2; sale++)
        {
            Tap("SellButtonController");
            Assert.Null(SavedMiddle);
            Tap("UndoButton");
            Assert.NotNull(SavedMiddle);
            Game.RunFor(1);
            Tap(Middle);
        }
        Tap("11_5");
        Tap("SellButtonController");
        Tap(Elsewhere);
        Assert.False(Sees("UndoButton"));
        Assert.True(Sees("NoSelectionText"));
        // After the restart the count comes from the stored save, which proves that the sale was
        // kept.
        Game.Restart();
        Assert.Equal(0, CountSaved());
    }

    [Fact]
    public void ADoubleTapOnSellDoesNotUndo()
    {
        Select(level: 2);
        // The position is taken once, because the second tap must hit the same spot even if the
        // sell button has given way to another.
        var place = Game.GetScreenPosition("SellButtonController");
        Game.Tap(place);
        Game.RunFor(0.15f);
        Game.Tap(place);
        Settle();
        Assert.Equal(0, CountSaved());
        Tap("UndoButton");
        Assert.Equal(1, CountSaved());
    }

    [Fact]
    public void AnUndoDuringASlowRemovalBringsTheItemBackWhole()
    {
        Select(level: 2);
        // Stretches the removal to three seconds, so the undo below surely falls into it.
        Game.FindItem(3, 4)!.SellDisappearLoop = new() { AnimationItems = { ["shrink"] = new DoScale { Duration = 3 } } };
        Tap("SellButtonController");
        // What she reads meanwhile stays open.
        var bubble = new Node("Bubble", Game.Board.Node);
        Pointer.SelectNode(bubble);
        Game.RunFor(0.1f);
        Assert.Same(bubble, Pointer.SelectedNode);
        Tap("UndoButton");
        Game.RunFor(3);
        Assert.Equal(1, CountSaved());
        // Exactly one such item may be on the board, and it must be showing: neither a duplicate
        // nor a hidden leftover of the removal.
        Assert.True(Assert.Single(Game.Board.Items, item => item.Entity is { SetID: 11, Level: 5 }).Node.IsActiveInTree);
    }

    [Fact]
    public void WhatLandsInTheCellOfASoldItemIsNotSelected()
    {
        Select(level: 2);
        Tap("SellButtonController");
        Game.PutItem("11_1", 3, 4);
        // The new item must not take over the selection, and the undo offer must outlast its
        // arrival.
        Assert.Equal((true, null), (Sees("UndoButton"), Game.Board.SelectedItem));
    }

    [Fact]
    public void WhatIsChosenWhileAnotherGoesStaysChosen()
    {
        Select(level: 2);
        Game.PutItem("12_3", 3, 3);
        Game.Tap("SellButtonController");
        // After 0.1 seconds the sale may still be in progress; its end must not clear the newer
        // selection.
        Game.RunFor(0.1f);
        Tap("3,3");
        Assert.True(Sees("SellButtonController"));
        Assert.False(Sees("NoSelectionText"));
    }

    [Fact]
    public void ANewPlayerCannotSellYet()
    {
        // Level 1 is too low for selling, while the other tests use level 2.
        Select(level: 1);
        Tap("SellButtonController");
        Assert.Equal(1, CountSaved());
        Assert.False(Sees("UndoButton"));
    }

    private void Select(int level)
    {
        Arrange(user => user.Level = level, new() { SetID = 11, Level = 5 });
        Tap(Middle);
    }

    /// <summary>
    /// Counts over the whole board, so an item restored twice or into another cell is noticed as
    /// well.
    /// </summary>
    private int CountSaved() => Game.Master.BoardEntity.Positions.Count(position => position.Item is { SetID: 11, Level: 5 });
}
