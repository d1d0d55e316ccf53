namespace RibbonRoom;

/// <summary>What a level pays, as the popups of a board week show it: gems, coins, energy, boosters, items.</summary>
internal static class LevelRewardsPanel
{
    public static void ShowPrizesIn(this LevelItem level, Node parent, BoardData board) =>
        level.LevelUpReward.Read(board).OrderBy(PlaceOf).ShowIn(parent);

    private static int PlaceOf(RewardEntry prize) =>
        prize.Kind switch
        {
            GameRewardType.Collectable => CounterCurrency.Of(prize.Id)?.Currency switch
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
