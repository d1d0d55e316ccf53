namespace RibbonRoom;

// The only way onto the board: an item is made of its record, and its Arrival says how it comes.
public partial class BoardController
{
    /// <summary>Brings an item to the cell that its record names; none, and nothing changes, when that cannot take it.</summary>
    /// <param name="from">Where the item is first seen; otherwise on its own cell.</param>
    public ItemController? AddItem(ItemEntity entity, ItemOrigin origin, Node? from = null)
    {
        var place = GetPosition(entity.BoardIndex);
        var refusal =
            place == null ? "Board Position Error"
            : origin == ItemOrigin.Loaded ? null
            : place.SavedPosition.Cell.IsLocked ? "Tried to generate item in locked cell: "
            : place.Item != null ? "Tried to generate item in filled cell: "
            : null;
        if (refusal != null)
        {
            LogManager.LogWarning(refusal + entity.BoardIndex);
            return null;
        }
        if (FindItemData(entity.SetID, entity.Level) is not { } data)
            return null;

        if (!(IsEventBoard && entity.IsBoxed) && ItemCollection?.IsUndiscovered(data.ToItemInfo()) == true)
        {
            ReportSpecialTaskItemLevel(data);
            if (IsInitialized)
                ReportFirstSighting(data, origin);
        }
        var item = CreateItemController(data, entity);
        if (from != null)
            item.Node.WorldPosition = from.WorldPosition;
        PlaceItem(item, place!, origin);
        if (IsInitialized)
        {
            UpdateCheckMarks();
            if (IsFull())
                IncrementFullBoardCount();
        }
        return item;
    }

    /// <summary>Brings an item from beside the board to any free cell, and saves; none when the board is full.</summary>
    /// <param name="from">The button or panel out of which it flies.</param>
    public ItemController? AddItemToFreeCell(ItemEntity entity, ItemOrigin origin, Node? from = null)
    {
        var free = GetFreePositions().ToList();
        if (free.Count == 0)
            return null;
        // What was sold returns to where it was, if nothing else has come there.
        var home = origin == ItemOrigin.FromBin ? free.Find(place => place.Coordinate == entity.BoardIndex) : null;
        entity.BoardIndex = (home ?? Rng.PickItem(free)).Coordinate;
        var item = AddItem(entity, origin, from);
        Save();
        return item;
    }

    /// <summary>Every arrival ends here, and so does every move: the item is on the place and in the record at once.</summary>
    private void PlaceItem(ItemController item, BoardPosition position, ItemOrigin origin)
    {
        position.SetItem(item);
        item.ItemRuntimeData.CellWorldPosition = position.Cell.Node.WorldPosition;
        AnimatePlacement(item, position, origin, RegisterDiscovery(item));
        FinishTutorialStepForItem(item, origin);
        ReportMoveOntoBoard(item, origin);
    }

    private ItemController CreateItemController(BoardItemData data, ItemEntity entity)
    {
        var item = ObjectPool.TakeCopy(BoardTags.ItemPoolKey)!.GetComponent<ItemController>()!;
        item.Node.SetParent(BoardContent, keepWorldTransform: false);
        item.Node.Position = GetLocalPosition(entity.BoardIndex);
        item.SetScale(0);
        try
        {
            item.Initialize(this, data, entity);
        }
        catch (Exception failure)
        {
            // What this item is made from may have left the board already, so it must not be lost.
            Log.Exception(failure);
            item.InitializePlaceholder(this, data, entity);
        }
        return item;
    }

    /// <returns>Whether it is the first of its kind that the player has, and worth telling her.</returns>
    private bool RegisterDiscovery(ItemController item)
    {
        if (ItemCollection == null)
            return false;
        var kind = item.Entity.ToItemInfo().ToUnarchivedItemInfo();
        if (item.Entity.IsJellyWithoutBox())
            ItemCollection.TryMarkSeenElsewhere(kind);
        return !item.Entity.IsInactiveItem() && ItemCollection.TryMarkFound(kind) && ShouldShowDiscoveryText(item);
    }
}
