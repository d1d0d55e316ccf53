namespace RibbonRoom;

/// <summary>One rewards show.</summary>
/// <param name="OnClosing">Runs once, as the player taps it away.</param>
/// <param name="OnOpened">Runs as it opens.</param>
public sealed record RewardsShowRequest(
    IReadOnlyList<RewardEntry> Rewards,
    RewardsShowOptions Options,
    Action OnClosing,
    Action? OnOpened = null
);
