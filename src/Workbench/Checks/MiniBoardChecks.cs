namespace Workbench;

/// <summary>Every room of the doll's house can be won, and leads on.</summary>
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

    private static IEnumerable<string> FindRoomErrors(MiniBoardProgressionExtraConfigItem config)
    {
        var (data, targets, rooms) = (Data, config.TargetItemLevels, config.InitialBoardDataList);
        if (targets.Count != rooms.Count)
            yield return $"there are {rooms.Count} rooms and {targets.Count} wanted pieces";
        if (targets.Zip(targets.Skip(1)).Any(pair => pair.Second <= pair.First))
            yield return "the wanted pieces must get finer from room to room";
        if (targets.LastOrDefault() != data.ItemSetsById[config.MainItemSetID].Items.Count)
            yield return "the last room must want the finest piece";
        foreach (var item in MiniBoardItems)
        {
            if (!Sprite.Exists(item.Picture))
                yield return $"there is no picture {item.Picture}";
            if (item is BoardItemSpawnerData or BoardItemChestSpawner)
                yield return $"{item} would give without end, or never: only crates can be emptied here";
            if (item is BoardItemPerishableSpawner && !config.PerishableSpawnerList.Exists(crate => crate.SetIDLevel == $"{item}"))
                yield return $"nobody knows what is in the crate {item}";
        }
        foreach (var merge in config.ItemMergeRewardList)
        foreach (var extra in merge.Rewards)
        {
            var kind = data.GetBoardItemData(ItemKeyParser.ParseItemInfo(extra.SetIDLevel));
            if (kind is null)
                yield return $"a merge of {merge.SetIDLevel} brings {extra.SetIDLevel}, which can't lie there";
            if (extra.Quantity != 1)
                yield return $"a merge of {merge.SetIDLevel} brings one {extra.SetIDLevel} for each time that it is named";
            if (kind is BoardItemRewardHolder && extra.Reward is null)
                yield return $"a merge of {merge.SetIDLevel} brings an empty present";
        }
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
            if (
                cells.Exists(cell =>
                    cell.IsCellLocked || (cell.IsItemBoxed && cell.CellUnlockLevel > BaseMiniBoardController.MaxUnboxLevel)
                )
            )
                yield return $"room {i + 1} has a cell or a box that nothing opens";
        }
    }
}
