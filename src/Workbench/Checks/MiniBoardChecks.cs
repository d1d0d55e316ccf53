namespace Workbench;

/// <summary>Checks that every room of the mini board event can be completed and leads to the next one.</summary>
internal static class MiniBoardChecks
{
    public static IEnumerable<BoardItemData> MiniBoardItems => Data.OwnItemSets.Values.SelectMany(set => set.Items);

    private static MiniBoardData Data =>
        new(RecurringEventContentReader.LoadContent<MiniBoardContent>(FeatureIDs.MiniBoardProgression, "")!.BoardItemDictionary);

    [ContentCheck]
    internal static IEnumerable<string> FindMiniBoardErrors() =>
        ContentCheck.FindErrorsInEachProfile<MiniBoardProgressionConfigItem>("mini_board_progression_config", config =>
            FindRoomErrors(config.MiniBoardProgression)
        );

    private static IEnumerable<string> FindRoomErrors(MiniBoardProgressionExtraConfigItem config) =>
        FindTargetErrors(config).Concat(FindItemErrors(config)).Concat(FindMergeRewardErrors(config)).Concat(FindCellErrors(config));

    private static IEnumerable<string> FindTargetErrors(MiniBoardProgressionExtraConfigItem config)
    {
        var targets = config.TargetItemLevels;
        if (targets.Count != config.InitialBoardDataList.Count)
            yield return $"there are {config.InitialBoardDataList.Count} rooms and {targets.Count} wanted pieces";
        if (targets.Zip(targets.Skip(1)).Any(pair => pair.Second <= pair.First))
            yield return "the wanted pieces must get finer from room to room";
        if (targets.LastOrDefault() != Data.ItemSetsById[config.MainItemSetID].Items.Count)
            yield return "the last room must want the finest piece";
    }

    private static IEnumerable<string> FindItemErrors(MiniBoardProgressionExtraConfigItem config)
    {
        foreach (var item in MiniBoardItems)
        {
            if (!Sprite.Exists(item.Picture))
                yield return $"there is no picture {item.Picture}";
            if (item is BoardItemSpawnerData or BoardItemChestSpawner)
                yield return $"{item} would give without end, or never: only crates can be emptied here";
            if (item is BoardItemPerishableSpawner && !config.PerishableSpawnerList.Exists(crate => crate.SetIDLevel == $"{item}"))
                yield return $"nobody knows what is in the crate {item}";
        }
    }

    private static IEnumerable<string> FindMergeRewardErrors(MiniBoardProgressionExtraConfigItem config)
    {
        var data = Data;
        foreach (var merge in config.ItemMergeRewardList)
        foreach (var extraItem in merge.Rewards)
        {
            var itemData = data.GetBoardItemData(ItemKeyParser.ParseItemInfo(extraItem.SetIDLevel));
            if (itemData is null)
                yield return $"a merge of {merge.SetIDLevel} brings {extraItem.SetIDLevel}, which can't lie there";
            if (extraItem.Quantity != 1)
                yield return $"a merge of {merge.SetIDLevel} brings one {extraItem.SetIDLevel} for each time that it is named";
            if (itemData is BoardItemRewardHolder && extraItem.Reward is null)
                yield return $"a merge of {merge.SetIDLevel} brings an empty present";
        }
    }

    private static IEnumerable<string> FindCellErrors(MiniBoardProgressionExtraConfigItem config)
    {
        var data = Data;
        var rooms = config.InitialBoardDataList;
        foreach (var (i, room) in rooms.Index())
        {
            var cells = room.InitialPositionData;
            var doors = cells.Count(cell => data.GetExactItemData(cell.SetID, cell.LevelID, skipWarning: true) is BoardItemFixture);
            if (cells.Count != room.RowCount * room.ColumnCount)
                yield return $"room {i + 1} needs a first position for each of its cells";
            if (i < rooms.Count - 1 && doors != 1)
                yield return $"room {i + 1} has {doors} doors";
            if (room is not { ColumnCount: <= 7, RowCount: <= 7 })
                yield return $"room {i + 1} is larger than the house";
            var hasLockedCell = cells.Exists(cell => cell.IsCellLocked);
            var hasLockedBox = cells.Exists(cell => cell.IsItemBoxed && cell.CellUnlockLevel > BaseMiniBoardController.MaxUnboxLevel);
            if (hasLockedCell || hasLockedBox)
                yield return $"room {i + 1} has a cell or a box that nothing opens";
        }
    }
}
