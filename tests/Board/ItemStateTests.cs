/*
 * Follows one item per kind through a move, a stay in the inventory and an undone sale, and
 * expects the same state after each restart. `DescribeState` turns the state into a text, once
 * before the first step and again for the stored or reloaded item, and the texts must be equal.
 * The local functions share `item`, which `RestartAndCheckItem` replaces, so a step must not keep
 * an older reference.
 */
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public class ItemStateTests
{
    /// <summary>The game restarts after a move, after a return from the inventory, and after an undone sale.</summary>
    [Theory]
    [InlineData(MakeupLevel5)]
    [InlineData($"{MakeupBagLevel4} empty")]
    [InlineData($"{CoffeeMachineLevel6} empty")]
    [InlineData($"{WoodenChest} charged")]
    [InlineData(BeautyParcel)]
    [InlineData(SewingMachineLevel2)]
    [InlineData(VendingMachineLevel1)]
    [InlineData(VendingMachineLevel2)]
    [InlineData($"{MakeupLevel3} bubbled")]
    [InlineData(GemLevel3)]
    public void AnItemKeepsItsStateAfterAMoveAStayInTheInventoryOrAnUndoneSale(string itemKind)
    {
        using var table = StartWithEmptyBoard(playerLevel: 2);
        // The values set below differ from 0 for machines (2) and chargeable items (1), so a save
        // that loses them is noticed.
        var item = table.PutItem(itemKind, 3, 3);
        (item.Entity.CurrentTaskIndex, item.Entity.ChargeAmount) = (
            item.Data is MachineBoardItem ? 2 : 0,
            item.Data is ChargeableBoardItem ? 1 : 0
        );
        // A spawner refills during the test.
        var isSpawner = item.Data is RechargingSpawnerBoardItem;
        var (code, state) = ($"{item.Entity}", DescribeState(item.Entity));

        table.DragAndDrop(GetScreenPositionOfCell(3, 3), GetScreenPositionOfCell(5, 6));
        RestartAndCheckItem();
        if (!item.Entity.IsBubbled)
        {
            StoreInInventoryAndTakeBack();
            RestartAndCheckItem();
        }
        if (item.IsSellable())
        {
            SellAndTakeBack();
            RestartAndCheckItem();
        }

        void StoreInInventoryAndTakeBack()
        {
            table.Drag($"{item.Entity.BoardIndex.x},{item.Entity.BoardIndex.y}", "InventoryButton");
            table.RunFor(1);
            Assert.Equal(state, DescribeState(Assert.Single(table.Board.SavedBoard.Inventory.InventoryItems)));
            table.Restart();
            // The item is fetched from the inventory after the restart, so this also proves that
            // it was saved there.
            Assert.True(table.Board.Inventory.TryTakeOut(table.Board.SavedBoard.Inventory.InventoryItems[0]));
            table.RunFor(1);
        }

        void SellAndTakeBack()
        {
            table.Board.Sales.SellItem(item);
            table.RunFor(1);
            table.Tap("UndoButton");
            table.RunFor(1);
        }

        void RestartAndCheckItem()
        {
            table.Restart();
            // Fails if the item is gone or exists twice. Items in jelly do not count, even with
            // the same code.
            item = table.Board.Items.Single(other => $"{other.Entity}" == code && !other.Entity.IsJelly);
            Assert.Equal(state, DescribeState(item.Entity));
            table.AssertSaveMatchesBoard();
        }

        // The capacity of a recharging spawner is written as 0, because it grows with time and
        // would make equal states look different.
        string DescribeState(ItemEntity saved) =>
            $"{saved} {(isSpawner ? 0 : saved.CurrentCapacity)} {saved.ChestState} {saved.SpawnerState} "
            + $"{saved.CurrentTaskIndex} {saved.ChargeAmount} {saved.IsBubbled}";
    }
}
