namespace RibbonRoom;

/// <summary>Stores items of the board in the inventory and takes them out again. <see cref="ItemStorage"/> changes the save.</summary>
public sealed class BoardInventory(
    BoardSession session,
    BoardGrid grid,
    ItemPlacer placer,
    BoardActionReports reports,
    BoardTutorial tutorial,
    BoardScreenParts screenParts,
    InventoryRetrievalHighlights retrievalHighlights
)
{
    private ItemStorage Storage => new(session.SavedBoard, session.BoardData, session.PlayerSave);

    private InventoryButton? Button => screenParts.BoardScreenView?.InventoryButton;

    public StorageOutcome PredictStorageOutcome(ItemController item) => Storage.PredictOutcome(item.Entity, item.Data);

    /// <summary>Returns false and changes nothing if the inventory has no room for the item.</summary>
    public bool TryStore(ItemController item)
    {
        var data = item.Data;
        var isForSpawnerShelf = session.GetInventoryEntity().CanAddToSpawnerShelf(data);
        if (!Storage.TryStore(item.GetBoardPosition().SavedPosition, data))
            return false;
        if (!isForSpawnerShelf)
            Log.RunAndLogErrors(tutorial.SkipInventoryTutorialUnlessActive);
        Log.RunAndLogErrors(() => ShowAndReportStoredItem(item, data));
        placer.ShowItemRemoval(item, isStoredInInventory: true);
        return true;
    }

    private void ShowAndReportStoredItem(ItemController item, BoardItemData data)
    {
        Button?.PlayItemStoredAnimation();
        SoundEffects.Play(SoundController.Sounds.ItemInInventory);
        reports.CountBoardActionInSession(CountedBoardAction.PutInBag);
        Log.RunAndLogErrors(tutorial.NotifyOfStoredItem);
        reports.ReportItemAction(
            ItemPointerInput.BoardActionType.Drag,
            item.Entity.BoardIndex,
            BoardActionReports.InventoryNameForAnalytics,
            data
        );
    }

    /// <summary>Moves a stored item to a free cell. Returns false if the board is full.</summary>
    public bool TryTakeOut(ItemEntity item)
    {
        if (grid.PickFreePosition() is not { } position)
            return false;
        Storage.TakeOut(item, session.FindItemData(item.SetID, item.Level)!, position);
        SoundEffects.Play(SoundController.Sounds.ItemMovedToBoard);
        placer.ShowItemFromOutside(item, ItemOrigin.FromBag, Button?.Node);
        return true;
    }

    /// <summary>Shows which items the player has taken out since the last call.</summary>
    public void HighlightItemsTakenOut() => retrievalHighlights.ShowHighlights();
}
