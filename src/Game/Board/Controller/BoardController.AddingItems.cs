namespace RibbonRoom;

// The <see cref="ItemOrigin"/> of an item decides how it appears, for example by flying from a button.
public partial class BoardController
{
    /// <summary>Adds the item to the cell that is saved in its entity. Returns null and changes nothing if that is not possible.</summary>
    /// <param name="sourceNode">The node at which the item appears. By default the item appears on its own cell.</param>
    public ItemController? AddItem(ItemEntity entity, ItemOrigin origin, Node? sourceNode = null)
    {
        var position = GetBoardPosition(entity.BoardIndex);
        var error = FindItemPlacementError(position, origin);
        if (error != null)
        {
            LogManager.LogWarning(error + entity.BoardIndex);
            return null;
        }
        var data = FindItemData(entity.SetID, entity.Level);
        if (data == null)
            return null;

        ReportNewlyDiscoveredItem(data, entity, origin);
        var item = CreateItemController(data, entity);
        if (sourceNode != null)
            item.Node.WorldPosition = sourceNode.WorldPosition;
        PlaceItem(item, position!, origin);
        if (IsInitialized)
        {
            UpdateItemCheckMarks();
            if (IsFull())
                CountFullBoardInSessionSummary();
        }
        return item;
    }

    private static string? FindItemPlacementError(BoardPosition? position, ItemOrigin origin)
    {
        if (position == null)
            return "Board Position Error";
        if (origin == ItemOrigin.Loaded)
            return null;
        if (position.SavedPosition.Cell.IsLocked)
            return "Tried to generate item in locked cell: ";
        return position.Item != null ? "Tried to generate item in filled cell: " : null;
    }

    private void ReportNewlyDiscoveredItem(BoardItemData data, ItemEntity entity, ItemOrigin origin)
    {
        var isHidden = IsEventBoard && entity.IsBoxed;
        if (isHidden || ItemCollection?.IsUndiscovered(data.ToItemInfo()) != true)
            return;
        ReportSpecialTaskItemLevel(data);
        if (IsInitialized)
            ReportDiscoveredSpawnerOrCurrency(data, origin);
    }

    /// <summary>Returns null if the board is full.</summary>
    public ItemController? AddItemToFreeCell(ItemEntity entity, ItemOrigin origin, Node? sourceNode = null)
    {
        var freePositions = GetFreePositions().ToList();
        if (freePositions.Count == 0)
            return null;

        // If the player sold the item and undoes the sale, it returns to its old cell if that is still free.
        var oldPosition = origin == ItemOrigin.FromBin ? freePositions.Find(position => position.Coordinate == entity.BoardIndex) : null;
        var newPosition = oldPosition ?? Rng.PickElement(freePositions);
        entity.BoardIndex = newPosition.Coordinate;
        var item = AddItem(entity, origin, sourceNode);
        SavePlayerData();
        return item;
    }

    private void PlaceItem(ItemController item, BoardPosition position, ItemOrigin origin)
    {
        position.SetItem(item);
        item.ItemRuntimeData.CellWorldPosition = position.Cell.Node.WorldPosition;
        var showsDiscoveryText = TryMarkFoundInItemCollection(item) && ShouldShowNewItemFoundText(item);
        AnimateItemPlacement(item, position, origin, showsDiscoveryText);
        NotifyTutorialOfPlacedItem(item, origin);
        ReportItemMovedOntoBoard(item, origin);
        if (origin == ItemOrigin.FromBag)
            InventoryRetrievalHighlights.PrepareHighlight(item);
    }

    private ItemController CreateItemController(BoardItemData data, ItemEntity entity)
    {
        var item = ObjectPool.TakeViewCopy(NodeTagsAndPoolKeys.ItemPoolKey)!.GetComponent<ItemController>()!;
        item.Node.SetParent(BoardItemsParent, keepWorldTransform: false);
        item.Node.Position = GetLocalPosition(entity.BoardIndex);
        item.SetScale(0);
        try
        {
            item.Initialize(this, data, entity);
        }
        catch (Exception failure)
        {
            // If the initialization fails, only the item's picture is shown. Otherwise, an item that was just merged would be lost.
            Log.Exception(failure);
            item.InitializeAsPictureOnly(this, data, entity);
        }
        return item;
    }

    /// <returns>True if the player has found this kind of item for the first time.</returns>
    private bool TryMarkFoundInItemCollection(ItemController item)
    {
        if (ItemCollection == null)
            return false;
        var kind = item.Entity.ToItemInfo().ToOriginalOfArchivedItem();
        if (item.Entity.IsInJellyButNotInBox())
        {
            ItemCollection.TryMarkSeenButNotObtained(kind);
            return false;
        }
        if (item.Entity.IsInBubbleOrBox())
            return false;
        return ItemCollection.TryMarkObtained(kind);
    }
}
