namespace RibbonRoom;

public partial class BoardController : IEventReceiver<BoardEvent.CloudDestroy>
{
    public void OnEvent(BoardEvent.CloudDestroy e) => ProcessCloudDestroy(e.Level, e.OnItemsSet).Forget();

    /// <summary>Cells, items and the opened level change in one frame, so that no save holds a half-opened cloud.</summary>
    public async Task ProcessCloudDestroy(int level, Action? onItemsSet)
    {
        await Async.NextFrame(Life);
        try
        {
            SetCloudItems(level);
            onItemsSet?.Invoke();
            if (IsEventBoard || BoardEntity.OpenedCloudLevels.Contains(level))
                return;
            BoardEntity.OpenedCloudLevels.Add(level);
            Save();
        }
        catch (Exception exception)
        {
            LogManager.LogFailure("SetCloudItemsAsyncError", exception);
        }
    }

    private void SetCloudItems(int level)
    {
        foreach (var position in _positions)
        {
            var cell = position.Cell.CellEntity;
            if (!cell.IsLocked || cell.UnlockLevel != level)
                continue;
            var initial = Balance.BalanceInitialBoardConfig.InitialPositionData[GetListPosition(position.Index)];
            (cell.IsLocked, cell.UnlockLevel) = (false, 1);
            (cell.IsItemLocked, cell.IsItemBoxed) = (initial.IsItemLocked, initial.IsItemBoxed);
            (cell.LockedItemSetID, cell.LockedItemLevel) = (initial.SetID, initial.LevelID);
            if (initial.SetID > 0 && initial.LevelID > 0 && BoardData.GetBoardItemData(initial.SetID, initial.LevelID) is { } data)
                Bring(ItemEntityFactory.Make(data.ToItemInfo(), "cloud", position.Index, cell.IsItemLocked), ItemOrigin.FromCloud);
        }
    }
}
