namespace RibbonRoom;

/// <summary>One rewards show.</summary>
/// <param name="Closing">Runs once, as the player taps it away.</param>
/// <param name="Opened">Runs as it opens.</param>
public sealed record ShowRequest(IReadOnlyList<RewardEntry> Prizes, RewardsShowOptions Look, Action Closing, Action? Opened = null);
