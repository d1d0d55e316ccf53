namespace RibbonRoom;

/// <summary>
/// The appearance of a reward presentation. Features set only what differs from the default, and override <see cref="CreatePresentation"/>
/// for other behavior.
/// </summary>
public record RewardPresentationOptions
{
    public RibbonColor RibbonColor { get; init; } = RibbonColor.Red;

    /// <summary>The key of the text on the ribbon.</summary>
    public string TitleKey { get; init; } = "key_yourreward";

    /// <summary>
    /// The animated figure of the chest, with the animations UP, IDLE and OPEN. If null, there is no chest and the rewards appear
    /// automatically.
    /// </summary>
    public string? ChestArtName { get; init; }

    public string? ChestSkinName { get; init; }

    /// <summary>The world position from which the chest jumps into the presentation. If null, it does not jump.</summary>
    public Vector2? ChestStartPosition { get; init; }

    public string? BackgroundSpriteName { get; init; }

    /// <summary>Rewards that are shown after the others and do not fly.</summary>
    public IReadOnlyList<RewardEntry> RewardsForDisplayOnly { get; init; } = [];

    public virtual RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
        ChestArtName == null ? new ChestlessRewardPresentation(view, request) : new ChestRewardPresentation(view, request);
}
