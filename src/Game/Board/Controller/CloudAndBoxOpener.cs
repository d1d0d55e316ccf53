namespace RibbonRoom;

/// <summary>Opens the clouds of the main board and the boxes of event boards.</summary>
public sealed class CloudAndBoxOpener(BoardSession session, BoardGrid grid, ItemPlacer placer, CancellationToken boardDestroyed)
{
    private const float SecondsBeforeOpeningBoxes = 2;

    /// <summary>
    /// Unlocks the cells below a cloud and adds their items in a single frame, so that the game never saves a partly opened cloud.
    /// </summary>
    public async Task OpenCloud(BoardCloud cloud)
    {
        await Async.WaitForNextFrame(boardDestroyed);
        try
        {
            UnlockCloudCells(cloud.MinPlayerLevelToOpen);
            cloud.RemoveCloud();
            if (!session.IsEventBoard)
                SaveOpenedCloud(cloud.MinPlayerLevelToOpen);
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
        SavedBoardClouds clouds = new(session.BoardData);
        foreach (var position in grid.Positions)
            if (clouds.TryUncoverItem(position.SavedPosition, unlockLevel))
                placer.ShowSavedItem(position, ItemOrigin.FromCloud);
    }

    public async Task OpenBoxesUnlockedByEventLevel(bool withAnimation = true)
    {
        EventBoardBoxes boxes = new(session.SavedBoard, session.BoardData);
        if (!boxes.HasBoxesUnlockedByEventLevel())
            return;
        using var automaticActionBlock = InputBlocker.BlockAutomaticActions();
        if (withAnimation)
            await Async.Delay(SecondsBeforeOpeningBoxes, boardDestroyed);
        // The boxes are only searched now, because a merge may have opened some of them during the delay.
        var openedItems = boxes.OpenBoxesUnlockedByEventLevel().ConvertAll(FindItem).ConvertAll(item => (item, item.ItemRuntimeData));
        foreach (var (item, data) in openedItems)
        {
            if (item.IsStillSameItem(data))
                item.Box.ShowOpened(withAnimation);
            if (withAnimation)
                await Async.WaitForNextFrame(boardDestroyed);
        }
    }

    /// <summary>Shows items whose boxes a merge has opened.</summary>
    public void ShowUnboxedItems(List<ItemEntity> items)
    {
        foreach (var item in items)
            FindItem(item).Box.ShowOpened(withAnimation: true);
    }

    private ItemController FindItem(ItemEntity item) => grid.GetBoardPosition(item.BoardIndex)!.Item!;
}
