namespace RibbonRoom;

/// <summary>An item that a spawner may give.</summary>
public class SpawnableItem
{
    public BoardItemData Item = null!;
    public float Probability;

    /// <summary>True if the item appears in jelly.</summary>
    public bool IsInJelly;
    public CombinedReward? Reward;
}
