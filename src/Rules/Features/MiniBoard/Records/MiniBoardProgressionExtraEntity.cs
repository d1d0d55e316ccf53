namespace RibbonRoom;

/// <summary>The saved progress in the doll's house, in addition to the board.</summary>
public class MiniBoardProgressionExtraEntity : MiniBoardEntity
{
    /// <summary>The energy spent since spawners last dropped an item.</summary>
    public int SpawnerEnergyConsumeAmount;
    public bool IsLastBoardCompleted;

    /// <summary>The highest furniture level made so far, in any room.</summary>
    public int MaxLevelItemSeen;

    /// <summary>The items that were already reported to analytics in this room.</summary>
    public List<MiniBoardReportedItemLevels> SideItemProgressList = [];

    public void SwitchToRoom(int roomIndex)
    {
        MiniBoardAreaEntity.SwitchToRoom(roomIndex);
        SideItemProgressList.Clear();
    }

    /// <summary>Marks an item as reported. Returns false if it was already reported in this room.</summary>
    public bool TryMarkItemAsReported(ItemInfo itemInfo)
    {
        var progress = SideItemProgressList.Find(progress => progress.SetID == itemInfo.SetID);
        if (progress == null)
        {
            progress = new() { SetID = itemInfo.SetID };
            SideItemProgressList.Add(progress);
        }
        if (progress.SeenLevels.Contains(itemInfo.Level))
            return false;
        progress.SeenLevels.Add(itemInfo.Level);
        return true;
    }
}

/// <summary>The reported levels of one item set.</summary>
public class MiniBoardReportedItemLevels
{
    public int SetID;
    public List<int> SeenLevels = [];
}
