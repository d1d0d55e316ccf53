/*
 * Plays drags on a BoardTestGame and checks the resulting cells, warnings, machine charge and
 * inventory. DragAndDrop performs a complete drop, Drag is used where a test steps in while a
 * merge is running, and PressPointer, MovePointerTo and ReleasePointer where something happens
 * while the item is held. Tests that call StartWithEmptyBoard place their own items. The inventory
 * tests share a helper that expects its item on 6,6. Several tests end by comparing the save with
 * the board, because an item could look right on the screen and still be saved wrongly.
 */
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public class ItemDropTests
{
    [Fact]
    public void TwoItemsMergeIntoOneThatKeepsBothRewardHistories()
    {
        // A new game has a Makeup1 in each of the cells 1,5 and 2,5.
        using var table = new BoardTestGame();
        table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));

        Assert.Equal($"items/{MakeupLevel2}", table.FindItem(2, 5)!.ItemIcon.Picture.Sprite!.Name);
        // The sprite is checked before the restart and the codes and history after it, so the
        // merge must be both shown and saved.
        table.Restart();
        Assert.Null(table.FindItem(1, 5));
        Assert.Equal(MakeupLevel2, table.GetItemCodeInCell(2, 5));
        var history = table.FindItem(2, 5)!.Entity.RewardHistoryEntity!.HistoryRecordList;
        // The merged item keeps the history of both original items.
        const int OriginalItems = 2;
        // One entry amount from each original: 1 + 1 = 2. A sum of 1 would mean that one history
        // was dropped.
        Assert.Equal(OriginalItems, history.Sum(entry => entry.Amount));
    }

    [Fact]
    public void ADraggedItemReturnsToItsCellWhenTheWindowIsMinimized()
    {
        // A new game has a Makeup1 in each of the cells 1,5 and 2,5.
        using var table = new BoardTestGame();
        table.PressPointer(GetScreenPositionOfCell(1, 5));
        table.MovePointerTo(GetScreenPositionOfCell(2, 5));
        // The pointer is still down at this point, so minimizing the window is what has to end the
        // drag.
        table.MinimizeWindowFor(5);
        table.RunFor(0.5f);
        // The pointer no longer drags the item.
        table.MovePointerTo(GetScreenPositionOfCell(4, 5));
        Assert.Equal(MakeupLevel1, table.GetItemCodeInCell(1, 5));
        Assert.Equal(MakeupLevel1, table.GetItemCodeInCell(2, 5));
        var item = table.FindItem(1, 5)!;
        // The item code only tells which cell owns the item. Comparing positions shows that it is
        // also drawn there and not where the pointer left it.
        Assert.Equal(item.GetCell().Node.WorldPosition, item.Node.WorldPosition);

        table.ReleasePointer();
        // The interrupted drag must not leave the item locked: a normal drag afterwards still
        // merges it.
        table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));
        Assert.Equal(MakeupLevel2, table.GetItemCodeInCell(2, 5));
    }

    [Fact]
    public void AnItemThatStopsBeingDraggableDuringADragIsDroppedAndCanStillBeTapped()
    {
        using var table = StartWithEmptyBoard();
        var item = table.PutItem(MakeupLevel1, 1, 5);
        table.PressPointer(GetScreenPositionOfCell(1, 5));
        table.MovePointerTo(GetScreenPositionOfCell(2, 5));
        // The block covers only the release and ends with this statement, so the later tap meets
        // an unrestricted item. Releasing must still put the item on 2,5, where it was held, and
        // not leave it hanging.
        using (table.Board.ItemInputBlocks.Block(table.Board, _ => AllowedItemInput.Select))
            table.ReleasePointer();
        table.RunFor(0.5f);

        Assert.Same(item, table.FindItem(2, 5));
        // Created only after the drop, so events from the drag are not counted.
        var taps = new RecordedBusEvents<ItemClicked>();
        table.Tap(GetScreenPositionOfCell(2, 5));
        Assert.Single(taps);
        table.AssertSaveMatchesBoard();
    }

    /// <summary>
    /// The dragged item starts in column 1, the other item lies in column 2. The outcome lists columns 1 to 3, and any warning text.
    /// </summary>
    [Fact]
    public void EachKindOfDropHasTheExpectedResult()
    {
        (string Case, string Dragged, string? Other, float DropX, string Outcome)[] drops =
        [
            ("own cell", MakeupLevel1, null, 1.3f, $"{MakeupLevel1}||"),
            ("free cell", MakeupLevel1, null, 2, $"|{MakeupLevel1}|"),
            ("edge of a free cell", MakeupLevel1, null, 1.48f, $"|{MakeupLevel1}|"),
            ("spawner on a free cell", MakeupBagLevel4, null, 2, $"|{MakeupBagLevel4}|"),
            ("spawner on the edge of a free cell", MakeupBagLevel4, null, 1.48f, $"{MakeupBagLevel4}||"),
            ("twin", MakeupLevel1, MakeupLevel1, 2, $"|{MakeupLevel2}|"),
            ("other item", MakeupLevel1, HairLevel1, 2, $"{HairLevel1}|{MakeupLevel1}|"),
            ("edge of another item", MakeupLevel1, HairLevel1, 1.48f, $"{HairLevel1}|{MakeupLevel1}|"),
            ("spawner on the edge of another item", MakeupBagLevel4, HairLevel1, 1.48f, $"{MakeupBagLevel4}|{HairLevel1}|"),
            ("twin of the top level", MakeupLevel9, MakeupLevel9, 2, $"{MakeupLevel9}|{MakeupLevel9}|"),
            ("twin in jelly", MakeupLevel1, $"{MakeupLevel1} jelly", 2, $"|{MakeupLevel2}|"),
            ("other item in jelly, near home", MakeupLevel1, $"{HairLevel1} jelly", 1.8f, $"{MakeupLevel1}|{HairLevel1}|"),
            ("other item in jelly, near a free cell", MakeupLevel1, $"{HairLevel1} jelly", 2.3f, $"|{HairLevel1}|{MakeupLevel1}"),
            ("boxed twin", MakeupLevel1, $"{MakeupLevel1} boxed", 1.8f, $"{MakeupLevel1}|{MakeupLevel1}|"),
            ("bubbled twin", MakeupLevel1, $"{MakeupLevel1} bubbled", 2, $"{MakeupLevel1}|{MakeupLevel1}|"),
            ("out of a bubble", $"{MakeupLevel1} bubbled", MakeupLevel1, 2, $"{MakeupLevel1}|{MakeupLevel1}|"),
            ("out of jelly", $"{MakeupLevel1} jelly", MakeupLevel1, 2, $"{MakeupLevel1}|{MakeupLevel1}|"),
            ("waiting chests", PinkChest, PinkChest, 2, $"|{BigPinkChest}|"),
            ("charged chest", PinkChest, $"{PinkChest} charged", 2, $"{PinkChest}|{PinkChest}| “These won’t merge”"),
            ("last charge of a machine", TokenLevel1, VendingMachineLevel1, 2, $"|{VendingMachineLevel2}|"),
            ("full machine", TokenLevel1, $"{VendingMachineLevel2} full", 2, $"{VendingMachineLevel2}|{TokenLevel1}| “Fully charged!”"),
            ("machine in a bubble", TokenLevel1, $"{VendingMachineLevel1} bubbled", 2, $"{VendingMachineLevel1}|{TokenLevel1}|"),
            ("beside the board", MakeupLevel1, null, -0.68f, $"{MakeupLevel1}||"),
        ];
        using var table = StartWithEmptyBoard();
        foreach (var (name, dragged, other, dropX, outcome) in drops)
        {
            // The rows share one board, and leftovers from the previous row would change the
            // outcome.
            table.Board.Placer.RemoveItemsWhere(_ => true);
            table.PutItem(dragged, 1, 5);
            if (other != null)
                table.PutItem(other, 2, 5);
            // For an item that cannot be displaced, the side of the drop decides. Over jelly in
            // column 2, a drop at 1.8 sends the item home to column 1, but at 2.3 it goes on to
            // the free column 3.
            table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(dropX, dropX < 0 ? 8.2f : 5));

            // Joins the texts of all active warnings, each with a leading space and quotes, as the
            // outcomes spell them. Without a warning the result is empty and the outcome ends with
            // the last bar.
            var warning = string.Concat(
                Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true).Select(toast => $" “{toast.Text.Text}”")
            );
            // For "full machine" the machine and the token have swapped, so the machine is listed
            // first, then the token, then an empty column 3 and the warning.
            Assert.Equal(
                (name, outcome),
                (name, $"{table.GetItemCodeInCell(1, 5)}|{table.GetItemCodeInCell(2, 5)}|{table.GetItemCodeInCell(3, 5)}{warning}")
            );
            // Waits until the warning is gone, because the next row collects every active warning
            // again.
            if (warning != "")
                table.RunFor(3);
            table.AssertSaveMatchesBoard();
        }
    }

    /// <summary>Two items swap places only if their cells are neighbors.</summary>
    [Fact]
    public void AnItemDroppedFromFarAwayMovesTheOtherItemToANeighboringCell()
    {
        using var table = StartWithEmptyBoard();
        table.PutItem(MakeupLevel1, 0, 5);
        var displaced = table.PutItem(HairLevel1, 5, 5);
        table.DragAndDrop(GetScreenPositionOfCell(0, 5), GetScreenPositionOfCell(5, 5));

        Assert.Equal(MakeupLevel1, table.GetItemCodeInCell(5, 5));
        // The dragged item came from five columns away. The displaced one must therefore lie right
        // beside 5,5 and not on the vacated cell 0,5.
        Assert.Equal(1, Coordinate.Distance(new Coordinate(5, 5), displaced.Entity.BoardIndex));
    }

    [Fact]
    public void ATokenChargesAMachineOnlyWhenItIsDropped()
    {
        using var table = StartWithEmptyBoard();
        // Read while the token is being placed, because the drop uses it up.
        var chargeOfToken = MergeRules.GetMachineChargeOfItem(table.PutItem(TokenLevel1, 1, 5).Data);
        var machine = table.PutItem(VendingMachineLevel2, 2, 5).Entity;
        const int ChargeBefore = 1;
        machine.CurrentCapacity = ChargeBefore;
        table.PressPointer(GetScreenPositionOfCell(1, 5));
        table.MovePointerTo(GetScreenPositionOfCell(2, 5));
        // The token is held over the machine but not released, so the charge must still be 1.
        Assert.Equal(ChargeBefore, machine.CurrentCapacity);

        table.ReleasePointer();
        table.RunFor(0.5f);
        Assert.Equal(ChargeBefore + chargeOfToken, machine.CurrentCapacity);
    }

    [Fact]
    public void AnItemReturnsToItsCellIfTheInventoryIsFull()
    {
        using var table = StartWithEmptyBoard(playerLevel: 2);
        table.PutItem(WoodenChest, 6, 6);
        const int NoSlots = 0;
        // Player level 2 is set above because level 1 refuses items anyway. With zero slots, the
        // lack of space is the only reason left.
        table.Board.SavedBoard.Inventory.InventorySize = NoSlots;
        AssertItemCannotBeDraggedIntoInventory(table);
    }

    [Fact]
    public void AChargingChestCannotBePutIntoTheInventory()
    {
        using var table = StartWithEmptyBoard(playerLevel: 2);
        // The inventory keeps its normal size here, so the state of the chest is what causes the
        // refusal.
        table.PutItem(WoodenChest, 6, 6).Charging.SetChestState(ChestState.CHARGING);
        AssertItemCannotBeDraggedIntoInventory(table);
    }

    [Fact]
    public void AtPlayerLevel1NoItemCanBePutIntoTheInventory()
    {
        using var table = StartWithEmptyBoard(playerLevel: 1);
        // The chest is not charging and the inventory size is untouched, so only the player level
        // differs from a drop that would be accepted.
        table.PutItem(WoodenChest, 6, 6);
        AssertItemCannotBeDraggedIntoInventory(table);
    }

    /// <summary>
    /// Requires an item on 6,6 and a reason for refusal that the caller has already set up. The
    /// drop must leave the inventory empty and the very same item on its cell.
    /// </summary>
    private static void AssertItemCannotBeDraggedIntoInventory(BoardTestGame game)
    {
        var item = game.FindItem(6, 6);
        game.DragAndDrop(GetScreenPositionOfCell(6, 6), game.GetScreenPosition("InventoryButton"));
        Assert.Empty(game.Board.SavedBoard.Inventory.InventoryItems);
        // Assert.Same accepts two nulls, so without this check an empty cell 6,6 would pass.
        Assert.NotNull(item);
        Assert.Same(item, game.FindItem(6, 6));
        // A refused drop must not leave the pointer blocked, or the player could do nothing more.
        Assert.False(Pointer.IsBlocked);
        game.AssertSaveMatchesBoard();
    }

    [Fact]
    public void AnItemStaysOnItsCellIfItsMergePartnerVanishesDuringTheMerge()
    {
        using var table = StartWithEmptyBoard();
        table.PutItem(MakeupLevel1, 1, 5);
        table.PutItem(MakeupLevel1, 2, 5);
        table.Drag(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));
        // The partner is removed after the drop but before the game runs on, so the merge has no
        // target when it should finish.
        table.Board.Placer.RemoveItemAt(new Coordinate(2, 5));
        table.RunFor(0.8f);

        // The dragged item must be neither lost nor left between cells, but back on its own cell.
        Assert.Equal(MakeupLevel1, table.GetItemCodeInCell(1, 5));
        table.AssertSaveMatchesBoard();
    }

    [Fact]
    public void AMergedItemCanBeDraggedDuringItsMergeAnimation()
    {
        using var table = StartWithEmptyBoard();
        table.PutItem(MakeupLevel1, 1, 5);
        table.PutItem(MakeupLevel1, 2, 5);
        table.PutItem(MakeupLevel2, 3, 5);
        table.Drag(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));
        // Waits only until the cell reports the new code, not until the animation ends, so the
        // next drag starts in the middle of it.
        table.RunUntil(() => table.GetItemCodeInCell(2, 5) == MakeupLevel2);
        table.DragAndDrop(GetScreenPositionOfCell(2, 5), GetScreenPositionOfCell(3, 5));

        // The second merge joins the fresh level 2 item with the one placed on 3,5, which gives
        // level 3.
        Assert.Equal(MakeupLevel3, table.GetItemCodeInCell(3, 5));
        table.AssertSaveMatchesBoard();
    }
}
