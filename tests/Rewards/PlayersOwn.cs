/*
 * Turns rewards and a player's belongings into dictionaries of amounts under the same text keys,
 * so that tests can compare them directly. Sum builds such a dictionary, Count feeds it the user's
 * present state, and Since subtracts an earlier Count, which has to be taken before the payment.
 */
namespace Tests.RewardsTests;

/// <summary>All that a player can be paid, as prizes.</summary>
internal static class PlayersOwn
{
    public static string Kind(RewardEntry prize) => $"{prize.Kind} {prize.Id}_{prize.Level}";

    /// <summary>What chests hold counts as theirs.</summary>
    public static Dictionary<string, int> Sum(IEnumerable<RewardEntry> prizes) =>
        prizes
            .SelectMany(prize => prize is { Kind: GameRewardType.RangeBasedChest, Contents: { } contents } ? contents : [prize])
            .MergeEqualEntries()
            .Where(prize => prize.Amount != 0)
            .ToDictionary(Kind, prize => prize.Amount);

    /// <summary>
    /// The duration is held in milliseconds, while CreateUnlimitedEnergy takes seconds. An active
    /// reward counts as one piece, so two items 11 of level 2 add up to 2 under one key.
    /// </summary>
    public static Dictionary<string, int> Count(UserEntity user) =>
        Sum([
            RewardEntry.CreateCurrency(61, user.Energy),
            RewardEntry.CreateCurrency(62, user.Gem),
            RewardEntry.CreateCurrency(63, user.Coin),
            RewardEntry.CreateCurrency(64, user.TotalXP),
            RewardEntry.CreateUnlimitedEnergy(user.UnlimitedEnergyEntity.Duration / 1000),
            .. user.Boosters.Select(booster => RewardEntry.CreateBooster(booster.ID, booster.BoosterCount)),
            .. user.ActiveRewards.Select(item => RewardEntry.CreateItem(item.SetID, item.Level, 1)),
        ]);

    /// <summary>What she has more than before.</summary>
    public static Dictionary<string, int> Since(this UserEntity user, Dictionary<string, int> before) =>
        Count(user)
            .Select(own => (own.Key, Amount: own.Value - before.GetValueOrDefault(own.Key)))
            .Where(own => own.Amount != 0)
            .ToDictionary();
}
