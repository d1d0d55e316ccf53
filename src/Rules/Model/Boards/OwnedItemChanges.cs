using System.Runtime.InteropServices;

namespace RibbonRoom;

/// <summary>Notices when the player has other items than before, or can use other items on the board.</summary>
public sealed class OwnedItemChanges
{
    private List<(ItemInfo Item, ItemPlaces Place)> _items = [],
        _previousItems = [];

    /// <summary>Compares the save with the last call. This allocates no memory, because it is called in every frame.</summary>
    public bool HaveItemsChanged(ISavedBoard board)
    {
        (_items, _previousItems) = (_previousItems, _items);
        _items.Clear();
        foreach (var position in board.Positions)
            if (position.FindAccessibleItem() is { } item)
                _items.Add((item.ToItemInfo(), ItemPlaces.AccessibleOnBoard));
        foreach (var item in board.Inventory.InventoryItems)
            _items.Add((item.ToItemInfo(), ItemPlaces.Inventory));
        return !CollectionsMarshal.AsSpan(_items).SequenceEqual(CollectionsMarshal.AsSpan(_previousItems));
    }
}
