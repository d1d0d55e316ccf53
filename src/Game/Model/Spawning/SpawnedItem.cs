namespace RibbonRoom;

/// <summary>An item that a spawner may give.</summary>
public class SpawnedItem
{
    public BoardItemData itemData = null!;
    public float Probability;

    /// <summary>True if the item appears in jelly.</summary>
    public bool IsLocked;
    public GameMainReward? Reward;
}
