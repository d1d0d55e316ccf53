namespace RibbonRoom;

/// <summary>A request to open a rewards show.</summary>
/// <param name="OnClosing">Called once when the player closes the show.</param>
public sealed record RewardPresentationRequest(
    IReadOnlyList<RewardEntry> Rewards,
    RewardPresentationOptions Options,
    Action OnClosing,
    Action? OnOpened = null
);
