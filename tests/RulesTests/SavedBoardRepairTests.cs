/*
 * Checks how SavedBoardRepair adapts a save to content that has changed, such as a smaller board
 * or removed items. Each test puts something invalid into the player's save, runs the repair and
 * reads the save again.
 */
namespace RulesTests;

public sealed class SavedBoardRepairTests : RulesTestBase
{
    private const int UnknownItemSet = 987;

    private static SavedBoardRepair Repair => new(Player, Player, Board);

    private static IEnumerable<string> ItemsInRewardsArea => Player.User.ActiveRewards.Select(won => $"{won.ToItemInfo()}");

    [Fact]
    public void ItemsOutsideOfASmallerBoardMoveToTheRewardsArea()
    {
        // Rows count from 0, so the row with the number RowCount is the first one outside of the
        // board.
        var outside = new Coordinate(0, Board.RowCount);
        var item = ItemEntityFactory.Create(new ItemInfo(ItemSetIDs.MakeUp, 3), "extra", outside);
        Player.Positions.Add(new(outside, new(outside), item));
        Repair.MoveOutOfBoundsItemsToRewardsArea();
        Assert.Equal(["11_3"], ItemsInRewardsArea);
        // The position itself must be removed as well, not only its item.
        Assert.Equal(Board.ColumnCount * Board.RowCount, Player.Positions.Count);
    }

    [Fact]
    public void AnUnknownItemBecomesTheLastOfItsSetOrAGem()
    {
        var levelCount = Board.FindItems(ItemSetIDs.MakeUp)!.Count;
        // One level too many in a known set falls back to the last level, while an unknown set
        // leaves nothing to fall back to and gives a gem.
        Player.User.ActiveRewards.Add(new(ItemSetIDs.MakeUp, levelCount + 1));
        Player.User.ActiveRewards.Add(new(UnknownItemSet, 1));
        Player.Inventory.InventoryItems.Add(new() { SetID = UnknownItemSet, Level = 2 });
        Repair.ReplaceUnknownRewardsAreaItems();
        Repair.RepairInventory();
        ItemInfo gem = new((int)CollectableType.Gem, 1);
        Assert.Equal([$"11_{levelCount}", $"{gem}"], ItemsInRewardsArea);
        Assert.Equal(gem, Player.Inventory.InventoryItems.Single().ToItemInfo());
    }
}
