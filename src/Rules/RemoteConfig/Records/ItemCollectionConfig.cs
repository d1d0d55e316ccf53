namespace RibbonRoom;

/// <summary>The player level at which the item album opens, and whether discovered items give a gem.</summary>
public class ItemCollectionConfig
{
    public bool GemActive;
    public bool LockedActive;
    public int UnlockedLevel;
}
