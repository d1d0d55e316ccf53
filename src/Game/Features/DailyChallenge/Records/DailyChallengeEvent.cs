namespace RibbonRoom;

/// <summary>What happens at a party, for the icons and boards that follow it.</summary>
public static class DailyChallengeEvent
{
    /// <summary>Play has filled tasks of this party.</summary>
    public record struct OnTaskPointEarned(int ID) : IEvent;

    public record struct OnTaskClaim(int TaskID) : IEvent;

    public record struct BigRewardClaim : IEvent;
}
