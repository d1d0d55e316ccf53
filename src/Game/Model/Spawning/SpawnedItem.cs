namespace RibbonRoom;

/// <summary>One thing that a spawner may give.</summary>
public class SpawnedItem
{
    public BoardItemData itemData = null!;
    public float Probability;

    /// <summary>The item comes out in jelly.</summary>
    public bool IsLocked;
    public GameMainReward? Reward;
}
