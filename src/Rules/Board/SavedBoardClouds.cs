namespace RibbonRoom;

/// <summary>Opens the clouds that cover cells of the saved main board until the player reaches their level.</summary>
public sealed class SavedBoardClouds(BoardData board)
{
    /// <summary>Unlocks a cell under the cloud of this level, and adds the cell's first item.</summary>
    /// <returns>True if there is an item.</returns>
    public bool TryUncoverItem(BoardPositionEntity position, int unlockLevel)
    {
        var cell = position.Cell;
        if (!cell.IsLocked || cell.UnlockLevel != unlockLevel)
            return false;
        var initial = CurrentGame.Balance.InitialBoardConfig.InitialPositionData[board.GetCellIndex(position.Index)];
        cell.IsLocked = false;
        cell.UnlockLevel = 1;
        cell.IsItemLocked = initial.IsItemLocked;
        cell.IsItemBoxed = initial.IsItemBoxed;
        cell.LockedItemSetID = initial.SetID;
        cell.LockedItemLevel = initial.LevelID;

        var hasItem = initial is { SetID: > 0, LevelID: > 0 };
        if (!hasItem || board.GetItemInCurrentChainVersion(initial.SetID, initial.LevelID) is not { } data)
            return false;
        var item = ItemEntityFactory.Create(data.ToItemInfo(), "cloud", isJelly: initial.IsItemLocked);
        BoardPositionEntity.SetItems((position, ItemStartState.Initialize(item, board)));
        return true;
    }
}
