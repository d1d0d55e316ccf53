/*
 * Checks the mini board event against both its configuration and its items. FindMiniBoardErrors
 * hands each profile's configuration to FindRoomErrors, which joins four groups of findings:
 * target levels, items, merge rewards and the cells of the rooms. The items come from the event's
 * content and are the same whichever profile is checked.
 */
namespace Workbench;

/// <summary>Checks that every room of the mini board event can be completed and leads to the next one.</summary>
internal static class MiniBoardChecks
{
    public static IEnumerable<BoardItemData> MiniBoardItems => MiniBoardData.EventItemSetsById.Values.SelectMany(set => set.Items);

    /// <summary>
    /// Loads the content anew at each access, which is why methods that look up many items keep the
    /// result in a local variable.
    /// </summary>
    private static MiniBoardData MiniBoardData =>
        new(RecurringEventContentReader.LoadContent<MiniBoardContent>(FeatureIDs.MiniBoardProgression, "")!.BoardItemDictionary);

    [ContentCheck]
    internal static IEnumerable<string> FindMiniBoardErrors() =>
        ContentCheckRunner.FindErrorsInEachConfigProfile<MiniBoardProgressionConfig>("mini_board_progression_config", config =>
            FindRoomErrors(config.MiniBoardProgression)
        );

    private static IEnumerable<string> FindRoomErrors(MiniBoardRoomsAndItemsConfig config) =>
        FindTargetItemLevelErrors(config)
            .Concat(FindMiniBoardItemErrors(config))
            .Concat(FindMergeRewardErrors(config))
            .Concat(FindCellErrors(config));

    /// <summary>
    /// The position in TargetItemLevels is the room it belongs to, so the counts must agree.
    /// </summary>
    private static IEnumerable<string> FindTargetItemLevelErrors(MiniBoardRoomsAndItemsConfig config)
    {
        var targets = config.TargetItemLevels;
        if (targets.Count != config.InitialBoardDataList.Count)
            yield return $"there are {config.InitialBoardDataList.Count} rooms, but {targets.Count} TargetItemLevels: each room needs one";
        // Compares neighbours: 4, 7, 7 gives the pairs (4, 7) and (7, 7), and the second fails
        // because equal levels do not rise.
        if (targets.Zip(targets.Skip(1)).Any(pair => pair.Second <= pair.First))
            yield return "TargetItemLevels must rise from room to room";
        // If the main set has 9 levels, the last target must be 9.
        if (targets.LastOrDefault() != MiniBoardData.AllItemSetsById[config.MainItemSetID].Items.Count)
            yield return $"the last of the TargetItemLevels must be the highest level of set {config.MainItemSetID}";
    }

    private static IEnumerable<string> FindMiniBoardItemErrors(MiniBoardRoomsAndItemsConfig config)
    {
        foreach (var item in MiniBoardItems)
        {
            if (!Sprite.Exists(item.Picture))
                yield return $"there is no picture {item.Picture}";
            if (item is RechargingSpawnerBoardItem or ChestBoardItem)
                yield return $"{item} does not work on this board: only perishable spawners do";
            // The item's text form must equal SetIDLevel to the letter, as that is how the two are
            // matched.
            if (item is PerishableSpawnerBoardItem && !config.PerishableSpawnerList.Exists(crate => crate.SetIDLevel == $"{item}"))
                yield return $"the spawner {item} has no contents: add it to PerishableSpawnerList";
        }
    }

    private static IEnumerable<string> FindMergeRewardErrors(MiniBoardRoomsAndItemsConfig config)
    {
        var data = MiniBoardData;
        foreach (var merge in config.ItemMergeRewardList)
        foreach (var extraItem in merge.Rewards)
        {
            // Null if the board lacks the item. The type test for an empty gift below is then
            // false, so a missing item is not reported as a gift too.
            var itemData = data.GetItemData(ItemKeyConverter.ParseItemInfo(extraItem.SetIDLevel));
            if (itemData is null)
                yield return $"a merge of {merge.SetIDLevel} gives {extraItem.SetIDLevel}, which does not exist on this board";
            if (extraItem.Quantity != 1)
                yield return $"a merge of {merge.SetIDLevel} gives {extraItem.SetIDLevel}: Quantity must be 1. To give several, list the item several times";
            if (itemData is RewardDisplayBoardItem && extraItem.Reward is null)
                yield return $"a merge of {merge.SetIDLevel} gives an empty gift: add a Reward";
        }
    }

    private static IEnumerable<string> FindCellErrors(MiniBoardRoomsAndItemsConfig config)
    {
        var data = MiniBoardData;
        var rooms = config.InitialBoardDataList;
        // The index starts at 0, and the messages add 1 to count rooms from 1.
        foreach (var (i, room) in rooms.Index())
        {
            var cells = room.InitialPositionData;
            // An immovable item counts as a door. Cells where no item is found are simply no
            // doors, so the lookup is told not to warn.
            var doors = cells.Count(cell => data.GetItemData(cell.SetID, cell.LevelID, skipWarning: true) is ImmovableBoardItem);
            if (cells.Count != room.RowCount * room.ColumnCount)
                yield return $"room {i + 1} must have {room.RowCount * room.ColumnCount} entries in InitialPositionData, one for each cell, not {cells.Count}";
            // The last room leads nowhere and is exempt: of three rooms, the first two need
            // exactly one door each.
            if (i < rooms.Count - 1 && doors != 1)
                yield return $"room {i + 1} must have one door, not {doors}";
            if (room is not { ColumnCount: <= 7, RowCount: <= 7 })
                yield return $"room {i + 1} must have at most 7 columns and 7 rows";
            var hasLockedCell = cells.Exists(cell => cell.IsCellLocked);
            // Merges open boxes up to this level, so only a box above it counts as stuck, whereas
            // a locked cell is an error at any level.
            var hasLockedBox = cells.Exists(cell => cell.IsItemBoxed && cell.CellUnlockLevel > SavedMiniBoard.MaxBoxLevelOpenedByMerge);
            if (hasLockedCell || hasLockedBox)
                yield return $"room {i + 1} has a locked cell or box that players can never open";
        }
    }
}
