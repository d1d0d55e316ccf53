namespace RibbonRoom;

/// <summary>What one cell of a new board holds.</summary>
public class BoardPositionData
{
    public bool IsCellLocked;
    public int UnlockLevel;
    public bool IsItemLocked;
    public int JellyItemGemCount;
    public bool IsItemBoxed;
    public bool IsItemPresent;
    public int SetID;
    public int LevelID;
    public int CellUnlockLevel;

    public bool ContainsItem() => IsItemPresent && LevelID > 0;
}
