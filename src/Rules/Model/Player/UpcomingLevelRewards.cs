namespace RibbonRoom;

/// <summary>The rewards that the player can still get during a level.</summary>
public class UpcomingLevelRewards
{
    public int Level;
    public List<LevelUpItemReward> Gifts = [];
}
