namespace RibbonRoom;

/// <summary>Shows the rewards of a level in the popups of board weeks, in the order gems, coins, energy, boosters, items.</summary>
internal static class BoardWeekLevelRewardsView
{
    public static void ShowLevelRewards(this LevelTableRow level, Node parent, BoardData board) =>
        level.LevelUpReward.GetValidRewards(board).OrderBy(GetRewardDisplayOrder).CreateRewardViews(parent);

    private static int GetRewardDisplayOrder(RewardEntry reward) =>
        reward.Kind switch
        {
            GameRewardType.Collectable => CounterCurrency.FindByItemSetId(reward.Id)?.Currency switch
            {
                CollectableType.Gem => 0,
                CollectableType.Coin => 1,
                _ => 2,
            },
            GameRewardType.Booster => 3,
            GameRewardType.Item => 4,
            _ => 5,
        };
}
