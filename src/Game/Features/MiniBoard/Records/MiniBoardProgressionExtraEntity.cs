namespace RibbonRoom;

/// <summary>What is saved of the doll's house beside its board: how far the player has come.</summary>
public class MiniBoardProgressionExtraEntity : MiniBoardEntity
{
    /// <summary>The energy spent since spawners last gave something.</summary>
    public int SpawnerEnergyConsumeAmount;
    public bool IsLastBoardCompleted;

    /// <summary>The finest piece of furniture made so far, in any room.</summary>
    public int MaxLevelItemSeen;

    /// <summary>What reports have heard of in this room.</summary>
    public List<MiniBoardProgressionSideItemProgress> SideItemProgressList = [];

    public void SwitchToBoard(int boardIndex)
    {
        MiniBoardAreaEntity.SwitchToBoard(boardIndex);
        SideItemProgressList.Clear();
    }

    /// <summary>False for a kind that was seen in this room before.</summary>
    public bool TryAddSeenItem(ItemInfo kind)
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

/// <summary>The levels of a set that were seen.</summary>
public class MiniBoardProgressionSideItemProgress
{
    public int SetID;
    public List<int> SeenLevels = [];
}
