/*
 * Turns rewards and the possessions of a user into amounts by key, so that a test can compare what
 * was granted with what was gained. Take CountOwnedRewards before the grant and pass its result to
 * GetRewardsGainedSince afterwards.
 */
namespace Tests.RewardsTests;

internal static class OwnedRewardCounter
{
    /// <summary>
    /// Rewards with the same key must be combined before they go into a dictionary, which throws on
    /// a duplicate.
    /// </summary>
    public static string GetRewardKey(RewardEntry reward) => $"{reward.Kind} {reward.Id}_{reward.ItemLevel}";

    /// <summary>Adds up equal rewards. Chests are replaced by their contents.</summary>
    public static Dictionary<string, int> SumRewardAmountsByKey(IEnumerable<RewardEntry> rewards) =>
        rewards
            .SelectMany(prize => prize is { Kind: RewardKind.RangeBasedChest, ChestContents: { } contents } ? contents : [prize])
            .CombineEqualRewards()
            .Where(prize => prize.Amount != 0)
            .ToDictionary(GetRewardKey, prize => prize.Amount);

    /// <summary>
    /// Each item on the user's list counts as 1, so three equal items add up to 3.
    /// </summary>
    public static Dictionary<string, int> CountOwnedRewards(UserEntity user) =>
        SumRewardAmountsByKey([
            RewardEntry.CreateForCurrency((int)CollectableType.Energy, user.Energy),
            RewardEntry.CreateForCurrency((int)CollectableType.Gem, user.Gem),
            RewardEntry.CreateForCurrency((int)CollectableType.Coin, user.Coin),
            RewardEntry.CreateForCurrency((int)CollectableType.XP, user.TotalXP),
            RewardEntry.CreateForUnlimitedEnergy(user.UnlimitedEnergyEntity.Duration / 1000),
            .. user.Boosters.Select(booster => RewardEntry.CreateForBooster(booster.ID, booster.BoosterCount)),
            .. user.ActiveRewards.Select(item => RewardEntry.CreateForItem(item.SetID, item.Level, 1)),
        ]);

    /// <summary>
    /// A key that was missing before counts as 0, so 5 gems before and 12 now give 7.
    /// </summary>
    public static Dictionary<string, int> GetRewardsGainedSince(this UserEntity user, Dictionary<string, int> ownedBefore) =>
        CountOwnedRewards(user)
            .Select(own => (own.Key, Amount: own.Value - ownedBefore.GetValueOrDefault(own.Key)))
            .Where(own => own.Amount != 0)
            .ToDictionary();
}
