/*
 * Starts the board of a board week in a fixed order: frame size, config and save references, the
 * event's saved run, the board itself, boxes, energy, and finally the visit report and a save. The
 * later steps read the fields PlayerSave, DesignedTasks, LevelTable and EventEntity, which
 * StartEventBoard sets first. The config and the saved run must exist for BoardWeekId.
 */
namespace RibbonRoom;

// Initializes the board of a board week, which is an event with its own board.
public partial class BoardController
{
    /// <summary>The music of the event's board, or null if the default music is played.</summary>
    public SoundClipConfig? EventMusic =>
        Features.BoardWeekHandler?.FindWeekConfig(BoardWeekId) is { PreventCustomSound: false }
            ? BoardData.BoardConfigurableUIData?.GameplaySound
            : null;

    /// <summary>
    /// The event is closed before the restart is requested, so that the closing does not depend on
    /// code running after it.
    /// </summary>
    private void CloseBrokenEventAndRestartApp()
    {
        BoardWeekHandler.CloseEventForOneDay(BoardWeekId);
        GameRoot.RestartApp();
    }

    private async Task StartEventBoard()
    {
        ResizeBoardFrame();
        MergeParticleController.CreateMergePartnerRingIfMissing();
        var config = Features.BoardWeekHandler.FindWeekConfig(BoardWeekId)!;
        // These fields must be set before InitializeEventRunSave, which passes the tasks and
        // levels on to the event's save.
        PlayerSave = CurrentGame.Player!;
        DesignedTasks = config.Tasks;
        LevelTable = config.Levels;
        var eventRun = PlayerSave.FindBoardWeekEntity(BoardWeekId)!;
        EventEntity = eventRun;

        InitializeEventRunSave(eventRun);
        await InitializeBoard();
        // The boxes are searched among the items and compared with the step in EventEntity, so
        // both must exist by now. Without the animation, the call does not wait between boxes.
        await OpenBoxesUnlockedByEventLevel(withAnimation: false);
        GrantOfflineEnergyAndUpdateCounter(eventRun);
        FinishBoardInitialization();
        CountAndReportBoardVisit(eventRun, config.EventTag);
        SavePlayerData();
    }

    private void InitializeEventRunSave(BoardWeekEntity eventRun)
    {
        // Read before Initialize runs below, because the steps that differ for a new run depend on
        // the state from before it.
        var isNew = !eventRun.IsInitialized;
        eventRun.EarlierTurn = null;
        LogTimeSinceBoardLastPlayed(isNew);
        // A new run has no older items whose histories could be missing.
        if (!isNew)
            SavedBoardRepair.AddMissingItemOriginHistories();
        FillItemPool();
        eventRun.ClaimPendingLevelChest(BoardData);
        eventRun.Initialize(DesignedTasks, BoardData, LevelTable);
        AddBoardItemsToItemCollection(isNew);
    }

    private void AddBoardItemsToItemCollection(bool isNewEventRun)
    {
        // There may be no collection, in which case both steps are skipped. For a new run, the
        // reset must come before the board's items are added, or it could remove them again.
        var collection = ItemCollectionHandler.Current;
        if (isNewEventRun)
            collection?.ResetEventBoardDiscoveries(BoardData);
        collection?.AddItemsToCollection(BoardData.GetAllItems());
    }

    private void GrantOfflineEnergyAndUpdateCounter(BoardWeekEntity eventRun)
    {
        GameRoot.GrantOfflineEnergy(User, isBoardInit: true);
        // An event that uses the default energy has no counter of its own to refresh.
        if (!eventRun.UseDefaultEnergy)
            GameRoot.CurrencyCounters.ShowSavedEventEnergy();
    }

    private void CountAndReportBoardVisit(BoardWeekEntity eventRun, string eventTag)
    {
        // Counted before the report, so that the reported number includes this visit.
        eventRun.CountBoardVisit();
        EventBus<AnalyticsEvents.BoardWeekEntered>.Raise(
            new(PlayerSave, eventRun.GetBoardVisitCount(), eventTag, eventRun.BoardTask.GetHighestCompletedTaskNumber())
        );
    }

    /// <summary>Shrinks the frame and the drop area to the size of the event board.</summary>
    private void ResizeBoardFrame()
    {
        var main = GameRoot.MainBoardData;
        // For a main board of 7 by 9 and an event board of 6 by 8, the difference is (1, 1). The
        // frame is scaled by 6/7 and 8/9, and the drop area loses one unit in each direction. Both
        // changes build on the current size, so a second call would shrink them again.
        var missingColumnsAndRows = new Vector2(main.ColumnCount - BoardData.ColumnCount, main.RowCount - BoardData.RowCount);
        BoardFrame.SizeRelativeToAnchors *= Vector2.One - missingColumnsAndRows / new Vector2(main.ColumnCount, main.RowCount);
        BoardItemsParent.GetComponentInChildren<BoardDropArea>()!.Node.SizeRelativeToAnchors -= missingColumnsAndRows;
    }
}
