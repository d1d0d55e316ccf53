namespace RibbonRoom;

/// <summary>How far the player has come in the story.</summary>
public class SpecialTaskEntity
{
    /// <summary>The chapter that is on the strip or offered next, counted from 1.</summary>
    public int ActiveTaskID = 1;
    public bool IsShowIcon;

    /// <summary>What the accepted chapter showed.</summary>
    public DailyRewardData? PromisedReward;
}
