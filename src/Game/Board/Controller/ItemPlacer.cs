namespace RibbonRoom;

/// <summary>Adds items to the board and removes them. Each change is first made in the save and then shown.</summary>
public sealed class ItemPlacer(
    BoardSession session,
    BoardGrid grid,
    BoardActionReports reports,
    BoardTutorial tutorial,
    SpawnerControl spawnerControl,
    BoardScreenParts screenParts,
    ItemMarks itemMarks,
    ItemSelection selection,
    ItemPlacementAnimator placementAnimator,
    Node itemsParent,
    InventoryRetrievalHighlights retrievalHighlights,
    ViewPool itemPool,
    BoardController board
)
{
    /// <summary>Adds the item to the cell that is saved in its entity. Returns null and changes nothing if that is not possible.</summary>
    /// <param name="sourceNode">The node at which the item appears. By default the item appears on its own cell.</param>
    public ItemController? AddItem(ItemEntity entity, ItemOrigin origin, Node? sourceNode = null)
    {
        var position = grid.GetBoardPosition(entity.BoardIndex);
        var error = FindItemPlacementError(position, entity, origin);
        if (error != null)
        {
            LogManager.LogWarning(error + entity.BoardIndex);
            return null;
        }
        if (session.FindItemData(entity.SetID, entity.Level) == null)
            return null;
        if (position!.SavedPosition.Item != entity)
            BoardPositionEntity.SetItems((position.SavedPosition, entity));
        return ShowSavedItem(position, origin, sourceNode);
    }

    /// <summary>Creates the view of an item that is already saved on this position.</summary>
    public ItemController? ShowSavedItem(BoardPosition position, ItemOrigin origin, Node? sourceNode = null)
    {
        var entity = position.SavedPosition.Item!;
        var data = session.FindItemData(entity.SetID, entity.Level)!;
        FollowUp.Run(() => ReportNewlyDiscoveredItem(data, entity, origin));
        if (origin == ItemOrigin.Loaded)
            CreateAndPlaceItem(data, position, origin, sourceNode);
        else
            ShowWithoutAnimationIfThisFails(position, () => CreateAndPlaceItem(data, position, origin, sourceNode));
        if (session.IsInitialized)
        {
            FollowUp.Run(itemMarks.UpdateItemCheckMarks);
            // Only the last of several new items counts, although the others are already saved.
            var hasEveryCellAnItem = grid.Positions.TrueForAll(other => other.Item != null || other.SavedPosition.Cell.IsLocked);
            if (hasEveryCellAnItem)
                FollowUp.Run(reports.CountFullBoardInSessionSummary);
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
    public void ShowWithoutAnimationIfThisFails(BoardPosition position, Action placeItemView)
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
                CreateAndPlaceItem(session.FindItemData(entity.SetID, entity.Level)!, position, ItemOrigin.Loaded, sourceNode: null);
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
        var isHidden = session.IsEventBoard && entity.IsBoxed;
        if (isHidden || session.ItemCollection?.IsUndiscovered(data.ToItemInfo()) != true)
            return;
        reports.ReportSpecialTaskItemLevel(data);
        if (session.IsInitialized)
            reports.ReportDiscoveredSpawnerOrCurrency(data, origin);
    }

    /// <summary>Returns null if the board is full.</summary>
    public ItemController? AddItemToFreeCell(ItemEntity entity, ItemOrigin origin)
    {
        if (grid.PickFreePosition() is not { } position)
            return null;
        entity.BoardIndex = position.Index;
        var item = AddItem(entity, origin);
        session.SavePlayerData();
        return item;
    }

    /// <summary>Shows an item that was moved to the board in the save.</summary>
    public void ShowItemFromOutside(ItemEntity entity, ItemOrigin origin, Node? sourceNode)
    {
        if (grid.GetBoardPosition(entity.BoardIndex) is not { Item: null } position || position.SavedPosition.Item != entity)
            return;
        ShowSavedItem(position, origin, sourceNode);
        session.SavePlayerData();
    }

    public void PlaceItem(ItemController item, BoardPosition position, ItemOrigin origin)
    {
        position.SetItem(item);
        item.ItemRuntimeData.CellWorldPosition = position.Cell.Node.WorldPosition;
        var showsDiscoveryText = false;
        FollowUp.Run(() => showsDiscoveryText = TryMarkFoundInItemCollection(item) && placementAnimator.ShouldShowNewItemFoundText(item));
        placementAnimator.AnimateItemPlacement(item, position, origin, showsDiscoveryText);
        FollowUp.Run(() => tutorial.NotifyTutorialOfPlacedItem(item, origin));
        FollowUp.Run(() => reports.ReportItemMovedOntoBoard(item, origin));
        if (origin == ItemOrigin.FromBag)
            FollowUp.Run(() => retrievalHighlights.PrepareHighlight(item));
    }

    private ItemController CreateItemController(BoardItemData data, ItemEntity entity)
    {
        var item = itemPool.TakeViewCopy(NodeTagsAndPoolKeys.ItemPoolKey)!.GetComponent<ItemController>()!;
        item.Node.SetParent(itemsParent, keepWorldTransform: false);
        item.Node.Position = grid.GetLocalPosition(entity.BoardIndex);
        item.SetScale(0);
        try
        {
            item.Initialize(board, data, entity);
        }
        catch (Exception failure)
        {
            // If the initialization fails, only the item's picture is shown. Otherwise, an item that was just merged would be lost.
            Log.Exception(failure);
            item.InitializeAsPictureOnly(board, data, entity);
        }
        return item;
    }

    /// <returns>True if the player has found this kind of item for the first time.</returns>
    private bool TryMarkFoundInItemCollection(ItemController item)
    {
        if (session.ItemCollection == null)
            return false;
        var kind = item.Entity.ToItemInfo().ToOriginalOfArchivedItem();
        if (item.Entity.IsInJellyButNotInBox())
        {
            session.ItemCollection.TryMarkSeenButNotObtained(kind);
            return false;
        }
        if (item.Entity.IsInBubbleOrBox())
            return false;
        return session.ItemCollection.TryMarkObtained(kind);
    }

    public void ShowItemStoredInInventory(BoardEvents.AddItemToInventory e)
    {
        FollowUp.Run(() => reports.CountBoardActionInSession(CountedBoardAction.PutInBag));
        FollowUp.Run(() => tutorial.NotifyTutorialThatStepIsDone(TutorialStepId.StoreItem));
        FollowUp.Run(() =>
            reports.ReportItemAction(
                ItemPointerInput.BoardActionType.Drag,
                e.Item.Entity.BoardIndex,
                BoardActionReports.InventoryNameForAnalytics,
                e.ItemData
            )
        );
        spawnerControl.UnblockAutoSpawners();
        ShowItemRemoval(e.Item, isStoredInInventory: true);
    }

    public void RemoveItem(ItemController item)
    {
        item.GetBoardPosition().SavedPosition.RemoveItemAndItemUnderCloud();
        ShowItemRemoval(item);
    }

    /// <summary>Removes the view of an item that has left the save. Another item may already be saved on its position.</summary>
    public void ShowItemRemoval(ItemController item, bool isStoredInInventory = false)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, isStoredInInventory, IsSold: false));
        RemoveItemView(item.GetBoardPosition());
        FollowUp.Run(itemMarks.HighlightDeliverableItems);
    }

    public void RemoveItemAt(Coordinate coordinate)
    {
        if (grid.GetBoardPosition(coordinate) is not { } position)
            return;
        position.SavedPosition.RemoveItemAndItemUnderCloud();
        RemoveItemView(position);
    }

    /// <inheritdoc cref="DestroyItemView"/>
    public void RemoveItemView(BoardPosition position)
    {
        FollowUp.Run(() => DestroyItemView(position));
        SavePlayerDataAndRaiseItemRemovalFinished();
    }

    /// <summary>Destroys the view of an item that has left the save. Another item may already be saved on the same position.</summary>
    /// <param name="keepsSelection">
    /// True if another item takes the place of the destroyed item immediately, so that the cell stays selected.
    /// </param>
    public void DestroyItemView(BoardPosition position, bool keepsSelection = false)
    {
        if (position.Item is { } item)
            ReturnItemToPool(item);
        if (keepsSelection || selection.SelectedPosition != position)
            return;
        screenParts.SelectedItemInfoController?.SelectItemAndRaiseEvent(null);
        selection.ClearSelection();
    }

    /// <summary>Destroys all matching items without a reward.</summary>
    public void RemoveItemsWhere(Func<ItemController, bool> shouldDestroy)
    {
        foreach (var item in grid.Items.Where(shouldDestroy).ToList())
            RemoveItemAt(item.Entity.BoardIndex);
        itemMarks.HighlightDeliverableItems();
    }

    public void CountSoldItem()
    {
        if (tutorial.IsTutorialStepDone(TutorialStepId.StoreItem) && tutorial.IsTutorialStepDone(TutorialStepId.OpenBag))
            tutorial.NotifyTutorialThatStepIsDone(TutorialStepId.RemoveItem);
        reports.CountBoardActionInSession(CountedBoardAction.Remove);
    }

    /// <summary>Destroys an item that was sold. The sell button has already cleared its cell.</summary>
    public void RemoveSoldItem(ItemController item)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, IsStoredInInventory: false, IsSold: true));
        ReturnItemToPool(item);
        // The selection is cleared, so that the next item on this cell is not selected automatically.
        if (selection.SelectedPosition is { Item: null })
            selection.ClearSelection();
        SavePlayerDataAndRaiseItemRemovalFinished();
        itemMarks.HighlightDeliverableItems();
    }

    private void ReturnItemToPool(ItemController item)
    {
        spawnerControl.Spawners.Remove(item);
        if (item.GetBoardPosition() is { } position && position.Item == item)
            position.ClearItemView();
        try
        {
            item.DestroyItem();
        }
        catch (Exception failure)
        {
            // A view that cannot be reset must not be used for another item.
            LogManager.LogFailedAction("An item cannot be returned to the pool", failure);
            item.Node.Destroy();
        }
    }

    private void SavePlayerDataAndRaiseItemRemovalFinished()
    {
        session.SavePlayerData();
        EventBus<BoardEvents.ItemRemovalFinished>.Raise(new());
    }
}
