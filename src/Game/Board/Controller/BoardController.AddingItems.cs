namespace RibbonRoom;

// Adds items to the save, and then shows them. The <see cref="ItemOrigin"/> of an item decides how it appears, for example by flying from a
// button.
public partial class BoardController
{
    /// <summary>Adds the item to the cell that is saved in its entity. Returns null and changes nothing if that is not possible.</summary>
    /// <param name="sourceNode">The node at which the item appears. By default the item appears on its own cell.</param>
    public ItemController? AddItem(ItemEntity entity, ItemOrigin origin, Node? sourceNode = null)
    {
        var position = GetBoardPosition(entity.BoardIndex);
        var error = FindItemPlacementError(position, entity, origin);
        if (error != null)
        {
            LogManager.LogWarning(error + entity.BoardIndex);
            return null;
        }
        if (FindItemData(entity.SetID, entity.Level) == null)
            return null;
        if (position!.SavedPosition.Item != entity)
            BoardPositionEntity.SetItems((position.SavedPosition, entity));
        return ShowSavedItem(position, origin, sourceNode);
    }

    /// <summary>Creates the view of an item that is already saved on this position.</summary>
    private ItemController? ShowSavedItem(BoardPosition position, ItemOrigin origin, Node? sourceNode = null)
    {
        var entity = position.SavedPosition.Item!;
        var data = FindItemData(entity.SetID, entity.Level)!;
        FollowUp.Run(() => ReportNewlyDiscoveredItem(data, entity, origin));
        if (origin == ItemOrigin.Loaded)
            CreateAndPlaceItem(data, position, origin, sourceNode);
        else
            ShowWithoutAnimationIfThisFails(position, () => CreateAndPlaceItem(data, position, origin, sourceNode));
        if (IsInitialized)
        {
            FollowUp.Run(UpdateItemCheckMarks);
            // Only the last of several new items counts, although the others are already saved.
            var hasEveryCellAnItem = _positions.TrueForAll(other => other.Item != null || other.SavedPosition.Cell.IsLocked);
            if (hasEveryCellAnItem)
                FollowUp.Run(CountFullBoardInSessionSummary);
        }
        return position.Item;
    }

    private void CreateAndPlaceItem(BoardItemData data, BoardPosition position, ItemOrigin origin, Node? sourceNode)
    {
        var item = CreateItemController(data, position.SavedPosition.Item!);
        if (sourceNode != null)
            item.Node.WorldPosition = sourceNode.WorldPosition;
        PlaceItem(item, position, origin);
    }

    /// <summary>Places a view. If an error interrupts this, the saved item gets a new view, which appears on its cell immediately.</summary>
    private void ShowWithoutAnimationIfThisFails(BoardPosition position, Action placeItemView)
    {
        try
        {
            placeItemView();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction($"An item cannot be placed on {position.Coordinate}", failure);
            FollowUp.Run(() =>
            {
                if (position.Item is { } brokenView)
                    ReturnItemToPool(brokenView);
                var entity = position.SavedPosition.Item!;
                CreateAndPlaceItem(FindItemData(entity.SetID, entity.Level)!, position, ItemOrigin.Loaded, sourceNode: null);
            });
        }
    }

    private static string? FindItemPlacementError(BoardPosition? position, ItemEntity entity, ItemOrigin origin)
    {
        if (position == null)
            return "Board Position Error";
        if (origin == ItemOrigin.Loaded)
            return null;
        if (position.SavedPosition.Cell.IsLocked)
            return "Tried to generate item in locked cell: ";
        return position.IsFree || position.SavedPosition.Item == entity && position.Item == null
            ? null
            : "Tried to generate item in filled cell: ";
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
    public ItemController? AddItemToFreeCell(ItemEntity entity, ItemOrigin origin)
    {
        if (PickFreePosition() is not { } position)
            return null;
        entity.BoardIndex = position.Index;
        var item = AddItem(entity, origin);
        SavePlayerData();
        return item;
    }

    /// <summary>
    /// Picks a cell for an item that comes from outside the board. Whoever moves the item saves it there in the same step in which it leaves
    /// its old place. Returns null if the board is full.
    /// </summary>
    /// <param name="preferredCell">The cell to use if it is free.</param>
    public BoardPositionEntity? PickFreePosition(Coordinate? preferredCell = null)
    {
        var freePositions = GetFreePositions().ToList();
        if (freePositions.Count == 0)
            return null;
        var preferredPosition = preferredCell is { } cell ? freePositions.Find(position => position.Coordinate == cell) : null;
        return (preferredPosition ?? Rng.PickElement(freePositions)).SavedPosition;
    }

    /// <summary>Shows an item that was moved to the board in the save.</summary>
    private void ShowItemFromOutside(ItemEntity entity, ItemOrigin origin, Node? sourceNode)
    {
        if (GetBoardPosition(entity.BoardIndex) is not { Item: null } position || position.SavedPosition.Item != entity)
            return;
        ShowSavedItem(position, origin, sourceNode);
        SavePlayerData();
    }

    private void PlaceItem(ItemController item, BoardPosition position, ItemOrigin origin)
    {
        position.SetItem(item);
        item.ItemRuntimeData.CellWorldPosition = position.Cell.Node.WorldPosition;
        var showsDiscoveryText = false;
        FollowUp.Run(() => showsDiscoveryText = TryMarkFoundInItemCollection(item) && ShouldShowNewItemFoundText(item));
        AnimateItemPlacement(item, position, origin, showsDiscoveryText);
        FollowUp.Run(() => NotifyTutorialOfPlacedItem(item, origin));
        FollowUp.Run(() => ReportItemMovedOntoBoard(item, origin));
        if (origin == ItemOrigin.FromBag)
            FollowUp.Run(() => InventoryRetrievalHighlights.PrepareHighlight(item));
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
