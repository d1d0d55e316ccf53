namespace RibbonRoom;

/// <summary>
/// Rewards that are already saved but not shown yet. The counters change when the rewards fly to them, so the game must let each of them fly.
/// </summary>
public sealed class GrantedRewards(params IEnumerable<RewardEntry> prizes)
{
    /// <summary>The granted rewards, with their final amounts. Equal rewards are added up.</summary>
    public IReadOnlyList<RewardEntry> Rewards { get; } = prizes.CombineEqualRewards();

    /// <summary>True if the rewards are already part of a flight, so that they don't fly twice.</summary>
    internal bool IsQueuedForFlight { get; set; }

    /// <summary>Combines several grants, so that they are shown together.</summary>
    public static GrantedRewards CombineGrantedRewards(IEnumerable<GrantedRewards> grants) =>
        new(grants.SelectMany(grant => grant.Rewards));
}
