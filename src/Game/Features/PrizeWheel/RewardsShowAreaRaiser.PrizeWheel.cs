/*
 * Turns a wheel prize into a list of episode rewards and opens the popup that shows them. Raise
 * passes the prize through Convert and adds the optional closing action; Convert itself only
 * builds the list and pays out nothing.
 */
namespace VevazAzovaz.RewardFx;

public static partial class RewardsShowAreaRaiser
{
    public static void Raise(DailyJackpotItemData prize, Func<AnimMiddleActionReturn>? closingAction) =>
        PopupManager.ShowRewardsShowAreaPopup(Plain(Convert(prize)) with { AdditionalClosingAnimationAction = closingAction });

    /// <summary>
    /// The first filled kind wins, in the order gems, energy, booster, item. A prize with 5 gems
    /// and 10 energy gives only the gems, and the jackpot level counts only if all four are empty.
    /// </summary>
    public static List<IEpisodeReward> Convert(DailyJackpotItemData prize)
    {
        if (prize.GemAmount >= 1)
            return [new CurrencyEpisodeReward((int)CollectableType.Gem, prize.GemAmount)];
        if (prize.EnergyAmount >= 1)
            return [new CurrencyEpisodeReward((int)CollectableType.Energy, prize.EnergyAmount)];
        if (prize.BoosterID >= 1)
            return [new GameplayBoosterEpisodeReward(prize.BoosterID, prize.BoosterAmount)];
        if (prize.SpawnerSetID >= 1)
            return [new ItemEpisodeReward(prize.SpawnerSetID, prize.SpawnerLevelID, 1)];

        List<IEpisodeReward> rewards = [];
        var hits = VeskModelBalanceConfig.GetBalanceConfig().BalanceJackpotConfig.JackpotHitLevels;
        // A level of 0 or less, or one without an entry in the config, gives an empty list and not
        // null.
        if (prize.JackpotLevel <= 0 || hits.Find(hit => hit.Level == prize.JackpotLevel) is not { } jackpot)
            return rewards;
        // Unlike the single prizes above, a jackpot collects every kind it holds.
        if (jackpot.GemReward > 0)
            rewards.Add(new CurrencyEpisodeReward((int)CollectableType.Gem, jackpot.GemReward));
        if (jackpot.EnergyReward > 0)
            rewards.Add(new CurrencyEpisodeReward((int)CollectableType.Energy, jackpot.EnergyReward));
        rewards.AddRange(Present(jackpot.BoosterRewards).Select(booster => new GameplayBoosterEpisodeReward(booster.ID, booster.Amount)));
        rewards.AddRange(Present(jackpot.ItemRewards).Select(item => new ItemEpisodeReward(item.Id, item.Level, item.Quantity)));
        return rewards;
    }
}
