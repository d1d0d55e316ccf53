namespace RibbonRoom;

/// <summary>One rewards show.</summary>
/// <param name="Closing">Runs once, as the player taps it away.</param>
/// <param name="Opened">Runs as it opens.</param>
public sealed record ShowRequest(IReadOnlyList<Prize> Prizes, RewardsLook Look, Action Closing, Action? Opened = null);
