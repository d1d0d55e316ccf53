/*
 * Runs the start of an event board as a fixed sequence. The frame is resized and the save prepared
 * before the board is built, because the views are created from that save. Boxes, energy and the
 * visit count follow once the items exist, and the save is written last. A failure in any step
 * ends in closing the event and restarting the app.
 */
namespace RibbonRoom;

/// <summary>Starts the board of an event: prepares the event run's save, builds the board from it, and reports the visit.</summary>
public sealed class EventBoardStarter(
    BoardSession session,
    BoardLoader boardLoader,
    CloudAndBoxOpener cloudAndBoxOpener,
    Node boardFrame,
    Node itemsParent
)
{
    /// <summary>
    /// The session must have an event entity, so this class can only be used on event boards.
    /// </summary>
    private BoardWeekEntity EventRun => session.EventEntity!;

    /// <summary>If loading fails, closes the event for a day and restarts the app.</summary>
    public async Task StartBoard()
    {
        // A cancellation is not caught below and passes to the caller, so it does not close the
        // event.
        try
        {
            ResizeBoardFrame();
            PrepareSave();
            await boardLoader.BuildBoard();
            // Needs the item views that were just built. Without animation there is no delay, so
            // the boxes are open before the board is.
            await cloudAndBoxOpener.OpenBoxesUnlockedByEventLevel(withAnimation: false);
            GrantOfflineEnergyAndUpdateCounter();
            boardLoader.OpenBoard();
            CountAndReportBoardVisit();
            session.SavePlayerData();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
            CloseBrokenEventAndRestartApp(session.BoardWeekId);
        }
    }

    public static void CloseBrokenEventAndRestartApp(int boardWeekId)
    {
        BoardWeekHandler.CloseEventForOneDay(boardWeekId);
        GameRoot.Instance.GameRestart.RestartApp();
    }

    /// <summary>Shrinks the frame and the drop area to the size of the event board.</summary>
    private void ResizeBoardFrame()
    {
        var main = CurrentGame.MainBoardData;
        // If the main board has 7 by 9 cells and the event board 5 by 6, then 2 columns and 3 rows
        // are missing. The frame is scaled to 5/7 of its width and 6/9 of its height, and the drop
        // area loses 2 and 3 units.
        var missingColumnsAndRows = new Vector2(
            main.ColumnCount - session.BoardData.ColumnCount,
            main.RowCount - session.BoardData.RowCount
        );
        boardFrame.SizeRelativeToAnchors *= Vector2.One - missingColumnsAndRows / new Vector2(main.ColumnCount, main.RowCount);
        itemsParent.GetComponentInChildren<BoardDropArea>()!.Node.SizeRelativeToAnchors -= missingColumnsAndRows;
    }

    private void PrepareSave()
    {
        EventRun.PreviousRun = null;
        if (EventRun.IsInitialized)
            session.SavedBoardRepair.AddMissingItemOriginHistories();
        EventRun.ClaimPendingLevelChest(session.BoardData);
        EventRun.SaveChestsAndRequiredPoints(session.LevelTable);
        session.LoadTasks();
        AddBoardItemsToItemCollection();
    }

    private void AddBoardItemsToItemCollection()
    {
        var collection = ItemCollectionHandler.Current;
        // A run that is not initialized yet starts with fresh discoveries. The reset comes first,
        // so that it cannot undo the entries added next.
        if (!EventRun.IsInitialized)
            collection?.ResetEventBoardDiscoveries(session.BoardData);
        collection?.AddItemsToCollection(session.BoardData.GetAllItems());
    }

    private void GrantOfflineEnergyAndUpdateCounter()
    {
        CurrentGame.EnergyRefill.GrantOfflineEnergy(session.PlayerSave, isBoardInit: true);
        // A run with default energy has no event energy to show in the counter.
        if (!EventRun.UseDefaultEnergy)
            CurrentGame.CurrencyCounters!.ShowSavedEventEnergy();
    }

    private void CountAndReportBoardVisit()
    {
        // Counted before the report, so that the reported number includes this visit.
        EventRun.CountBoardVisit();
        var eventTag = session.Features.BoardWeekHandler.FindWeekConfig(session.BoardWeekId)!.EventTag;
        EventBus<AnalyticsEvents.BoardWeekEntered>.Raise(
            new(session.PlayerSave, EventRun.GetBoardVisitCount(), eventTag, EventRun.BoardTask.GetHighestCompletedTaskNumber())
        );
    }
}
