namespace RibbonRoom;

/// <summary>More to know about a reward than its picture and amount, which opens in a bubble when it is tapped.</summary>
public interface IRewardTooltipContent
{
    /// <summary>The name of the bubble's view.</summary>
    string ViewName => "RewardContentsTooltip";
}

/// <summary>The prizes inside a prize.</summary>
public sealed record RewardContentsTooltipContent(IReadOnlyList<RewardEntry> Rewards) : IRewardTooltipContent;
