namespace RibbonRoom;

public partial class BoardController : IEventReceiver<BoardEvents.OpenCloud>
{
    public void OnEvent(BoardEvents.OpenCloud e) => OpenCloud(e.UnlockLevel, e.CellsUnlockedCallback).FireAndForget();

    /// <summary>
    /// Unlocks the cells below a cloud and adds their items in a single frame, so that no save contains a partly opened cloud.
    /// </summary>
    public async Task OpenCloud(int level, Action? onCellsUnlocked)
    {
        await Async.WaitForNextFrame(DestroyToken);
        try
        {
            UnlockCloudCells(level);
            onCellsUnlocked?.Invoke();
            if (IsEventBoard || BoardEntity.OpenedCloudLevels.Contains(level))
                return;
            BoardEntity.OpenedCloudLevels.Add(level);
            SavePlayerData();
        }
        catch (Exception exception)
        {
            LogManager.LogFailedAction("SetCloudItemsAsyncError", exception);
        }
    }

    private void UnlockCloudCells(int level)
    {
        foreach (var position in _positions)
        {
            var cell = position.Cell.CellEntity;
            if (!cell.IsLocked || cell.UnlockLevel != level)
                continue;
            var initial = Balance.InitialBoardConfig.InitialPositionData[GetPositionIndex(position.Coordinate)];
            cell.IsLocked = false;
            cell.UnlockLevel = 1;
            cell.IsItemLocked = initial.IsItemLocked;
            cell.IsItemBoxed = initial.IsItemBoxed;
            cell.LockedItemSetID = initial.SetID;
            cell.LockedItemLevel = initial.LevelID;
            if (initial.SetID <= 0 || initial.LevelID <= 0)
                continue;
            var data = BoardData.GetItemInCurrentGeneration(initial.SetID, initial.LevelID);
            if (data != null)
                AddItem(ItemEntityFactory.Create(data.ToItemInfo(), "cloud", position.Coordinate, cell.IsItemLocked), ItemOrigin.FromCloud);
        }
    }
}
