namespace Tavrel;

/// <summary>What the town's list is told.</summary>
public static class LeaderboardEvent
{
    /// <summary>A tester has opened the debug panel.</summary>
    public record struct SetLeaderboardTester : IEvent;
}
