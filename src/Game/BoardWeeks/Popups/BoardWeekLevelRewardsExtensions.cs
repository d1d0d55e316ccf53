/*
 * Sorts the valid rewards of a level by a rank for their kind and creates their views below a
 * parent node.
 */
namespace RibbonRoom;

/// <summary>Shows the rewards of a level in the order gems, coins, energy, boosters, items.</summary>
internal static class BoardWeekLevelRewardsExtensions
{
    /// <summary>
    /// OrderBy is stable, so rewards of equal rank keep their order. Coin, item, gem rank 1, 4, 0
    /// and appear as gem, coin, item.
    /// </summary>
    public static void ShowLevelRewards(this LevelTableRow levelRow, Node rewardsParent, BoardData board) =>
        levelRow.LevelUpReward.GetValidRewards(board).OrderBy(GetRewardDisplayOrder).CreateRewardViews(rewardsParent);

    /// <summary>
    /// A collectable whose currency isn't found also ranks 2.
    /// </summary>
    private static int GetRewardDisplayOrder(RewardEntry reward) =>
        reward.Kind switch
        {
            RewardKind.Collectable => CurrencyKind.FindById(reward.Id)?.CollectableType switch
            {
                CollectableType.Gem => 0,
                CollectableType.Coin => 1,
                _ => 2,
            },
            RewardKind.Booster => 3,
            RewardKind.Item => 4,
            _ => 5,
        };
}
