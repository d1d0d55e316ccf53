namespace RibbonRoom;

/// <summary>Shows the rewards of a level in the popups of board weeks, in the order gems, coins, energy, boosters, items.</summary>
internal static class LevelRewardsPanel
{
    public static void ShowLevelRewards(this LevelItem level, Node parent, BoardData board) =>
        level.LevelUpReward.GetValidEntries(board).OrderBy(GetDisplayOrder).CreateRewardViews(parent);

    private static int GetDisplayOrder(RewardEntry reward) =>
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
