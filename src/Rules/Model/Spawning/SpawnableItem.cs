namespace RibbonRoom;

/// <summary>An item that a spawner may give.</summary>
public class SpawnableItem
{
    public BoardItemData Item = null!;
    public float Probability;

    public bool IsInJelly;
    public CombinedReward? Reward;
}
