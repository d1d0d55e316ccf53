namespace RibbonRoom;

// From the saved record to a board that can be played.
public partial class BoardController
{
    private const int SpareItemObjects = 5;

    /// <summary>Nobody else would notice a board that never comes.</summary>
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
                LeaveBrokenEvent();
            else if (!Master.TryOlderRecord())
                Master.SplashScreen.HelpButton.OfferSupport();
        }
    }

    private async Task StartMainBoard()
    {
        SendBoardSessionFunnelEvent(GameStatusState.Start);
        OverrideSpecialTaskItemImages();
        MergeParticleController.CreatePreMergeParticle();
        await LoadBoard();
        UpdateDailyRewardForBalanceChanges();
        await InitializeBoard();

        Master.TopCollectableController.InjectEntity(BoardEntity);
        Master.ProcessOfflineEnergyGain(User, isBoardInit: true);
        Master.ResumeUnlimitedEnergy();
        SendInitializeEvents();
        SendBoardSessionFunnelEvent(GameStatusState.Finish);
        User.CheckAndFixRewardSorting();
        Master.ContentDownloader.DownloadNextCharacter();
        Master.ContentDownloader.RemoveUnusedContent();
        if (ConfigClient.IsTester())
            LookForMissingNames();
    }

    private void OverrideSpecialTaskItemImages()
    {
        var isOld =
            GeneralUtils.CompareAppVersions(ConfigClient.GetInstallVersionOfBoardEntity(), SpecialTaskData.Task1OverrideVersion) < 0;
        if (isOld || BoardData.StoryData?.GetSpecialTaskData(1) is not { UI: var look } chapter)
            return;
        var items = BoardData.GetExactItemSet(chapter.ItemSet)?.Items;
        if (items?.Count != look.ItemImagesTask1Override.Count)
            return;
        foreach (var (item, picture) in items.Zip(look.ItemImagesTask1Override))
            item.Image = Sprite.Get(picture);
        look.GoalImage = look.GoalImageTask1Override;
    }

    /// <summary>The log names every item and chain that has no text.</summary>
    private void LookForMissingNames()
    {
        foreach (var set in BoardData.GetAllSets())
        {
            Localizer.Instance.GetLocalizedBoardItemSetSting(set);
            foreach (var item in set.Items)
                Localizer.Instance.GetLocalizedBoardItemSting(item);
        }
    }

    /// <summary>Binds and prepares the record.</summary>
    private async Task LoadBoard()
    {
        BoardEntity? saved = CurrentGame.Player;
        await Async.Until(() => ConfigClient.FeaturesActivated || ConfigClient.BalanceRolloutChecked, Life);
        await Async.Until(() => Balance.BalanceInitialBoardConfig != null, Life);

        BoardTaskData = Balance.BalanceBoardTaskConfig.BoardTaskData;
        BoardData.MetaData.SetMetaTaskData(Balance.BalanceMetaTaskConfig.MainMetaTaskData);
        LevelData = BoardData.GetLevelData();

        BoardEntity = saved ?? new BoardEntity(BoardData);
        if (saved == null)
            BoardEntity.SetLastBoardTaskXPConfig(Balance.BalanceBoardTaskConfig);
        var isNew = saved == null;
        LogTimeAway(isNew);
        if (!isNew)
        {
            InitializeNullEntitiesForUpdatedUsers();
            BoardEntity.CheckBoosterEntityCounts();
            CompleteWaitingLevelUp();
            Features.ItemChainManager.RetireOverdueLinks();
        }
        FillItemPool();

        Master.TakeNewPlayer(BoardEntity);
        Features.InitializeHandlers(BoardEntity);
        BoardEntity.Initialize(BoardTaskData, BoardData, LevelData);
        if (!isNew)
            FixMissingCompletedMetaTaskItems();
    }

    private void FillItemPool() =>
        ObjectPool.Initialize([
            new("BoardItem", BoardTags.ItemController, SavedPositions.Count(saved => saved?.Item != null) + SpareItemObjects),
        ]);

    /// <summary>Builds the cells and items, one column a frame.</summary>
    private async Task InitializeBoard()
    {
        BlockAutoSpawners();
        BoardEntity.IsInitialized = false;
        await Async.Until(() => ConfigClient.FeaturesActivated && Master.ContentDownloader.IsRequiredContentLoaded(), Life);

        ItemCollection = ItemCollectionHandler.Current;
        if (!IsEventBoard)
            Master.SpecialTaskOverrider.Init(this);
        RememberSpawnerSets(BoardData.GetAllSets());
        WinWhatLiesBeyond();
        for (var x = 0; x < BoardData.ColumnCount; x++)
        {
            for (var y = 0; y < BoardData.RowCount; y++)
                BuildPosition(new Coordinate(x, y));
            await Async.NextFrame(Life);
        }

        BoardEntity.IsInitialized = true;
        if (EventEntity != null)
            EventEntity.IsInitialized = true;
        else
            User.CheckBoosterLockStatuses(User.Level);
        MarkWanted();
        ReleaseAutoSpawners();
        if (!IsEventBoard)
            Features.OnInitializeBoard();
        Master.TopCollectableController.UpdateTexts();
    }

    private void BuildPosition(Coordinate coordinate)
    {
        var index = GetListPosition(coordinate);
        if (index >= SavedPositions.Count)
            SavedPositions.Add(CreateInitialPosition(coordinate));
        var saved = SavedPositions[index] ??= new BoardPositionEntity(coordinate);
        saved.Cell ??= new CellEntity(coordinate);
        saved.Index = saved.Cell.BoardIndex = coordinate;
        _positions.Add(new BoardPosition(saved, SpawnCell(saved.Cell, LocalPositionOf(coordinate))));

        if (saved.Item is not { } entity || saved.Cell.IsLocked)
            return;
        entity.BoardIndex = coordinate;
        try
        {
            if (entity.IsInvalid() || (FindItemData(entity.SetID, entity.Level) ?? ReplaceUnknownItem(saved)) == null)
                saved.Clear();
            else
                Bring(saved.Item, ItemOrigin.Loaded);
        }
        catch (Exception exception)
        {
            LogManager.LogFailure(
                $"InitializeBoard exception: cell: {coordinate.x}_{coordinate.y} item: {saved.Item ?? entity} exception",
                exception
            );
        }
    }

    private BoardPositionEntity CreateInitialPosition(Coordinate coordinate)
    {
        var initial = BoardData.GetInitialPositionData(GetListPosition(coordinate));
        // Only a board that got lost is laid out for somebody who has opened its clouds before.
        if (initial.IsCellLocked && (IsEventBoard || !BoardEntity.OpenedCloudLevels.Contains(initial.UnlockLevel)))
        {
            var (level, setID) = initial.IsItemPresent ? (initial.LevelID, initial.SetID) : (0, 0);
            var covered = new CellEntity(initial.UnlockLevel, coordinate, level, setID, initial.IsItemLocked, initial.IsItemBoxed);
            return new BoardPositionEntity(coordinate, covered, item: null);
        }
        var item = initial.ContainsItem() ? ItemEntityFactory.Make(initial, coordinate) : null;
        return new BoardPositionEntity(coordinate, new CellEntity(coordinate), item);
    }

    private void SendInitializeEvents()
    {
        MergeHintController.Initialize(this);
        IsInitialized = true;
        EventBus<CanvasEvent.GameplayStatusUpdate>.Raise(new(EnableGameplay: true));
        var level = EventEntity != null ? LevelData.GetCurrentLevelData(EventEntity) : LevelData.GetCurrentLevelData(User);
        foreach (var illegal in BoardEntity.Inventory.PopIllegalSpawnerItems())
            User.Win(illegal.SetID, illegal.Level, "spawner_inventory_fix");

        // Repaired before anybody is told, so that no screen meets an item that does not exist.
        CheckRewardAreaEntity();
        RepairInventory();
        EventBus<BoardEvent.InitializeBoard>.Raise(new(BoardEntity, EventEntity, BoardData, BoardData.MetaData, level, IsEventBoard));
        if (!IsEventBoard)
            SendInitAnalyticsEvents();
        EventBus<BoardEvent.InitializeInventory>.Raise(
            new(BoardEntity, EventEntity, !BoardData.ShowInventory, MergeParticleController.BoardParticleFactory)
        );
    }

    private void SendBoardSessionFunnelEvent(GameStatusState state) =>
        Master.SessionFunnelController.SetGameStatus(GameSessionStatus.BoardInit, state);
}
