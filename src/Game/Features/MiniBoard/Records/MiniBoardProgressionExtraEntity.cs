namespace RibbonRoom;

/// <summary>The saved progress in the doll's house, in addition to the board.</summary>
public class MiniBoardProgressionExtraEntity : MiniBoardEntity
{
    /// <summary>The energy spent since spawners last dropped an item.</summary>
    public int SpawnerEnergyConsumeAmount;
    public bool IsLastBoardCompleted;

    /// <summary>The highest furniture level made so far, in any room.</summary>
    public int MaxLevelItemSeen;

    /// <summary>The items already reported in this room.</summary>
    public List<MiniBoardProgressionSideItemProgress> SideItemProgressList = [];

    public void SwitchToBoard(int boardIndex)
    {
        MiniBoardAreaEntity.SwitchToBoard(boardIndex);
        SideItemProgressList.Clear();
    }

    /// <summary>Marks an item as reported. Returns false if it was already reported in this room.</summary>
    public bool TryMarkItemAsSeen(ItemInfo kind)
    {
        var progress = SideItemProgressList.Find(progress => progress.SetID == kind.SetID);
        if (progress == null)
        {
            progress = new() { SetID = kind.SetID };
            SideItemProgressList.Add(progress);
        }
        if (progress.SeenLevels.Contains(kind.Level))
            return false;
        progress.SeenLevels.Add(kind.Level);
        return true;
    }
}

/// <summary>The reported levels of one item set.</summary>
public class MiniBoardProgressionSideItemProgress
{
    public int SetID;
    public List<int> SeenLevels = [];
}
