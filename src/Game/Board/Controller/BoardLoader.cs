namespace RibbonRoom;

/// <summary>Builds a board from the save.</summary>
public sealed class BoardLoader(
    BoardSession session,
    CellAndItemLoader cellAndItemLoader,
    BoardActionReports reports,
    SpawnerControl spawnerControl,
    ItemMarks itemMarks,
    CloudAndBoxOpener cloudAndBoxOpener,
    BoardController board
)
{
    private const int SpareItemCountInPool = 5;

    private PlayerProgressRepair PlayerProgressRepair => new(session.PlayerSave, session.BoardData, session.LevelTable);

    public static void CloseBrokenEventAndRestartApp(int boardWeekId)
    {
        BoardWeekHandler.CloseEventForOneDay(boardWeekId);
        GameRoot.Instance.RestartApp();
    }

    private async Task StartEventBoard()
    {
        ResizeBoardFrame();
        board.MergeParticleController.CreateMergePartnerRingIfMissing();
        var config = session.Features.BoardWeekHandler.FindWeekConfig(session.BoardWeekId)!;
        session.PlayerSave = CurrentGame.Player!;
        session.DesignedTasks = config.Tasks;
        session.LevelTable = config.Levels;
        var eventRun = session.PlayerSave.FindBoardWeekEntity(session.BoardWeekId)!;
        session.EventEntity = eventRun;

        InitializeEventRunSave(eventRun);
        await InitializeBoard();
        await cloudAndBoxOpener.OpenBoxesUnlockedByEventLevel(withAnimation: false);
        GrantOfflineEnergyAndUpdateCounter(eventRun);
        FinishBoardInitialization();
        CountAndReportBoardVisit(eventRun, config.EventTag);
        session.SavePlayerData();
    }

    private void InitializeEventRunSave(BoardWeekEntity eventRun)
    {
        var isNew = !eventRun.IsInitialized;
        eventRun.EarlierTurn = null;
        LogTimeSinceBoardLastPlayed(isNew);
        if (!isNew)
            session.SavedBoardRepair.AddMissingItemOriginHistories();
        FillItemPool();
        eventRun.ClaimPendingLevelChest(session.BoardData);
        eventRun.ApplySavedRewardsToLevels(session.LevelTable);
        session.LoadTasks();
        AddBoardItemsToItemCollection(isNew);
    }

    private void AddBoardItemsToItemCollection(bool isNewEventRun)
    {
        var collection = ItemCollectionHandler.Current;
        if (isNewEventRun)
            collection?.ResetEventBoardDiscoveries(session.BoardData);
        collection?.AddItemsToCollection(session.BoardData.GetAllItems());
    }

    private void GrantOfflineEnergyAndUpdateCounter(BoardWeekEntity eventRun)
    {
        CurrentGame.EnergyRefill.GrantOfflineEnergy(session.User, isBoardInit: true);
        if (!eventRun.UseDefaultEnergy)
            CurrentGame.CurrencyCounters!.ShowSavedEventEnergy();
    }

    private void CountAndReportBoardVisit(BoardWeekEntity eventRun, string eventTag)
    {
        eventRun.CountBoardVisit();
        EventBus<AnalyticsEvents.BoardWeekEntered>.Raise(
            new(session.PlayerSave, eventRun.GetBoardVisitCount(), eventTag, eventRun.BoardTask.GetHighestCompletedTaskNumber())
        );
    }

    /// <summary>Shrinks the frame and the drop area to the size of the event board.</summary>
    private void ResizeBoardFrame()
    {
        var main = CurrentGame.MainBoardData;
        var missingColumnsAndRows = new Vector2(
            main.ColumnCount - session.BoardData.ColumnCount,
            main.RowCount - session.BoardData.RowCount
        );
        board.BoardFrame.SizeRelativeToAnchors *= Vector2.One - missingColumnsAndRows / new Vector2(main.ColumnCount, main.RowCount);
        board.BoardItemsParent.GetComponentInChildren<BoardDropArea>()!.Node.SizeRelativeToAnchors -= missingColumnsAndRows;
    }

    /// <summary>Starts the board. If loading fails, the app restarts or shows the support dialog.</summary>
    public async Task StartBoard()
    {
        try
        {
            await (session.IsEventBoard ? StartEventBoard() : StartMainBoard());
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
            if (session.IsEventBoard)
                CloseBrokenEventAndRestartApp(session.BoardWeekId);
            else if (!GameRoot.Instance.TryRestartWithOlderSave())
                GameRoot.Instance.SplashScreen.HelpButton.OpenSupportDialog();
        }
    }

    private async Task StartMainBoard()
    {
        ReportBoardLoadingStep(StartupStepState.Start);
        UseNewItemImagesForFirstSpecialTask();
        board.MergeParticleController.CreateMergePartnerRingIfMissing();
        await LoadOrCreateBoardSave();
        PlayerProgressRepair.MigrateDailyRewardProgress();
        await InitializeBoard();
        InitializeCurrencyCountersAndEnergy();
        FinishBoardInitialization();
        ReportBoardLoadingStep(StartupStepState.Finish);

        session.User.SortWonItemsByType();
        CurrentGame.ContentDownloader.DownloadContentOfNextCharacter();
        CurrentGame.ContentDownloader.RemoveUnusedContent();
        if (Installation.IsTester())
            LogMissingItemTranslations();
    }

    private void InitializeCurrencyCountersAndEnergy()
    {
        CurrentGame.CurrencyCounters!.Initialize(session.PlayerSave);
        CurrentGame.EnergyRefill.GrantOfflineEnergy(session.User, isBoardInit: true);
        CurrentGame.EnergyRefill.ResumeUnlimitedEnergy();
    }

    private void UseNewItemImagesForFirstSpecialTask()
    {
        var isOldInstallation =
            GeneralUtils.CompareAppVersions(Installation.GetInstallVersion(), SpecialTaskData.MinInstallVersionForNewImages) < 0;
        if (isOldInstallation)
            return;
        var specialTask = session.BoardData.StoryData?.GetSpecialTaskData(1);
        if (specialTask == null)
            return;
        var images = specialTask.UI;
        var items = session.BoardData.GetItemSet(specialTask.ItemSet)?.Items;
        if (items?.Count != images.ItemImagesTask1Override.Count)
            return;
        foreach (var (item, imageName) in items.Zip(images.ItemImagesTask1Override))
            item.Image = Sprite.Get(imageName);
        images.GoalImage = images.GoalImageTask1Override;
    }

    /// <summary>Requests the name of every item and item set, because the localizer then logs missing translations.</summary>
    private void LogMissingItemTranslations()
    {
        foreach (var set in session.BoardData.GetAllItemSets())
        {
            Localizer.Instance.GetItemSetName(set);
            foreach (var item in set.Items)
                Localizer.Instance.GetItemName(item);
        }
    }

    private async Task LoadOrCreateBoardSave()
    {
        PlayerSave? savedBoard = CurrentGame.Player;
        await Async.WaitUntil(
            () => CurrentGame.IsRemoteConfigActivated || ConfigClient.IsSaveAdaptedToBalanceTestGroup,
            board.DestroyToken
        );
        await Async.WaitUntil(() => CurrentGame.Balance.InitialBoardConfig != null, board.DestroyToken);

        session.DesignedTasks = CurrentGame.Balance.BoardTasksConfig.BoardTaskData;
        session.BoardData.MakeoverData.SetTaskTable(CurrentGame.Balance.MakeoverTasksConfig.MainMetaTaskData);
        session.LevelTable = session.BoardData.GetPlayerOrEventLevelData();

        session.PlayerSave = savedBoard ?? new PlayerSave(session.BoardData);
        if (savedBoard == null)
            InitializeNewBoardSave();
        else
            RepairBoardSave();
        FillItemPool();

        GameRoot.Instance.SaveStore.SetPlayerSaveIfMissing(session.PlayerSave);
        session.Features.InitializeHandlers(session.PlayerSave);
        session.LoadTasks();
        if (savedBoard != null)
            PlayerProgressRepair
                .CompleteMakeoverTasksOfFinishedCharacter(MakeoverRewardHandler.GrantRewardsOfUnreachableTasks)
                ?.ShowWhenPlayerIsIdle(new())
                .FireAndForget();
    }

    private void InitializeNewBoardSave()
    {
        session.PlayerSave.SaveTaskXPValuesIfChanged(CurrentGame.Balance.BoardTasksConfig);
        LogTimeSinceBoardLastPlayed(isNewBoard: true);
    }

    private void RepairBoardSave()
    {
        LogTimeSinceBoardLastPlayed(isNewBoard: false);
        PlayerProgressRepair.CreateMissingSaveParts();
        session.SavedBoardRepair.AddMissingItemOriginHistories();
        ConfigClient.CopyInstallDataToSave(session.PlayerSave);
        session.PlayerSave.FixNegativeBoosterCounts();
        PlayerProgressRepair.AddMissingDataToPendingLevelUp();
        new ItemChainArchiver(session.Features.ItemChainManager).ArchiveChainVersionsOfPassedPlayerLevels();
    }

    private void FillItemPool() =>
        board.ObjectPool.Initialize([
            new(
                "BoardItem",
                NodeTagsAndPoolKeys.ItemPoolKey,
                session.SavedPositions.Count(saved => saved?.Item != null) + SpareItemCountInPool
            ),
        ]);

    private async Task InitializeBoard()
    {
        spawnerControl.BlockAutoSpawners();
        session.PlayerSave.IsInitialized = false;
        await Async.WaitUntil(
            () => CurrentGame.IsRemoteConfigActivated && CurrentGame.ContentDownloader.IsStartupContentLoaded(),
            board.DestroyToken
        );

        session.ItemCollection = ItemCollectionHandler.Current;
        if (!session.IsEventBoard)
            GameRoot.Instance.LetterBoxItemRewardHandler.Initialize(board);
        BoardActionReports.RegisterSpawnerSetIds(session.BoardData.GetAllItemSets());
        session.SavedBoardRepair.MoveOutOfBoundsItemsToRewardsArea();
        await cellAndItemLoader.CreateCellsAndItems();

        session.PlayerSave.IsInitialized = true;
        if (session.EventEntity != null)
            session.EventEntity.IsInitialized = true;
        else
            session.User.UnlockBoostersOfLevel(session.User.Level);
        itemMarks.UpdateItemCheckMarks();
        spawnerControl.UnblockAutoSpawners();
        if (!session.IsEventBoard)
            session.Features.NotifyOfInitializedBoard();
        CurrentGame.CurrencyCounters!.RefreshAllCounters();
    }

    private void FinishBoardInitialization()
    {
        board.MergeHintController.Initialize(board);
        session.IsInitialized = true;
        EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(IsInteractive: true));
        var level = session.SavedBoard.GetCurrentLevelRow(session.LevelTable);

        // The stored items are repaired first, so that the receivers of the event find no items that no longer exist in the game.
        RepairInventoryAndRewardsArea();
        EventBus<BoardEvents.BoardInitialized>.Raise(
            new(session.PlayerSave, session.EventEntity, session.BoardData, session.BoardData.MakeoverData, level, session.IsEventBoard)
        );
        if (!session.IsEventBoard)
            reports.ReportBoardItemsAtSessionStart();
        EventBus<BoardEvents.InventoryInitialized>.Raise(
            new(
                session.PlayerSave,
                session.EventEntity,
                !session.BoardData.ShowInventory,
                board.MergeParticleController.BoardParticleFactory
            )
        );
    }

    private void RepairInventoryAndRewardsArea()
    {
        var removedSpawners = session.PlayerSave.Inventory.RemoveSpawnersNoLongerAllowedOnShelf();
        foreach (var spawner in removedSpawners)
            session.User.AddWonItem(spawner.SetID, spawner.Level, "spawner_inventory_fix");
        session.SavedBoardRepair.ReplaceUnknownRewardsAreaItems();
        session.SavedBoardRepair.RepairInventory();
    }

    private void ReportBoardLoadingStep(StartupStepState state) =>
        GameRoot.Instance.StartupStepReporter.SetStepState(StartupStep.BoardInit, state);

    private void LogTimeSinceBoardLastPlayed(bool isNewBoard)
    {
        var absenceMs = isNewBoard ? 0 : Math.Max(0, DateUtils.GetCurrentUnixMilliseconds() - session.LastPlayedTimeMs);
        var occasion = isNewBoard ? "new creation" : $"{session.BoardData.Label} update offline gain {absenceMs / 1000} sec";
        LogManager.Log($"Spawner Charge Calculation Seconds Passed {absenceMs / 1000} in loadboard {occasion}");
        LogManager.Log($"offline millisecond passed board init {session.BoardData.Label}: {absenceMs}");
    }
}
