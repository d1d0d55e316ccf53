namespace RibbonRoom;

// The board of a board week: how it starts, and its boxes, which open nowhere else.
public partial class BoardController
{
    private const float UnboxDelaySeconds = 2;

    /// <summary>The tune of the event, unless its configuration keeps the usual one.</summary>
    public SFXItem? CustomEventGameplaySound =>
        Features.BoardWeekHandler?.Find(EventIndex) is { PreventCustomSound: false }
            ? BoardData.BoardConfigurableUIData?.GameplaySound
            : null;

    /// <summary>The boxes next to a merge that the event's level allows to open.</summary>
    public List<ItemController> BoxesBeside(Coordinate targetCoordinate) =>
        [.. OpenableBoxes().Where(item => (item.Entity.BoardIndex - targetCoordinate).GetSqrtMagnitude() == 1)];

    public List<ItemController> BoxesOfReachedLevels() => [.. OpenableBoxes().Where(item => item.Entity.UnboxLevel != 0)];

    private void LeaveBrokenEvent()
    {
        BoardWeekHandler.CloseForADay(EventIndex);
        Master.RestartApp();
    }

    private async Task InitializeEventBoard()
    {
        FitFrame();
        MergeParticleController.CreatePreMergeParticle();
        var config = Features.BoardWeekHandler.Find(EventIndex)!;
        (BoardEntity, BoardTaskData, LevelData) = (CurrentGame.Player!, config.Tasks, config.Levels);
        var record = EventEntity = BoardEntity.GetEventEntity(EventIndex)!;
        record.EarlierTurn = null;
        var isNew = !record.IsInitialized;
        LogTimeAway(isNew);
        if (!isNew)
            AddMissingHistories();
        FillItemPool();
        record.ClaimOpenChest(BoardData);
        record.Initialize(BoardTaskData, BoardData, LevelData);

        var collection = ItemCollectionHandler.Current;
        if (isNew)
            collection?.ClearRemovedSeenItemsEventOnly(BoardData);
        collection?.CreateItemCollectionItems(BoardData.GetAllBoardDataItems());
        await InitializeBoard();
        await OpenDueBoxes(atOnce: true);
        Master.ProcessOfflineEnergyGain(User, isBoardInit: true);
        if (!record.UseDefaultEnergy)
            Master.TopCollectableController.ForgetEventEnergyInFlight();
        SendInitializeEvents();
        record.AddEventEnterDay();
        EventBus<ReportEvent.EventEnter>.Raise(
            new(BoardEntity, record.GetEventEnterCount(), config.EventTag, record.BoardTask.GetMaxCompletedBoardTask())
        );
        Save();
    }

    /// <summary>Fits the frame and the field, which are drawn for the main board, to this one.</summary>
    private void FitFrame()
    {
        var main = Master.MainBoardData;
        var fewer = new Vector2(main.ColumnCount - BoardData.ColumnCount, main.RowCount - BoardData.RowCount);
        ItemActionArea.SizeDelta *= Vector2.One - fewer / new Vector2(main.ColumnCount, main.RowCount);
        BoardInsideParent.GetInChildren<BoardBackground>()!.Node.SizeDelta -= fewer;
    }

    private IEnumerable<ItemController> OpenableBoxes() =>
        EventEntity is { } boardEvent ? Items.Where(item => item.Entity.IsBoxed && item.Entity.UnboxLevel <= boardEvent.Step) : [];

    private async Task OpenDueBoxes(bool atOnce = false)
    {
        var waiting = BoxesOfReachedLevels();
        if (waiting.Count == 0)
            return;
        using var show = ScreenInput.Show();
        if (!atOnce)
            await Async.Delay(UnboxDelaySeconds, Life);
        foreach (var item in waiting)
        {
            item.Unbox(!atOnce);
            if (!atOnce)
                await Async.NextFrame(Life);
        }
        EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);
    }
}
