namespace RibbonRoom;

/// <summary>Opens the clouds of the main board and the boxes of event boards.</summary>
public sealed class CloudAndBoxOpener(
    BoardSession session,
    BoardGrid grid,
    ItemPlacer placer,
    ItemMarks itemMarks,
    CancellationToken boardDestroyed
)
{
    private const float SecondsBeforeOpeningBoxes = 2;

    /// <summary>
    /// Unlocks the cells below a cloud and adds their items in a single frame, so that the game never saves a partly opened cloud.
    /// </summary>
    public async Task OpenCloud(int unlockLevel, Action? onCellsUnlocked)
    {
        await Async.WaitForNextFrame(boardDestroyed);
        try
        {
            UnlockCloudCells(unlockLevel);
            onCellsUnlocked?.Invoke();
            if (!session.IsEventBoard)
                SaveOpenedCloud(unlockLevel);
        }
        catch (Exception exception)
        {
            LogManager.LogFailedAction("SetCloudItemsAsyncError", exception);
        }
    }

    private void SaveOpenedCloud(int unlockLevel)
    {
        if (session.PlayerSave.OpenedCloudLevels.Contains(unlockLevel))
            return;
        session.PlayerSave.OpenedCloudLevels.Add(unlockLevel);
        session.SavePlayerData();
    }

    private void UnlockCloudCells(int unlockLevel)
    {
        foreach (var position in grid.Positions)
        {
            var cell = position.Cell.CellEntity;
            if (!cell.IsLocked || cell.UnlockLevel != unlockLevel)
                continue;
            var initial = CurrentGame.Balance.InitialBoardConfig.InitialPositionData[grid.GetPositionIndex(position.Coordinate)];
            UnlockCell(cell, initial);
            if (initial.SetID > 0 && initial.LevelID > 0)
                AddInitialItem(initial, cell, position.Coordinate);
        }
    }

    private static void UnlockCell(BoardCellEntity cell, InitialCellData initial)
    {
        cell.IsLocked = false;
        cell.UnlockLevel = 1;
        cell.IsItemLocked = initial.IsItemLocked;
        cell.IsItemBoxed = initial.IsItemBoxed;
        cell.LockedItemSetID = initial.SetID;
        cell.LockedItemLevel = initial.LevelID;
    }

    private void AddInitialItem(InitialCellData initial, BoardCellEntity cell, Coordinate coordinate)
    {
        var data = session.BoardData.GetItemInCurrentChainVersion(initial.SetID, initial.LevelID);
        if (data != null)
            placer.AddItem(ItemEntityFactory.Create(data.ToItemInfo(), "cloud", coordinate, cell.IsItemLocked), ItemOrigin.FromCloud);
    }

    /// <summary>Returns the boxes next to a merge that can be opened at the event's current level.</summary>
    private List<ItemController> GetOpenableNeighborBoxes(Coordinate targetCoordinate) =>
        [.. GetOpenableBoxes().Where(item => (item.Entity.BoardIndex - targetCoordinate).GetSquaredMagnitude() == 1)];

    private List<ItemController> GetBoxesUnlockedByEventLevel() => [.. GetOpenableBoxes().Where(item => item.Entity.UnboxLevel != 0)];

    private IEnumerable<ItemController> GetOpenableBoxes() =>
        session.EventEntity is { } boardEvent
            ? grid.Items.Where(item => item.Entity.IsBoxed && item.Entity.UnboxLevel <= boardEvent.Step)
            : [];

    public async Task OpenBoxesUnlockedByEventLevel(bool withAnimation = true)
    {
        var boxes = GetBoxesUnlockedByEventLevel();
        if (boxes.Count == 0)
            return;
        using var automaticActionBlock = InputBlocker.BlockAutomaticActions();
        if (withAnimation)
            await Async.Delay(SecondsBeforeOpeningBoxes, boardDestroyed);
        foreach (var box in boxes)
        {
            box.Unbox(withAnimation);
            if (withAnimation)
                await Async.WaitForNextFrame(boardDestroyed);
        }
        itemMarks.UpdateTaskProgress();
    }

    public void OpenNeighborBoxes(Coordinate mergeCell)
    {
        foreach (var box in GetOpenableNeighborBoxes(mergeCell))
            box.Unbox(withAnimation: true);
    }
}
