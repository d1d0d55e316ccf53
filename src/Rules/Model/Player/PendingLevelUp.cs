namespace RibbonRoom;

/// <summary>A level-up whose popup the player has not seen yet.</summary>
public struct PendingLevelUp
{
    public LevelUpReward? TempLevelUpReward;
    public int ExtraXp;
    public List<LevelUpItemReward>? RegularRewardsGained;
    public LevelTableRow? NewLevelData;
    public bool Set;
    public bool PrePopup;

    /// <summary>Makes the popup of this level-up open when the player is idle.</summary>
    public void RequestPopup() => PrePopup = true;
}
