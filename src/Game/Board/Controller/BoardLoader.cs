/*
 * Builds a board from its save in two stages that share the session. BuildBoard waits for the
 * startup content, moves misplaced items, creates the cells and items and computes their marks.
 * OpenBoard then sets session.IsInitialized, which BoardController checks before it updates marks
 * or saves on destruction. OpenBoard must therefore come second, when the cells and items exist.
 */
namespace RibbonRoom;

/// <summary>Builds the shown board from the save.</summary>
public sealed class BoardLoader(
    BoardSession session,
    CellAndItemLoader cellAndItemLoader,
    BoardActionReports reports,
    SpawnerControl spawnerControl,
    ItemMarks itemMarks,
    BoardController board
)
{
    private const int SpareItemCountInPool = 5;

    /// <summary>Creates the cells and items. Until this is done, the player's data is not saved.</summary>
    public async Task BuildBoard()
    {
        LogTimeSinceBoardLastPlayed();
        board.MergeParticleController.CreateMergePartnerRingIfMissing();
        FillItemPool();
        // The block lasts until the method ends, also when the wait or the creation of cells
        // throws.
        using var autoSpawnerBlock = spawnerControl.BlockAutoSpawners();
        // Becomes true again only after the cells and items exist. If a step in between throws, it
        // stays false.
        session.PlayerSave.IsInitialized = false;
        await Async.WaitUntil(CurrentGame.ContentDownloader.IsStartupContentLoaded, board.DestroyToken);

        session.ItemCollection = ItemCollectionHandler.Current;
        if (!session.IsEventBoard)
            LetterBoxes.AddFirstLetterBoxToBoard(session.PlayerSave);
        BoardActionReports.RegisterSpawnerSetIds(session.BoardData.GetAllItemSets());
        // Must precede the creation of cells and items, which works from the saved positions.
        session.SavedBoardRepair.MoveOutOfBoundsItemsToRewardsArea();
        await cellAndItemLoader.CreateCellsAndItems();

        session.PlayerSave.IsInitialized = true;
        if (session.EventEntity != null)
            session.EventEntity.IsInitialized = true;
        else
            session.User.UnlockBoostersOfLevel(session.User.Level);
        itemMarks.UpdateItemsRequiredByTasks();
        itemMarks.Update();
        if (!session.IsEventBoard)
            session.Features.NotifyOfInitializedBoard();
        CurrentGame.CurrencyCounters!.RefreshAllCounters();
    }

    /// <summary>Allows the player to use the board, and notifies the rest of the game.</summary>
    public void OpenBoard()
    {
        board.MergeHintController.Initialize(board);
        // From here on, session.DefaultRechargeStartTimeMs is the current time instead of the time
        // when the board was last played.
        session.IsInitialized = true;
        EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(IsInteractive: true));
        var level = session.SavedBoard.GetCurrentLevelRow(session.LevelTable);

        // The stored items are repaired first, so that the receivers of the event find no items that no longer exist in the game.
        RepairInventoryAndRewardsArea();
        EventBus<BoardEvents.BoardInitialized>.Raise(new(board, level));
        if (!session.IsEventBoard)
            reports.ReportBoardItemsAtSessionStart();
    }

    /// <summary>
    /// Counts the saved items before any repair and skips empty positions: 30 saved items give a
    /// pool of 35.
    /// </summary>
    private void FillItemPool() =>
        board.ObjectPool.Initialize([
            new("BoardItem", ObjectPoolKeys.ItemPoolKey, session.SavedPositions.Count(saved => saved?.Item != null) + SpareItemCountInPool),
        ]);

    private void RepairInventoryAndRewardsArea()
    {
        // Each removed spawner is given back as a won item, so the player does not lose it.
        var removedSpawners = session.PlayerSave.Inventory.RemoveSpawnersNoLongerAllowedOnShelf();
        foreach (var spawner in removedSpawners)
            session.User.AddWonItem(spawner.SetID, spawner.Level, "spawner_inventory_fix");
        session.SavedBoardRepair.ReplaceUnknownRewardsAreaItems();
        session.SavedBoardRepair.RepairInventory();
    }

    private void LogTimeSinceBoardLastPlayed()
    {
        var isNewBoard = session.SavedPositions.Count == 0;
        // A clock that was set back counts as 0. An absence of 90,500 ms is logged as 90 seconds,
        // because the division drops the rest.
        var absenceMs = isNewBoard ? 0 : Math.Max(0, DateUtils.GetCurrentUnixMilliseconds() - session.LastPlayedTimeMs);
        var occasion = isNewBoard ? "new creation" : $"{session.BoardData.Label} update offline gain {absenceMs / 1000} sec";
        LogManager.Log($"Spawner Charge Calculation Seconds Passed {absenceMs / 1000} in loadboard {occasion}");
        LogManager.Log($"offline millisecond passed board init {session.BoardData.Label}: {absenceMs}");
    }
}
