/*
 * Checks selling an item from the board and taking the sale back. A test restarts with one item in
 * the middle cell, selects it and taps the sell button, whose place the undo button then takes.
 * Results are read from the player's save, the visible buttons and the board's selection. Several
 * tests act while the sold item is still disappearing, which is when sale, undo and selection can
 * get in each other's way.
 */
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public class ItemSellingTests : ScreenTestBase
{
    /// <summary>
    /// A tap at this point clears the selection and, with it, the chance to undo.
    /// </summary>
    private const string TapTargetWithoutButton = "px:800,400";
    private const int MinPlayerLevelForSelling = 2;

    [Fact]
    public void AnItemCanBeSoldAgainAfterItsSaleWasUndone()
    {
        RestartAndSelectItem(MinPlayerLevelForSelling);
        // The second round needs a fresh selection, and it fails if the first undo left anything
        // behind.
        for (var sale = 1; sale <= 2; sale++)
        {
            Tap("SellButtonController");
            Assert.Null(SavedItemInMiddleCell);
            Tap("UndoButton");
            Assert.NotNull(SavedItemInMiddleCell);
            SelectItemAgain();
        }

        void SelectItemAgain()
        {
            Game.RunFor(1);
            Tap(MiddleCell);
        }
    }

    [Fact]
    public void ASaleCannotBeUndoneAfterATapElsewhere()
    {
        RestartAndSelectItem(MinPlayerLevelForSelling);
        Tap("SellButtonController");
        Tap(TapTargetWithoutButton);
        Assert.False(IsVisible("UndoButton"));
        Assert.True(IsVisible("NoItemSelectedText"));
        // The restart loads the save again, which proves that the sale was final there and not
        // only on the screen.
        Game.Restart();
        Assert.Equal(0, CountSavedItems());
    }

    /// <summary>The undo button appears in the place of the sell button.</summary>
    [Fact]
    public void ADoubleTapOnTheSellButtonSellsAndDoesNotUndoTheSale()
    {
        RestartAndSelectItem(MinPlayerLevelForSelling);
        // The position is noted before the first tap, as the sell button is gone afterwards and
        // the second tap must hit the same spot.
        var place = Game.GetScreenPosition("SellButtonController");
        Game.Tap(place);
        Game.RunFor(0.15f);
        Game.Tap(place);
        WaitUntilIdle();
        Assert.Equal(0, CountSavedItems());
        // A later, separate tap does undo the sale, so only the hasty one is ignored.
        Tap("UndoButton");
        Assert.Equal(1, CountSavedItems());
    }

    [Fact]
    public void UndoingASaleDuringItsAnimationRestoresTheItem()
    {
        SellItemWithLongAnimation();
        Game.RunFor(0.1f);
        Tap("UndoButton");
        // Runs for the animation's full length, so an animation that was not stopped by the undo
        // would end here and hide the restored item.
        Game.RunFor(LongAnimationSeconds);
        Assert.Equal(1, CountSavedItems());
        Assert.True(Assert.Single(Game.Board.Items, item => $"{item.Entity}" == MakeupLevel5).Node.IsActiveInTree);
    }

    /// <summary>The undo button selects itself only if nothing else is selected.</summary>
    [Fact]
    public void AnotherNodeSelectedWhileASoldItemDisappearsStaysSelected()
    {
        SellItemWithLongAnimation();
        var tooltip = new Node("Tooltip", Game.Board.Node);
        Pointer.SelectNode(tooltip);
        Game.RunFor(0.1f);
        Assert.Same(tooltip, Pointer.SelectedNode);
    }

    private const int LongAnimationSeconds = 3;

    /// <summary>
    /// Gives the item in the middle cell a disappearing animation of three seconds before selling
    /// it. Callers can then act 0.1 seconds in and be sure that it is still running.
    /// </summary>
    private void SellItemWithLongAnimation()
    {
        RestartAndSelectItem(MinPlayerLevelForSelling);
        Game.FindItem(3, 4)!.SoldItemDisappearAnimation = new()
        {
            AnimationItems = new Dictionary<string, AnimationStep> { ["shrink"] = new DoScale { Duration = LongAnimationSeconds } },
        };
        Tap("SellButtonController");
    }

    [Fact]
    public void AnItemThatLandsInTheCellOfASoldItemIsNotSelected()
    {
        RestartAndSelectItem(MinPlayerLevelForSelling);
        // The cell is noted before the sale, because nothing is selected afterwards.
        var cellOfSoldItem = Game.Board.Selection.SelectedItem!.Entity.BoardIndex;
        Tap("SellButtonController");
        Game.PutItem(MakeupLevel1, cellOfSoldItem.x, cellOfSoldItem.y);
        Assert.True(IsVisible("UndoButton"));
        Assert.Null(Game.Board.Selection.SelectedItem);
    }

    [Fact]
    public void AnItemSelectedDuringTheSaleOfAnotherStaysSelected()
    {
        RestartAndSelectItem(MinPlayerLevelForSelling);
        const string CellOfOtherItem = "3,3";
        Game.PutItem(HairLevel3, 3, 3);
        Game.Tap("SellButtonController");
        Game.RunFor(0.1f);
        // The other item is selected while the first is still disappearing. The end of that sale
        // must not clear the new selection.
        Tap(CellOfOtherItem);
        Assert.True(IsVisible("SellButtonController"));
        Assert.False(IsVisible("NoItemSelectedText"));
    }

    [Fact]
    public void ANewPlayerCannotSellItemsYet()
    {
        // Level 1 is one below the minimum, so the tap on the sell button must leave the item in
        // the save.
        RestartAndSelectItem(MinPlayerLevelForSelling - 1);
        Tap("SellButtonController");
        Assert.Equal(1, CountSavedItems());
        Assert.False(IsVisible("UndoButton"));
    }

    private void RestartAndSelectItem(int playerLevel)
    {
        RestartWithChangedSave(user => user.Level = playerLevel, CreateItem(MakeupLevel5));
        Tap(MiddleCell);
    }

    /// <summary>
    /// Counts in the save and not on the board, so an item that is still disappearing on screen no
    /// longer counts once its sale is saved.
    /// </summary>
    private int CountSavedItems() => Game.GameRoot.PlayerSave.Positions.Count(position => $"{position.Item}" == MakeupLevel5);
}
