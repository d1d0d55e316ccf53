namespace RibbonRoom;

/// <param name="OnClosing">Called once when the player closes the presentation.</param>
public sealed record RewardPresentationRequest(
    IReadOnlyList<RewardEntry> Rewards,
    RewardPresentationOptions Options,
    Action OnClosing,
    Action? OnOpened = null
);
