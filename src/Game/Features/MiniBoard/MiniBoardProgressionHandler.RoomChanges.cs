namespace RibbonRoom;

/// <summary>The progress that a new piece of furniture has caused.</summary>
/// <param name="ShelfLevel">The place on the shelf to which the piece flies.</param>
/// <param name="CompletedRoom">Null if the room is not completed yet.</param>
public sealed record MiniBoardProgress(int ShelfLevel, MiniBoardRoomResult? CompletedRoom);

// Changes the room, and saves and reports the player's progress.
public sealed partial class MiniBoardProgressionHandler
{
    private SavedMiniBoard SavedBoard => new(SavedProgress, MiniBoardData, extraConfig);

    /// <summary>Creates or repairs the saved room before it is shown.</summary>
    public void PrepareRoom() => SavedBoard.PrepareRoom(InitialLayout).ForEach(ReportItemIfNewInRoom);

    /// <summary>Changes the room. If this completes it, the save contains the next room afterwards.</summary>
    public (MiniBoardChange Change, MiniBoardProgress? Progress) ApplyRoomChange(Func<SavedMiniBoard, MiniBoardChange> change)
    {
        var result = change(SavedBoard);
        // These reports contain the room number, so they come before the completion of the room.
        result.NewItems.ForEach(created => ReportItemIfNewInRoom(created.Item));
        SavePlayerData();
        return (result, result.ItemFromPlayerAction == null ? null : SaveProgress(result.ItemFromPlayerAction.ToItemInfo()));
    }

    /// <returns>Null if the item is neither the room's goal nor the highest piece of furniture so far.</returns>
    private MiniBoardProgress? SaveProgress(ItemInfo item)
    {
        if (item.SetID != extraConfig.MainItemSetID || SavedProgress.IsLastBoardCompleted)
            return null;
        var goalLevel = GoalFurnitureLevel;
        var completesRoom = item.Level >= goalLevel;
        var isHighestLevelSoFar = item.Level > SavedProgress.MaxLevelItemSeen;
        if (isHighestLevelSoFar)
            SavedProgress.MaxLevelItemSeen = item.Level;
        else if (!completesRoom)
            return null;
        MiniBoardProgress progress = completesRoom ? new(goalLevel, CompleteRoom(item)) : new(item.Level, CompletedRoom: null);
        ReportGainedPoints(0, "max_level_item");
        return progress;
    }

    /// <summary>Reports the first item of its kind in a room. Furniture is reported separately.</summary>
    private void ReportItemIfNewInRoom(MiniBoardItemEntity item)
    {
        var data = MiniBoardData.GetItemData(item.ToItemInfo())!;
        if (data is RewardDisplayBoardItem or ImmovableBoardItem or CollectableBoardItem || item.SetID == extraConfig.MainItemSetID)
            return;
        if (SavedProgress.TryMarkItemAsReported(item.ToItemInfo()))
            EventBus<AnalyticsEvents.BoardItemSpawn>.Raise(
                new(data, IsFirstOfItsKind: true, Reason: "", GetProgressForAnalytics(gainedPoints: 0))
            );
    }
}
