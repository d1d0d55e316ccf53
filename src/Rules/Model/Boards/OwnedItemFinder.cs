namespace RibbonRoom;

/// <summary>The places in which a player can have items.</summary>
[Flags]
public enum ItemPlaces
{
    /// <summary>The whole board, with the items in jelly, bubbles and boxes.</summary>
    Board = 1,

    /// <summary>The items on the board that the player can use now.</summary>
    AccessibleOnBoard = 2,
    Inventory = 4,
    SpawnerShelf = 8,
    RewardsArea = 16,
}

public static class OwnedItemFinder
{
    /// <summary>Returns the player's items in these places, in the order of <see cref="ItemPlaces"/>.</summary>
    public static IEnumerable<ItemInfo> GetOwnedItems(this ISavedBoard board, ItemPlaces places)
    {
        IEnumerable<ItemEntity?> items = [];
        if (places.HasFlag(ItemPlaces.Board))
            items = items.Concat(board.Positions.Select(position => position?.Item));
        if (places.HasFlag(ItemPlaces.AccessibleOnBoard))
            items = items.Concat(board.Positions.Select(position => position.FindAccessibleItem()));
        if (places.HasFlag(ItemPlaces.Inventory))
            items = items.Concat(board.Inventory.InventoryItems);
        if (places.HasFlag(ItemPlaces.SpawnerShelf))
            items = items.Concat(board.Inventory.GetSpawnersOnShelf());
        var wonItems = places.HasFlag(ItemPlaces.RewardsArea) ? board.RewardsAreaItems : [];
        return items.OfType<ItemEntity>().Select(item => item.ToItemInfo()).Concat(wonItems.Select(won => won.ToItemInfo()));
    }

    public static int GetOwnedItemCount(this ISavedBoard board, int level, int itemSetId) =>
        board.CountItems(ItemPlaces.AccessibleOnBoard | ItemPlaces.Inventory | ItemPlaces.RewardsArea, level, itemSetId);

    public static int GetAccessibleBoardItemCount(this ISavedBoard board, int level, int itemSetId) =>
        board.CountItems(ItemPlaces.AccessibleOnBoard, level, itemSetId);

    private static int CountItems(this ISavedBoard board, ItemPlaces places, int level, int itemSetId)
    {
        var savedItem = new ItemInfo(itemSetId, level).ToSavedItem();
        return board.GetOwnedItems(places).Count(item => item == savedItem);
    }
}
