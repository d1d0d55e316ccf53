/*
 * Opens the cells under a cloud when an event asks for it: their saved state is replaced by the
 * initial board config, and their initial items are added. The unlock level ties a cloud to its
 * cells. On the main board, the opened level is then recorded and saved.
 */
namespace RibbonRoom;

public partial class BoardController : IEventReceiver<BoardEvents.CloudOpeningStarted>
{
    public void OnEvent(BoardEvents.CloudOpeningStarted e) => OpenCloud(e.UnlockLevel, e.CellsUnlockedCallback).FireAndForget();

    /// <summary>
    /// Unlocks the cells below a cloud and adds their items in a single frame, so that the game never saves a partly opened cloud.
    /// </summary>
    public async Task OpenCloud(int unlockLevel, Action? onCellsUnlocked)
    {
        // The wait stands outside the try block, so a cancellation when the board is destroyed is
        // not logged as a failed opening.
        await Async.WaitForNextFrame(DestroyToken);
        try
        {
            UnlockCloudCells(unlockLevel);
            onCellsUnlocked?.Invoke();
            if (!IsEventBoard)
                SaveOpenedCloud(unlockLevel);
        }
        catch (Exception exception)
        {
            LogManager.LogFailedAction("SetCloudItemsAsyncError", exception);
        }
    }

    private void SaveOpenedCloud(int unlockLevel)
    {
        // A level is recorded only once, and nothing is saved if it is already in the list.
        if (PlayerSave.OpenedCloudLevels.Contains(unlockLevel))
            return;
        PlayerSave.OpenedCloudLevels.Add(unlockLevel);
        SavePlayerData();
    }

    private void UnlockCloudCells(int unlockLevel)
    {
        foreach (var position in _positions)
        {
            var cell = position.Cell.CellEntity;
            // Cells that are already open are skipped, so opening the same level again does not
            // add their items twice.
            if (!cell.IsLocked || cell.UnlockLevel != unlockLevel)
                continue;
            // The initial data is read by position index, so it must list the cells in the same
            // order as the positions.
            var initial = Balance.InitialBoardConfig.InitialPositionData[GetPositionIndex(position.Coordinate)];
            UnlockCell(cell, initial);
            // A set or level of 0 means that the cell starts empty.
            if (initial.SetID > 0 && initial.LevelID > 0)
                AddInitialItem(initial, cell, position.Coordinate);
        }
    }

    private static void UnlockCell(BoardCellEntity cell, InitialCellData initial)
    {
        cell.IsLocked = false;
        // The old unlock level is replaced, so the cell no longer belongs to the cloud's level
        // unless that level is 1.
        cell.UnlockLevel = 1;
        cell.IsItemLocked = initial.IsItemLocked;
        cell.IsItemBoxed = initial.IsItemBoxed;
        cell.LockedItemSetID = initial.SetID;
        cell.LockedItemLevel = initial.LevelID;
    }

    private void AddInitialItem(InitialCellData initial, BoardCellEntity cell, Coordinate coordinate)
    {
        var data = BoardData.GetItemInCurrentChainVersion(initial.SetID, initial.LevelID);
        // UnlockCell must have run before, because the lock state of the new item is read from the
        // cell. An item without data in the current chain version is left out.
        if (data != null)
            AddItem(ItemEntityFactory.Create(data.ToItemInfo(), "cloud", coordinate, cell.IsItemLocked), ItemOrigin.FromCloud);
    }
}
