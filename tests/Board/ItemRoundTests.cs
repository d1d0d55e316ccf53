/*
 * Checks that an item keeps its state on its way through the game. One item per kind is moved,
 * stored, taken out, sold and taken back, and after each stage `Check` restarts the table, finds
 * the item again and compares it with the text taken at the start. The stages build on each other,
 * since each works with the item that the last `Check` found.
 */
using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

public class ItemRoundTests
{
    /// <summary>Moved, put away, taken out, sold and taken back, with a new start after each.</summary>
    [Theory]
    [InlineData("11_5")]
    [InlineData("10_4 empty")]
    [InlineData("50_6")]
    [InlineData("111_1 charged")]
    [InlineData("98_1")]
    [InlineData("85_2")]
    [InlineData("95_1")]
    [InlineData("95_2")]
    [InlineData("11_3 bubbled")]
    [InlineData("62_3")]
    public void AnItemStaysWhatItIsWhereverItGoes(string kind)
    {
        using var table = Empty(level: 2);
        // Progress and charge are set below to values above 0 for the kinds that have them, so
        // that a reset to 0 would show.
        var item = table.PutItem(kind, 3, 3);
        (item.Entity.CurrentTaskIndex, item.Entity.ChargeAmount) = (
            item.Data is BoardItemProgressive ? 2 : 0,
            item.Data is BoardItemChargeable ? 1 : 0
        );
        // A spawner fills up meanwhile.
        var fillsUp = item.Data is BoardItemSpawnerData;
        var (own, state) = ($"{item.Entity}", State(item.Entity));

        table.Drop(At(3, 3), At(5, 6));
        Check();
        if (!item.Entity.IsBubbled)
        {
            table.Drag($"{item.Entity.BoardIndex.x},{item.Entity.BoardIndex.y}", "InventoryButton");
            table.RunFor(1);
            Assert.Equal(state, State(Assert.Single(table.Board.GetInventoryEntity().InventoryItems)));
            table.Return();
            // Read only after the restart, so the item taken out is the one that came back with
            // the saved inventory.
            var stored = table.Board.GetInventoryEntity().InventoryItems[0];
            EventBus<BoardEvents.RemoveFromInventory>.Raise(
                new(stored, table.Board.FindItemData(stored.SetID, stored.Level)!, IsInventoryUpdated: false)
            );
            table.RunFor(1);
            Check();
        }
        if (item.IsSellable())
        {
            item.Sell();
            table.RunFor(1);
            table.Tap("UndoButton");
            table.RunFor(1);
            Check();
        }

        void Check()
        {
            table.Return();
            // `Single` fails both if the item is lost and if it has been doubled.
            item = table.Board.Items.Single(other => $"{other.Entity}" == own && !other.Entity.IsJelly);
            Assert.Equal(state, State(item.Entity));
            table.AssertRecordMatchesBoard();
        }

        string State(ItemEntity saved) =>
            $"{saved} {(fillsUp ? 0 : saved.CurrentCapacity)} {saved.ChestState} {saved.SpawnerState} "
            + $"{saved.CurrentTaskIndex} {saved.ChargeAmount} {saved.IsBubbled}";
    }
}
