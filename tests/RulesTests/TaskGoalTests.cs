/*
 * Checks how the goals of a task are matched with the player's items on the board and in the
 * inventory. Both tests start with one fitting item in each place and a task for three, so one
 * goal stays without an item.
 */
namespace RulesTests;

public sealed class TaskGoalTests : RulesTestBase
{
    private static CustomerTask CreateTaskForThreeMakeUpItems() => new() { Goals = [new(ItemSetIDs.MakeUp, 3, 3)], KeepOldItem = true };

    private static void PutOneItemOnBoardAndOneInInventory()
    {
        PutItemsOnBoard("11_3");
        Player.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new(ItemSetIDs.MakeUp, 3), "extra"));
    }

    [Fact]
    public void NoItemIsUsedForTwoGoals()
    {
        PutOneItemOnBoardAndOneInInventory();
        var task = CreateTaskForThreeMakeUpItems();
        // The single goal for three items yields three results. Two items are found, and the third
        // place is null instead of repeating one of them.
        Assert.Equal([ItemPlaces.AccessibleOnBoard, ItemPlaces.Inventory, null], task.FindItemsForGoals(Player).Select(goal => goal.Place));
        Assert.False(task.CanBeCompleted(Player));
        PutItemsOnBoard("11_3", "11_3");
        Assert.True(task.CanBeCompleted(Player));
    }

    /// <summary>When an item chain is archived, the player's items get other set IDs.</summary>
    [Fact]
    public void ItemsAreAlsoFoundAfterTheirChainIsArchived()
    {
        PutOneItemOnBoardAndOneInInventory();
        var chains = CurrentGame.ItemChains;
        Player.User.Level = chains.FindChainVersionOfItemSet(ItemSetIDs.MakeUp)!.ArchivedAtPlayerLevel;
        new ItemChainArchiver(chains).ArchiveChainVersionsAtPlayerLevel(Player.User.Level);
        // Makes sure that archiving really changed the ID. The task below still names the old set,
        // so its goals can only be met by following that change.
        Assert.NotEqual(ItemSetIDs.MakeUp, Player.Inventory.InventoryItems[0].SetID);
        Assert.Equal(
            [ItemPlaces.AccessibleOnBoard, ItemPlaces.Inventory, null],
            CreateTaskForThreeMakeUpItems().FindItemsForGoals(Player).Select(goal => goal.Place)
        );
    }
}
