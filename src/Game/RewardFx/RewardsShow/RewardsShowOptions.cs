namespace RibbonRoom;

/// <summary>How a rewards show looks. A feature sets what it has of its own; a show that also moves in its own way overrides the behaviour.</summary>
public record RewardsShowOptions
{
    public RibbonColor RibbonColor { get; init; } = RibbonColor.Red;

    /// <summary>The key of the text on the ribbon.</summary>
    public string TitleKey { get; init; } = "key_yourreward";

    /// <summary>Comes up, waits for a tap and opens, with the clips UP, IDLE and OPEN. Without one the rewards appear by themselves.</summary>
    public string? ChestFigureName { get; init; }

    public string? ChestFigureSkin { get; init; }

    /// <summary>Where the figure stood before the show, in the world: it jumps in from there.</summary>
    public Vector2? ChestStartPosition { get; init; }

    /// <summary>The picture behind it all.</summary>
    public string? BackgroundSpriteName { get; init; }

    /// <summary>Shown after the rewards, and not sent anywhere.</summary>
    public IReadOnlyList<RewardEntry> DisplayOnlyRewards { get; init; } = [];

    public virtual RewardsShowBase CreateShow(RewardsShowPopup view, RewardsShowRequest request) =>
        ChestFigureName == null ? new ChestlessRewardsShow(view, request) : new ChestRewardsShow(view, request);
}
