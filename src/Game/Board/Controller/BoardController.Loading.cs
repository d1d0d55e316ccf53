/*
 * Turns a save into a playable board, in an order that later steps rely on. StartBoard runs the
 * event or main start and handles its failures. On the main board, LoadOrCreateBoardSave sets up
 * the save, the tables and the item pool. InitializeBoard then creates cells and items column by
 * column, and FinishBoardInitialization marks the board as initialized, repairs the stored items
 * and raises the events that announce the board. Waiting steps use DestroyToken, so destroying the
 * board cancels the loading.
 */
namespace RibbonRoom;

// Loads the save and builds the board from it.
public partial class BoardController
{
    private const int SpareItemCountInPool = 5;

    /// <summary>
    /// Both repair helpers are created anew on each access, so they work with the current
    /// PlayerSave even though LoadOrCreateBoardSave assigns it only during loading. Don't keep
    /// state in them between calls.
    /// </summary>
    private SavedBoardRepair SavedBoardRepair => new(SavedBoard, PlayerSave, BoardData);
    private PlayerProgressRepair PlayerProgressRepair => new(PlayerSave, BoardData, LevelTable);

    /// <summary>Starts the board. If loading fails, the app restarts or shows the support dialog.</summary>
    private async Task StartBoard()
    {
        try
        {
            // Cancellation passes through the filter below and is not treated as a broken save,
            // since it only means that the board was destroyed while loading.
            await (IsEventBoard ? StartEventBoard() : StartMainBoard());
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
            if (IsEventBoard)
                CloseBrokenEventAndRestartApp();
            else if (!GameRoot.TryRestartWithOlderSave())
                GameRoot.SplashScreen.HelpButton.OpenSupportDialog();
        }
    }

    private async Task StartMainBoard()
    {
        ReportBoardLoadingStep(StartupStepState.Start);
        UseNewItemImagesForFirstSpecialTask();
        MergeParticleController.CreateMergePartnerRingIfMissing();
        await LoadOrCreateBoardSave();
        PlayerProgressRepair.MigrateDailyRewardProgress();
        // Needs the PlayerSave, level table and item pool from LoadOrCreateBoardSave. The currency
        // counters are initialized only afterwards, from the same save.
        await InitializeBoard();
        InitializeCurrencyCountersAndEnergy();
        FinishBoardInitialization();
        ReportBoardLoadingStep(StartupStepState.Finish);

        User.SortWonItemsByType();
        GameRoot.ContentDownloader.DownloadContentOfNextCharacter();
        GameRoot.ContentDownloader.RemoveUnusedContent();
        if (Installation.IsTester())
            LogMissingItemTranslations();
    }

    private void InitializeCurrencyCountersAndEnergy()
    {
        GameRoot.CurrencyCounters.Initialize(PlayerSave);
        GameRoot.GrantOfflineEnergy(User, isBoardInit: true);
        GameRoot.ResumeUnlimitedEnergy();
    }

    private void UseNewItemImagesForFirstSpecialTask()
    {
        var isOldInstallation =
            GeneralUtils.CompareAppVersions(Installation.GetInstallVersion(), SpecialTaskData.MinInstallVersionForNewImages) < 0;
        if (isOldInstallation)
            return;
        var specialTask = BoardData.StoryData?.GetSpecialTaskData(1);
        if (specialTask == null)
            return;
        var images = specialTask.UI;
        var items = BoardData.GetItemSet(specialTask.ItemSet)?.Items;
        // The images are matched to the items by position, so nothing is replaced unless both
        // lists have the same length. A missing item set gives a null count, which also differs
        // and returns here.
        if (items?.Count != images.ItemImagesTask1Override.Count)
            return;
        // Changes the shared item data itself, so it must run before the items are created from
        // it.
        foreach (var (item, imageName) in items.Zip(images.ItemImagesTask1Override))
            item.Image = Sprite.Get(imageName);
        images.GoalImage = images.GoalImageTask1Override;
    }

    /// <summary>Requests the name of every item and item set, because the localizer then logs missing translations.</summary>
    private void LogMissingItemTranslations()
    {
        foreach (var set in BoardData.GetAllItemSets())
        {
            Localizer.Instance.GetItemSetName(set);
            foreach (var item in set.Items)
                Localizer.Instance.GetItemName(item);
        }
    }

    private async Task LoadOrCreateBoardSave()
    {
        // Null means that the player has no board yet. This decides below between filling a new
        // save and repairing the existing one.
        PlayerSave? savedBoard = CurrentGame.Player;
        // Either condition is enough here. InitializeBoard later waits for the activated remote
        // config in any case.
        await Async.WaitUntil(() => CurrentGame.IsRemoteConfigActivated || ConfigClient.IsSaveAdaptedToBalanceTestGroup, DestroyToken);
        await Async.WaitUntil(() => Balance.InitialBoardConfig != null, DestroyToken);

        DesignedTasks = Balance.BoardTasksConfig.BoardTaskData;
        BoardData.MakeoverData.SetTaskTable(Balance.MakeoverTasksConfig.MainMetaTaskData);
        LevelTable = BoardData.GetPlayerOrEventLevelData();

        // Assigned before the branches, because both of them, and the repair helpers, read
        // PlayerSave.
        PlayerSave = savedBoard ?? new PlayerSave(BoardData);
        if (savedBoard == null)
            InitializeNewBoardSave();
        else
            RepairBoardSave();
        FillItemPool();

        GameRoot.SetPlayerSaveIfMissing(PlayerSave);
        Features.InitializeHandlers(PlayerSave);
        PlayerSave.Initialize(DesignedTasks, BoardData, LevelTable);
        // Only an existing save can hold a finished character with open makeover tasks. The result
        // may be null, and its display isn't awaited, so loading continues without waiting for an
        // idle player.
        if (savedBoard != null)
            PlayerProgressRepair.CompleteMakeoverTasksOfFinishedCharacter()?.ShowWhenPlayerIsIdle(new()).FireAndForget();
    }

    private void InitializeNewBoardSave()
    {
        PlayerSave.SaveTaskXPValuesIfChanged(Balance.BoardTasksConfig);
        LogTimeSinceBoardLastPlayed(isNewBoard: true);
    }

    private void RepairBoardSave()
    {
        LogTimeSinceBoardLastPlayed(isNewBoard: false);
        // Runs before the other repairs, so that they find the parts of the save they work on.
        PlayerProgressRepair.CreateMissingSaveParts();
        SavedBoardRepair.AddMissingItemOriginHistories();
        ConfigClient.CopyInstallDataToSave(PlayerSave);
        PlayerSave.FixNegativeBoosterCounts();
        PlayerProgressRepair.AddMissingDataToPendingLevelUp();
        Features.ItemChainManager.ArchiveChainVersionsOfPassedPlayerLevels();
    }

    /// <summary>
    /// Sized by the saved items plus spares: 30 occupied positions give a pool of 35. Items in
    /// locked cells are counted too, although they aren't created during loading.
    /// </summary>
    private void FillItemPool() =>
        ObjectPool.Initialize([
            new("BoardItem", NodeTagsAndPoolKeys.ItemPoolKey, SavedPositions.Count(saved => saved?.Item != null) + SpareItemCountInPool),
        ]);

    private async Task InitializeBoard()
    {
        BlockAutoSpawners();
        // Stays false until all cells and items exist, so that a half-built board isn't taken for
        // a finished one. The auto spawners are blocked for the same span.
        PlayerSave.IsInitialized = false;
        await Async.WaitUntil(
            () => CurrentGame.IsRemoteConfigActivated && GameRoot.ContentDownloader.IsStartupContentLoaded(),
            DestroyToken
        );

        ItemCollection = ItemCollectionHandler.Current;
        if (!IsEventBoard)
            GameRoot.LetterBoxItemRewardHandler.Initialize(this);
        RegisterSpawnerSetIds(BoardData.GetAllItemSets());
        // Must come before the cells are created, because CreateCellsAndItems visits only
        // coordinates within the board's columns and rows and would skip an item outside them.
        SavedBoardRepair.MoveOutOfBoundsItemsToRewardsArea();
        await CreateCellsAndItems();

        PlayerSave.IsInitialized = true;
        if (EventEntity != null)
            EventEntity.IsInitialized = true;
        else
            User.UnlockBoostersOfLevel(User.Level);
        UpdateItemCheckMarks();
        UnblockAutoSpawners();
        if (!IsEventBoard)
            Features.NotifyOfInitializedBoard();
        GameRoot.CurrencyCounters.RefreshAllCounters();
    }

    /// <summary>Creates the cells and items of one column in each frame, so that no frame takes too long.</summary>
    private async Task CreateCellsAndItems()
    {
        for (var x = 0; x < BoardData.ColumnCount; x++)
        {
            for (var y = 0; y < BoardData.RowCount; y++)
                CreateCellAndItem(new Coordinate(x, y));
            // A board with 7 columns therefore spreads its creation over 7 frames. Other code can
            // run in between and see only part of the positions.
            await Async.WaitForNextFrame(DestroyToken);
        }
    }

    private void CreateCellAndItem(Coordinate coordinate)
    {
        var saved = SavedBoardRepair.GetOrCreateSavedPosition(coordinate);
        var cell = CreateCell(saved.Cell, GetLocalPosition(coordinate));
        // The position is added before the item is looked at, so empty and locked cells also get
        // one.
        _positions.Add(new BoardPosition(saved, cell));

        var entity = saved.Item;
        // An item in a locked cell stays in the save but isn't shown yet.
        if (entity == null || saved.Cell.IsLocked)
            return;
        entity.BoardIndex = coordinate;
        // The failure of one item is logged and the loop goes on, so a single broken entry doesn't
        // stop the whole board from loading.
        try
        {
            LoadSavedItem(saved, entity);
        }
        catch (Exception exception)
        {
            // Loading may already have replaced or removed the saved item when it failed, so the
            // log names the current one and falls back to the one read at the start.
            var replacementOrOriginalItem = saved.Item ?? entity;
            LogManager.LogFailedAction(
                $"InitializeBoard exception: cell: {coordinate.x}_{coordinate.y} item: {replacementOrOriginalItem} exception",
                exception
            );
        }
    }

    private void LoadSavedItem(BoardPositionEntity saved, ItemEntity entity)
    {
        if (entity.RepresentsNoItem())
        {
            saved.RemoveItemAndItemUnderCloud();
            return;
        }
        var isKnownItem = FindItemData(entity.SetID, entity.Level) != null;
        // An item whose set and level no longer exist is exchanged for a replacement. If there is
        // none, the position is cleared, so that the save doesn't keep an item the board can't
        // show.
        var loadedEntity = isKnownItem ? entity : SavedBoardRepair.ReplaceUnknownItem(saved);
        if (loadedEntity == null)
            saved.RemoveItemAndItemUnderCloud();
        else
            AddItem(loadedEntity, ItemOrigin.Loaded);
    }

    private void FinishBoardInitialization()
    {
        MergeHintController.Initialize(this);
        // Set before the events are raised, so that their receivers already see an initialized
        // board.
        IsInitialized = true;
        EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(IsInteractive: true));
        // Event boards take the level from the event's own progress, the main board from the
        // player's.
        var level = EventEntity != null ? LevelTable.GetCurrentLevelRow(EventEntity) : LevelTable.GetCurrentLevelRow(User);

        // The stored items are repaired first, so that the receivers of the event find no items that no longer exist in the game.
        RepairInventoryAndRewardsArea();
        EventBus<BoardEvents.BoardInitialized>.Raise(new(PlayerSave, EventEntity, BoardData, BoardData.MakeoverData, level, IsEventBoard));
        if (!IsEventBoard)
            ReportBoardItemsAtSessionStart();
        EventBus<BoardEvents.InventoryInitialized>.Raise(
            new(PlayerSave, EventEntity, !BoardData.ShowInventory, MergeParticleController.BoardParticleFactory)
        );
    }

    private void RepairInventoryAndRewardsArea()
    {
        // Spawners that may not stay on the shelf are given back as won items, so the player
        // doesn't lose them. This precedes the replacement of unknown rewards area items.
        var removedSpawners = PlayerSave.Inventory.RemoveSpawnersNoLongerAllowedOnShelf();
        foreach (var spawner in removedSpawners)
            User.AddWonItem(spawner.SetID, spawner.Level, "spawner_inventory_fix");
        SavedBoardRepair.ReplaceUnknownRewardsAreaItems();
        SavedBoardRepair.RepairInventory();
    }

    private void ReportBoardLoadingStep(StartupStepState state) => GameRoot.StartupStepReporter.SetStepState(StartupStep.BoardInit, state);
}
