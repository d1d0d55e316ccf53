namespace RibbonRoom;

// Loads the save and builds the board from it.
public partial class BoardController
{
    private const int SparePooledItemCount = 5;

    /// <summary>
    /// Starts the board. If loading fails, the app restarts or shows the support dialog, because the player would otherwise wait on the
    /// splash screen forever.
    /// </summary>
    private async Task StartBoard()
    {
        try
        {
            await (IsEventBoard ? InitializeEventBoard() : StartMainBoard());
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
            if (IsEventBoard)
                CloseBrokenEvent();
            else if (!Master.TryRestartWithOlderSave())
                Master.SplashScreen.HelpButton.OpenSupportDialog();
        }
    }

    private async Task StartMainBoard()
    {
        ReportBoardLoadingStep(StartupStepState.Start);
        OverrideSpecialTaskItemImages();
        MergeParticleController.CreateMergePartnerRing();
        await LoadOrCreateSave();
        UpdateDailyRewardForBalanceChanges();
        await InitializeBoard();

        Master.CurrencyCounters.Initialize(BoardEntity);
        Master.GrantOfflineEnergy(User, isBoardInit: true);
        Master.ResumeUnlimitedEnergy();
        FinishInitialization();
        ReportBoardLoadingStep(StartupStepState.Finish);
        User.SortWonItems();
        Master.ContentDownloader.DownloadNextCharacter();
        Master.ContentDownloader.RemoveUnusedContent();
        if (ConfigClient.IsTester())
            LogMissingItemNames();
    }

    private void OverrideSpecialTaskItemImages()
    {
        var isOldInstallation =
            GeneralUtils.CompareAppVersions(ConfigClient.GetInstallVersion(), SpecialTaskData.FirstVersionWithNewTask1Images) < 0;
        if (isOldInstallation)
            return;
        var specialTask = BoardData.StoryData?.GetSpecialTaskData(1);
        if (specialTask == null)
            return;
        var images = specialTask.UI;
        var items = BoardData.GetExactItemSet(specialTask.ItemSet)?.Items;
        if (items?.Count != images.ItemImagesTask1Override.Count)
            return;
        foreach (var (item, imageName) in items.Zip(images.ItemImagesTask1Override))
            item.Image = Sprite.Get(imageName);
        images.GoalImage = images.GoalImageTask1Override;
    }

    /// <summary>Requests the name of every item and item set, because the localizer logs names that are missing.</summary>
    private void LogMissingItemNames()
    {
        foreach (var set in BoardData.GetAllItemSets())
        {
            Localizer.Instance.GetItemSetName(set);
            foreach (var item in set.Items)
                Localizer.Instance.GetItemName(item);
        }
    }

    /// <summary>Loads and prepares the player's save, or creates a new one.</summary>
    private async Task LoadOrCreateSave()
    {
        BoardEntity? savedBoard = CurrentGame.Player;
        var isNew = savedBoard == null;
        await Async.WaitUntil(() => ConfigClient.AreFeaturesActivated || ConfigClient.IsBalanceGroupChangeApplied, DestroyToken);
        await Async.WaitUntil(() => Balance.BalanceInitialBoardConfig != null, DestroyToken);

        BoardTaskData = Balance.BalanceBoardTaskConfig.BoardTaskData;
        BoardData.MetaData.SetTaskTable(Balance.BalanceMetaTaskConfig.MainMetaTaskData);
        LevelData = BoardData.GetLevelData();

        BoardEntity = savedBoard ?? new BoardEntity(BoardData);
        if (isNew)
            BoardEntity.SaveBoardTaskXPConfigIfChanged(Balance.BalanceBoardTaskConfig);
        LogTimeSinceLastPlayed(isNew);
        if (!isNew)
        {
            CreateMissingEntities();
            BoardEntity.FixNegativeBoosterCounts();
            RepairPendingLevelUp();
            Features.ItemChainManager.ArchiveOverdueLinks();
        }
        FillItemPool();

        Master.SetSaveOfNewPlayer(BoardEntity);
        Features.InitializeHandlers(BoardEntity);
        BoardEntity.Initialize(BoardTaskData, BoardData, LevelData);
        if (!isNew)
            CompleteMissingMetaTasks();
    }

    private void FillItemPool() =>
        ObjectPool.Initialize([
            new("BoardItem", BoardTags.ItemPoolKey, SavedPositions.Count(saved => saved?.Item != null) + SparePooledItemCount),
        ]);

    /// <summary>Creates the cells and items, one column in each frame.</summary>
    private async Task InitializeBoard()
    {
        BlockAutoSpawners();
        BoardEntity.IsInitialized = false;
        await Async.WaitUntil(() => ConfigClient.AreFeaturesActivated && Master.ContentDownloader.IsRequiredContentLoaded(), DestroyToken);

        ItemCollection = ItemCollectionHandler.Current;
        if (!IsEventBoard)
            Master.LetterBoxSupply.InitializeBoard(this);
        AddSpawnerSetIds(BoardData.GetAllItemSets());
        MoveItemsOutsideBoardToRewards();
        for (var x = 0; x < BoardData.ColumnCount; x++)
        {
            for (var y = 0; y < BoardData.RowCount; y++)
                CreatePosition(new Coordinate(x, y));
            await Async.WaitForNextFrame(DestroyToken);
        }

        BoardEntity.IsInitialized = true;
        if (EventEntity != null)
            EventEntity.IsInitialized = true;
        else
            User.UnlockBoostersOfLevel(User.Level);
        UpdateCheckMarks();
        UnblockAutoSpawners();
        if (!IsEventBoard)
            Features.NotifyOfInitializedBoard();
        Master.CurrencyCounters.RefreshAllCounters();
    }

    private void CreatePosition(Coordinate coordinate)
    {
        var saved = GetOrCreateSavedPosition(coordinate);
        var cell = CreateCell(saved.Cell, GetLocalPosition(coordinate));
        _positions.Add(new BoardPosition(saved, cell));

        var entity = saved.Item;
        if (entity == null || saved.Cell.IsLocked)
            return;
        entity.BoardIndex = coordinate;
        try
        {
            LoadSavedItem(saved, entity);
        }
        catch (Exception exception)
        {
            LogManager.LogFailure(
                $"InitializeBoard exception: cell: {coordinate.x}_{coordinate.y} item: {saved.Item ?? entity} exception",
                exception
            );
        }
    }

    private BoardPositionEntity GetOrCreateSavedPosition(Coordinate coordinate)
    {
        var index = GetPositionIndex(coordinate);
        if (index >= SavedPositions.Count)
            SavedPositions.Add(CreateInitialPosition(coordinate));
        SavedPositions[index] ??= new BoardPositionEntity(coordinate);
        var saved = SavedPositions[index];
        saved.Cell ??= new CellEntity(coordinate);
        saved.Cell.BoardIndex = coordinate;
        saved.Index = coordinate;
        return saved;
    }

    private void LoadSavedItem(BoardPositionEntity saved, ItemEntity entity)
    {
        if (entity.HasNoSetAndLevel())
        {
            saved.RemoveItemAndLockedItem();
            return;
        }
        var isKnownItem = FindItemData(entity.SetID, entity.Level) != null;
        var loadedEntity = isKnownItem ? entity : ReplaceUnknownItem(saved);
        if (loadedEntity == null)
            saved.RemoveItemAndLockedItem();
        else
            AddItem(loadedEntity, ItemOrigin.Loaded);
    }

    private BoardPositionEntity CreateInitialPosition(Coordinate coordinate)
    {
        var initial = BoardData.GetInitialPositionData(GetPositionIndex(coordinate));

        // If the saved cells were lost, the player may have opened this cloud before.
        var isUnderCloud = initial.IsCellLocked && (IsEventBoard || !BoardEntity.OpenedCloudLevels.Contains(initial.UnlockLevel));
        if (isUnderCloud)
        {
            var itemLevel = initial.IsItemPresent ? initial.LevelID : 0;
            var itemSetId = initial.IsItemPresent ? initial.SetID : 0;
            var coveredCell = new CellEntity(
                initial.UnlockLevel,
                coordinate,
                itemLevel,
                itemSetId,
                initial.IsItemLocked,
                initial.IsItemBoxed
            );
            return new BoardPositionEntity(coordinate, coveredCell, item: null);
        }
        var item = initial.ContainsItem() ? ItemEntityFactory.Create(initial, coordinate) : null;
        return new BoardPositionEntity(coordinate, new CellEntity(coordinate), item);
    }

    private void FinishInitialization()
    {
        MergeHintController.Initialize(this);
        IsInitialized = true;
        EventBus<CanvasEvents.GameplayEnabledChanged>.Raise(new(IsEnabled: true));
        var level = EventEntity != null ? LevelData.GetCurrentLevelData(EventEntity) : LevelData.GetCurrentLevelData(User);
        var removedSpawners = BoardEntity.Inventory.RemoveInvalidShelvedSpawners();
        foreach (var spawner in removedSpawners)
            User.AddWonItem(spawner.SetID, spawner.Level, "spawner_inventory_fix");

        // Both are repaired before the event is raised, so that no receiver finds items that no longer exist.
        RepairRewardsArea();
        RepairInventory();
        EventBus<BoardEvents.BoardInitialized>.Raise(new(BoardEntity, EventEntity, BoardData, BoardData.MetaData, level, IsEventBoard));
        if (!IsEventBoard)
            ReportInitialBoardItems();
        EventBus<BoardEvents.InventoryInitialized>.Raise(
            new(BoardEntity, EventEntity, !BoardData.ShowInventory, MergeParticleController.BoardParticleFactory)
        );
    }

    private void ReportBoardLoadingStep(StartupStepState state) =>
        Master.SessionFunnelController.SetStepState(StartupStep.BoardInit, state);
}
