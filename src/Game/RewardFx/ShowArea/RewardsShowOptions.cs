namespace RibbonRoom;

/// <summary>How a rewards show looks. A feature sets what it has of its own; a show that also moves in its own way overrides the behaviour.</summary>
public record RewardsShowOptions
{
    public HeaderAnimationType Ribbon { get; init; } = HeaderAnimationType.Red;

    /// <summary>The key of the text on the ribbon.</summary>
    public string Title { get; init; } = "key_yourreward";

    /// <summary>Comes up, waits for a tap and opens, with the clips UP, IDLE and OPEN. Without one the rewards appear by themselves.</summary>
    public string? Figure { get; init; }

    public string? Skin { get; init; }

    /// <summary>Where the figure stood before the show, in the world: it jumps in from there.</summary>
    public Vector2? From { get; init; }

    /// <summary>The picture behind it all.</summary>
    public string? Background { get; init; }

    /// <summary>Shown after the rewards, and not sent anywhere.</summary>
    public IReadOnlyList<RewardEntry> Keepsakes { get; init; } = [];

    public virtual MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaPopup view, ShowRequest request) =>
        Figure == null ? new EmptyAnimationBehavior(view, request) : new ChestAnimationBehavior(view, request);
}
