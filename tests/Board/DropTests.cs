/*
 * Drops items on cells, other items, machines and the inventory button, and checks what lies where
 * afterwards. A test starts either from new Table(), which already has an "11_1" on 1,5 and on
 * 2,5, or from Empty() with items of its own. Drop performs a whole gesture, while Press, MoveTo
 * and Release let a test act while the item is held. KindAt then reads the kind in a cell, where
 * merging two "11_1" gives "11_2".
 */
using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

public class DropTests
{
    [Fact]
    public void TwoEqualItemsBecomeOneOfTheNextLevelWithBothHistories()
    {
        using var table = new Table();
        table.Drop(At(1, 5), At(2, 5));

        // The picture is read before Return() and the kinds and history after it, so the merge
        // must both be shown and outlast the return.
        Assert.Equal("items/11_2", table.FindItem(2, 5)!.ItemIcon.Picture.Sprite!.Name);
        table.Return();
        Assert.Null(table.FindItem(1, 5));
        Assert.Equal("11_2", table.KindAt(2, 5));
        // Each of the two items brings an amount of 1, so a sum of 2 shows that neither history
        // was lost.
        Assert.Equal(2, table.FindItem(2, 5)!.Entity.RewardHistoryEntity!.HistoryRecordList.Sum(record => record.Amount));
    }

    [Fact]
    public void AnItemInTheHandGoesHomeWhenTheWindowIsPutAway()
    {
        using var table = new Table();
        table.Press(At(1, 5));
        table.MoveTo(At(2, 5));
        table.MinimizeFor(5);
        table.RunFor(0.5f);
        // The button was never released, so this move would carry the item along if the drag were
        // still active.
        table.MoveTo(At(4, 5));
        Assert.Equal(("11_1", "11_1"), (table.KindAt(1, 5), table.KindAt(2, 5)));
        // KindAt alone would not notice an item that belongs to the cell but is drawn somewhere
        // else.
        Assert.Equal(table.FindItem(1, 5)!.GetCell().Node.WorldPosition, table.FindItem(1, 5)!.Node.WorldPosition);
        table.Release();
        table.Drop(At(1, 5), At(2, 5));
        Assert.Equal("11_2", table.KindAt(2, 5));
    }

    [Fact]
    public void AnItemThatIsOfferedForATapWhileItIsInTheHandIsPutDownAndHearsTaps()
    {
        using var table = Empty();
        var item = table.PutItem("11_1", 1, 5);
        table.Press(At(1, 5));
        table.MoveTo(At(2, 5));
        // The status changes while the pointer is down. The item must still land on 2,5, where it
        // was held, and after the change back to ACTIVE a tap there must raise exactly one event.
        item.DraggableItem.SetInteractionStatus(DraggableItem.InteractionStatus.CLICKABLE);
        table.Release();
        item.DraggableItem.SetInteractionStatus(DraggableItem.InteractionStatus.ACTIVE);
        table.RunFor(0.5f);

        Assert.Same(item, table.FindItem(2, 5));
        var taps = new Heard<ItemClicked>();
        table.Tap(At(2, 5));
        Assert.Single(taps);
        table.AssertRecordMatchesBoard();
    }

    /// <summary>The dragged item starts on column 1 of row 5, the other on column 2; the outcome lists columns 1 to 3.</summary>
    [Fact]
    public void EveryDropHasItsOutcome()
    {
        (string Case, string Dragged, string? Other, float DropX, string Outcome)[] drops =
        [
            ("own cell", "11_1", null, 1.3f, "11_1||"),
            ("free cell", "11_1", null, 2, "|11_1|"),
            ("edge of a free cell", "11_1", null, 1.48f, "|11_1|"),
            ("spawner on a free cell", "10_4", null, 2, "|10_4|"),
            ("spawner on the edge of a free cell", "10_4", null, 1.48f, "10_4||"),
            ("twin", "11_1", "11_1", 2, "|11_2|"),
            ("other item", "11_1", "12_1", 2, "12_1|11_1|"),
            ("edge of another item", "11_1", "12_1", 1.48f, "12_1|11_1|"),
            ("spawner on the edge of another item", "10_4", "12_1", 1.48f, "10_4|12_1|"),
            ("twin of the top level", "11_9", "11_9", 2, "11_9|11_9|"),
            ("twin in jelly", "11_1", "11_1 jelly", 2, "|11_2|"),
            ("other item in jelly, near home", "11_1", "12_1 jelly", 1.8f, "11_1|12_1|"),
            ("other item in jelly, near a free cell", "11_1", "12_1 jelly", 2.3f, "|12_1|11_1"),
            ("boxed twin", "11_1", "11_1 boxed", 1.8f, "11_1|11_1|"),
            ("bubbled twin", "11_1", "11_1 bubbled", 2, "11_1|11_1|"),
            ("out of a bubble", "11_1 bubbled", "11_1", 2, "11_1|11_1|"),
            ("out of jelly", "11_1 jelly", "11_1", 2, "11_1|11_1|"),
            ("waiting chests", "170_1", "170_1", 2, "|170_2|"),
            ("charged chest", "170_1", "170_1 charged", 2, "170_1|170_1| “These won’t merge”"),
            ("last charge of a machine", "91_1", "95_1", 2, "|95_2|"),
            ("full machine", "91_1", "95_2 full", 2, "95_2|91_1| “Fully charged!”"),
            ("machine in a bubble", "91_1", "95_1 bubbled", 2, "95_1|91_1|"),
            ("beside the board", "11_1", null, -0.68f, "11_1||"),
        ];
        using var table = Empty();
        // DropX is a fractional column. At 1.3 an "11_1" stays at home, but at 1.48 it already
        // goes to column 2, although column 1 is nearer. A "10_4" dropped at 1.48 stays at home.
        foreach (var (name, dragged, other, dropX, outcome) in drops)
        {
            // All rows share one table, so the items of the previous row must go first.
            table.Board.DestroyItems(_ => true);
            table.PutItem(dragged, 1, 5);
            if (other != null)
                table.PutItem(other, 2, 5);
            // A negative column also changes the row to 8.2, which puts the drop point beside the
            // board.
            table.Drop(At(1, 5), At(dropX, dropX < 0 ? 8.2f : 5));

            var said = string.Concat(
                Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true).Select(toast => $" “{toast.Text.Text}”")
            );
            // An empty cell adds nothing between the bars, so "|11_1|" means that only column 2 is
            // filled. The name stands in both tuples to show in a failure message which row
            // failed.
            Assert.Equal((name, outcome), (name, $"{table.KindAt(1, 5)}|{table.KindAt(2, 5)}|{table.KindAt(3, 5)}{said}"));
            // A warning still on the screen would be added to the outcome of the next row.
            if (said != "")
                table.RunFor(3);
            table.AssertRecordMatchesBoard();
        }
    }

    [Fact]
    public void AnItemDisplacedFromAfarStepsAside()
    {
        using var table = Empty();
        table.PutItem("11_1", 0, 5);
        var displaced = table.PutItem("12_1", 5, 5);
        table.Drop(At(0, 5), At(5, 5));

        Assert.Equal("11_1", table.KindAt(5, 5));
        // The vacated cell 0,5 is five columns away, so a distance of 1 rules out a plain swap.
        Assert.Equal(1, Coordinate.Distance(new Coordinate(5, 5), displaced.Entity.BoardIndex));
    }

    [Fact]
    public void HoveringOverAMachineChargesNothing()
    {
        using var table = Empty();
        table.PutItem("91_1", 1, 5);
        var machine = table.PutItem("95_2", 2, 5).Entity;
        machine.CurrentCapacity = 1;
        table.Press(At(1, 5));
        table.MoveTo(At(2, 5));
        Assert.Equal(1, machine.CurrentCapacity);

        table.Release();
        table.RunFor(0.5f);
        // The drop used up the first "91_1", so a new one is put on the vacated cell to look up
        // its charge. The machine started at 1, hence 1 plus that amount.
        Assert.Equal(1 + MergeRules.GetChargeAmount(table.PutItem("91_1", 1, 5)), machine.CurrentCapacity);
    }

    [Theory]
    [InlineData("full")]
    [InlineData("charging chest")]
    [InlineData("level 1")]
    public void WhatTheInventoryRefusesGoesHome(string reason)
    {
        // The other two cases start at level 2, so that the level is not what makes the inventory
        // refuse.
        using var table = Empty(reason == "level 1" ? 1 : 2);
        var item = table.PutItem("111_1", 6, 6);
        if (reason == "full")
            table.Board.GetInventoryEntity().InventorySize = 0;
        if (reason == "charging chest")
            item.SetChestState(ChestState.CHARGING);
        // Listens from before the drop. No event means that the item was refused before anything
        // asked to store it.
        var asked = new Heard<BoardEvents.AddToInventory>();
        table.Drop(At(6, 6), table.GetScreenPosition("InventoryButton"));

        Assert.Empty(asked);
        Assert.Same(item, table.FindItem(6, 6));
        Assert.False(Pointer.IsBlocked);
        table.AssertRecordMatchesBoard();
    }

    [Fact]
    public void AMergeWhosePartnerVanishesReleasesTheDraggedItem()
    {
        using var table = Empty();
        table.PutItem("11_1", 1, 5);
        table.PutItem("11_1", 2, 5);
        // Unlike Drop, Drag is used where a test acts before the merge is over. Here the partner
        // is destroyed before the game runs on, and the dragged item must end up back on 1,5.
        table.Drag(At(1, 5), At(2, 5));
        table.Board.DestroyItemAt(new Coordinate(2, 5));
        table.RunFor(0.8f);

        Assert.Equal("11_1", table.KindAt(1, 5));
        table.AssertRecordMatchesBoard();
    }

    [Fact]
    public void AMergedItemCanBeDraggedOnWhileItStillPops()
    {
        using var table = Empty();
        table.PutItem("11_1", 1, 5);
        table.PutItem("11_1", 2, 5);
        table.PutItem("11_2", 3, 5);
        table.Drag(At(1, 5), At(2, 5));
        // Stops as soon as the cell reports the merged kind, so the next drag begins while the
        // item still pops.
        table.RunUntil(() => table.KindAt(2, 5) == "11_2");
        table.Drop(At(2, 5), At(3, 5));

        Assert.Equal("11_3", table.KindAt(3, 5));
        table.AssertRecordMatchesBoard();
    }
}
