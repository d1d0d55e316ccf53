namespace RibbonRoom;

/// <summary>Details of a reward that open in a tooltip when the player clicks it.</summary>
public interface IRewardTooltipContent
{
    string ViewName => "RewardContentsTooltip";
}

/// <summary>The contents of a chest or another reward that consists of several rewards.</summary>
public sealed record RewardListTooltipContent(IReadOnlyList<RewardEntry> Rewards) : IRewardTooltipContent;
