namespace RibbonRoom;

/// <summary>The topic of the last tutorial, and the player's progress at that time.</summary>
public sealed class LatestTutorialEntity
{
    public int Topic;
    public long EndedAt;
    public int CustomersServed;
}
