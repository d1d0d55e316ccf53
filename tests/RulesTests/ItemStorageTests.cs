/*
 * Checks the rules for moving an item between the board and the inventory. PredictOutcome names
 * the result for an item, TryStore moves the item from its cell into the inventory, and TakeOut
 * puts it on a given cell. The Storage property creates a new object at each use, so whatever
 * TakeOut needs from TryStore has to be kept outside that object, such as in the player's save.
 */
namespace RulesTests;

public sealed class ItemStorageTests : RulesTestBase
{
    private const string Makeup = "11_3",
        Spawner = "10_4",
        WoodenChest = "111_1";

    private static ItemStorage Storage => new(Player, Board, Player);

    /// <summary>
    /// One level below the unlock level, storing is refused. Starting at exactly that level lets
    /// the other cases reach their own obstacle.
    /// </summary>
    public ItemStorageTests() => Player.User.Level = ItemStorage.UnlockLevel;

    [Theory]
    [InlineData("new player", StorageOutcome.Refused)]
    [InlineData("item in jelly", StorageOutcome.Refused)]
    [InlineData("charging chest", StorageOutcome.NotStorable)]
    [InlineData("full inventory", StorageOutcome.InventoryFull)]
    [InlineData("free slot", StorageOutcome.Stored)]
    public void AnItemCanOnlyBeStoredIfNothingPreventsIt(string situation, StorageOutcome outcome)
    {
        var position = PutItemOnBoard(situation == "charging chest" ? WoodenChest : Makeup);
        switch (situation)
        {
            case "new player":
                Player.User.Level = ItemStorage.UnlockLevel - 1;
                break;
            case "item in jelly":
                position.Item!.IsJelly = true;
                break;
            case "charging chest":
                position.Item!.ChestState = ChestState.CHARGING;
                break;
            case "full inventory":
                // A size of 0 makes even an inventory without items count as full.
                Player.Inventory.InventorySize = 0;
                break;
        }
        Assert.Equal(outcome, Storage.PredictOutcome(position.Item!, GetData(position.Item!)));
    }

    [Fact]
    public void AStoredItemLeavesItsCellAndComesBackToAnother()
    {
        // Taking the item out to another cell shows that BoardIndex follows the new cell and does
        // not keep the old one.
        var (oldPosition, newPosition) = (PutItemOnBoard(Makeup), Player.Positions[^1]);
        var item = oldPosition.Item!;
        Assert.True(Storage.TryStore(oldPosition, GetData(item)));
        Assert.Null(oldPosition.Item);
        Assert.Equal([item], Player.Inventory.InventoryItems);

        Storage.TakeOut(item, GetData(item), newPosition);
        Assert.Same(item, newPosition.Item);
        Assert.Equal(newPosition.Index, item.BoardIndex);
        Assert.Empty(Player.Inventory.InventoryItems);
    }

    [Fact]
    public void AnItemStaysOnItsCellIfTheInventoryIsFull()
    {
        var position = PutItemOnBoard(Makeup);
        Player.Inventory.InventorySize = 0;
        Assert.False(Storage.TryStore(position, GetData(position.Item!)));
        Assert.NotNull(position.Item);
        Assert.Empty(Player.Inventory.InventoryItems);
    }

    [Fact]
    public void AnEmptySpawnerKeepsItsRemainingRechargeTimeWhileItIsStored()
    {
        const int RemainingSeconds = 90;
        var position = PutItemOnBoard(Spawner);
        var spawner = position.Item!;
        spawner.SpawnerState = SpawnerState.NO_CAPACITY;
        spawner.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + RemainingSeconds * 1000;
        Storage.TryStore(position, GetData(spawner));
        // The finish time is a point in time, so it has to be moved by the time in storage. With
        // 90 seconds left and 600 seconds stored, an unchanged finish time would lie 510 seconds
        // in the past, but 90,000 ms must still remain after TakeOut.
        PassTime(seconds: 600);
        Storage.TakeOut(spawner, GetData(spawner), position);
        Assert.Equal(RemainingSeconds * 1000, spawner.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds());
    }

    private static BoardItemData GetData(ItemEntity item) => Board.GetItemData(item.ToItemInfo())!;
}
