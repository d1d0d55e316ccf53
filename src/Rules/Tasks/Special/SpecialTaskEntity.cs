namespace RibbonRoom;

/// <summary>The player's progress in the special tasks.</summary>
public class SpecialTaskEntity
{
    /// <summary>The special task that is on the strip or offered next, starting at 1.</summary>
    public int ActiveTaskID = 1;
    public bool IsShowIcon;

    /// <summary>The reward that was shown when the player accepted the task.</summary>
    public DailyRewardData? PromisedReward;
}
