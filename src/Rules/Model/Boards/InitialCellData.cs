namespace RibbonRoom;

/// <summary>The contents of one cell of a new board.</summary>
public class InitialCellData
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
