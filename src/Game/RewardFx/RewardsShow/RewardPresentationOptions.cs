namespace RibbonRoom;

/// <summary>
/// The appearance of a rewards show. Features set only what differs from the default, and override <see cref="CreatePresentation"/> for other
/// behaviour.
/// </summary>
public record RewardPresentationOptions
{
    public RibbonColor RibbonColor { get; init; } = RibbonColor.Red;

    /// <summary>The key of the text on the ribbon.</summary>
    public string TitleKey { get; init; } = "key_yourreward";

    /// <summary>The chest's figure, with the clips UP, IDLE and OPEN. Without it, the rewards appear automatically.</summary>
    public string? ChestFigureName { get; init; }

    public string? ChestFigureSkin { get; init; }

    /// <summary>The world position from which the chest jumps into the show, or null.</summary>
    public Vector2? ChestStartPosition { get; init; }

    public string? BackgroundSpriteName { get; init; }

    /// <summary>Rewards that are shown after the others and do not fly.</summary>
    public IReadOnlyList<RewardEntry> DisplayOnlyRewards { get; init; } = [];

    public virtual RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
        ChestFigureName == null ? new ChestlessRewardPresentation(view, request) : new ChestRewardPresentation(view, request);
}
