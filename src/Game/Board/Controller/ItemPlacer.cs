namespace RibbonRoom;

/// <summary>Adds items to the board and removes them. Each change is first made in the save and then shown.</summary>
public sealed class ItemPlacer(
    BoardSession session,
    BoardGrid grid,
    ItemViews itemViews,
    ItemPlacementAnimator placementAnimator,
    ItemDiscoveries discoveries,
    ItemSelection selection,
    BoardActionReports reports,
    BoardTutorial tutorial,
    InventoryRetrievalHighlights retrievalHighlights
)
{
    /// <summary>Creates the view of an item that is already saved on this position.</summary>
    /// <param name="sourceNode">The node at which the item appears. By default the item appears on its own cell.</param>
    public ItemController? ShowSavedItem(BoardPosition position, ItemOrigin origin, Node? sourceNode = null)
    {
        var entity = position.SavedPosition.Item!;
        var data = session.FindItemData(entity.SetID, entity.Level)!;
        Log.RunAndLogErrors(() => discoveries.ReportNewlyDiscoveredItem(data, entity, origin));
        if (origin == ItemOrigin.Loaded)
            CreateAndPlaceItem(data, position, origin, sourceNode);
        else
            ShowWithoutAnimationIfThisFails(position, () => CreateAndPlaceItem(data, position, origin, sourceNode));
        if (session.IsInitialized)
        {
            // Only the last of several new items counts, although the others are already saved.
            var hasEveryCellAnItem = grid.Positions.TrueForAll(other => other.Item != null || other.SavedPosition.Cell.IsLocked);
            if (hasEveryCellAnItem)
                Log.RunAndLogErrors(reports.CountFullBoardInSessionSummary);
        }
        return position.Item;
    }

    /// <summary>Shows an item that has moved to the board in the save, for example from the inventory.</summary>
    public void ShowItemFromOutside(ItemEntity entity, ItemOrigin origin, Node? sourceNode)
    {
        if (grid.GetBoardPosition(entity.BoardIndex) is not { Item: null } position || position.SavedPosition.Item != entity)
            return;
        ShowSavedItem(position, origin, sourceNode);
        session.SavePlayerData();
    }

    private void CreateAndPlaceItem(BoardItemData data, BoardPosition position, ItemOrigin origin, Node? sourceNode)
    {
        var item = itemViews.CreateView(data, position.SavedPosition.Item!);
        if (sourceNode != null)
            item.Node.WorldPosition = sourceNode.WorldPosition;
        var isNewItem = origin is not (ItemOrigin.Loaded or ItemOrigin.FromBag or ItemOrigin.FromBin);
        if (isNewItem)
            Log.RunAndLogErrors(item.Charging.ShowNewSpawner);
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
            Log.RunAndLogErrors(() =>
            {
                if (position.Item is { } brokenView)
                    itemViews.DestroyView(brokenView);
                var entity = position.SavedPosition.Item!;
                CreateAndPlaceItem(session.FindItemData(entity.SetID, entity.Level)!, position, ItemOrigin.Loaded, sourceNode: null);
            });
        }
    }

    public void PlaceItem(ItemController item, BoardPosition position, ItemOrigin origin)
    {
        position.SetItemView(item);
        item.ItemRuntimeData.CellWorldPosition = position.Cell.Node.WorldPosition;
        var showsDiscoveryText = false;
        Log.RunAndLogErrors(() =>
            showsDiscoveryText = discoveries.TryMarkFoundInItemCollection(item) && discoveries.ShouldShowNewItemFoundText(item)
        );
        placementAnimator.AnimateItemPlacement(item, position, origin, showsDiscoveryText);
        Log.RunAndLogErrors(() => tutorial.NotifyOfPlacedItem(item, origin));
        Log.RunAndLogErrors(() => reports.ReportItemMovedOntoBoard(item, origin));
        if (origin == ItemOrigin.FromBag)
            Log.RunAndLogErrors(() => retrievalHighlights.PrepareHighlight(item));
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
    }

    public void RemoveItemAt(Coordinate coordinate)
    {
        if (grid.GetBoardPosition(coordinate) is not { } position)
            return;
        position.SavedPosition.RemoveItemAndItemUnderCloud();
        RemoveItemView(position);
    }

    /// <inheritdoc cref="DestroyItemView"/>
    public void RemoveItemView(BoardPosition position, bool keepsSelection = false)
    {
        Log.RunAndLogErrors(() => DestroyItemView(position, keepsSelection));
        SavePlayerDataAndRaiseItemRemovalFinished();
    }

    /// <summary>Destroys the view of an item that has left the save. Another item may already be saved on the same position.</summary>
    /// <param name="keepsSelection">
    /// True if another item takes the place of the destroyed item immediately, so that the cell stays selected.
    /// </param>
    public void DestroyItemView(BoardPosition position, bool keepsSelection = false)
    {
        if (position.Item is { } item)
            itemViews.DestroyView(item);
        if (keepsSelection || selection.SelectedPosition != position)
            return;
        selection.ClearSelectionAndItemInfo();
    }

    /// <summary>Destroys all matching items without a reward.</summary>
    public void RemoveItemsWhere(Func<ItemController, bool> shouldDestroy)
    {
        foreach (var item in grid.Items.Where(shouldDestroy).ToList())
            RemoveItemAt(item.Entity.BoardIndex);
    }

    public void SavePlayerDataAndRaiseItemRemovalFinished()
    {
        session.SavePlayerData();
        EventBus<BoardEvents.ItemRemovalFinished>.Raise(new());
    }
}
