namespace RibbonRoom;

/// <summary>Details of a reward that open in a tooltip when the player clicks it.</summary>
public interface IRewardTooltipContent
{
    /// <summary>The name of the tooltip's view.</summary>
    string ViewName => "RewardContentsTooltip";
}

/// <summary>The rewards inside a reward.</summary>
public sealed record RewardContentsTooltipContent(IReadOnlyList<RewardEntry> Rewards) : IRewardTooltipContent;
