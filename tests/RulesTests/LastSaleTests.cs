/*
 * Checks that only the latest sale can be undone, only once and only until the next action.
 * SellItem empties the cell and remembers the item with its cell, Undo puts that same item on the
 * cell it is given, and EndUndoPeriod forgets the sale.
 */
namespace RulesTests;

public sealed class LastSaleTests : RulesTestBase
{
    private readonly LastSale _lastSale = new();

    private static BoardPositionEntity FirstPosition => Player.Positions[0];

    private static BoardPositionEntity SecondPosition => Player.Positions[1];

    [Fact]
    public void AnUndoneSaleBringsTheItemBackOnlyOnce()
    {
        var item = SellItemOnFirstPosition();
        Assert.Null(FirstPosition.Item);
        Assert.Equal(FirstPosition.Index, _lastSale.CellOfSoldItem);

        // Undoing to another cell than the one of the sale shows that the argument decides where
        // the item goes.
        Assert.Same(item, _lastSale.Undo(SecondPosition));
        Assert.Same(item, SecondPosition.Item);
        Assert.Equal(SecondPosition.Index, item.BoardIndex);
        Assert.False(_lastSale.CanUndo);
    }

    [Fact]
    public void OnlyTheLastOfTwoSalesCanBeUndone()
    {
        SellItemOnFirstPosition();
        // This sale replaces the remembered first one, so a single undo leaves nothing more to
        // undo.
        var lastItem = SellItemOnFirstPosition();
        Assert.Same(lastItem, _lastSale.Undo(FirstPosition));
        Assert.False(_lastSale.CanUndo);
    }

    [Fact]
    public void ASaleCannotBeUndoneAfterTheNextAction()
    {
        SellItemOnFirstPosition();
        Assert.True(_lastSale.CanUndo);
        _lastSale.EndUndoPeriod();
        Assert.False(_lastSale.CanUndo);
        Assert.Null(_lastSale.CellOfSoldItem);
    }

    private ItemEntity SellItemOnFirstPosition()
    {
        PutItemsOnBoard("11_3");
        // The item must be read before the sale, which empties the cell.
        var item = FirstPosition.Item!;
        _lastSale.SellItem(FirstPosition);
        return item;
    }
}
