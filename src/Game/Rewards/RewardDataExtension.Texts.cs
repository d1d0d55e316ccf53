/*
 * Turns a reward into short text: an amount label, and a name for logs. The one-argument
 * GetAmountString finds where the amount lies and passes a weight list or a fixed quantity to the
 * matching overload. ToStringValue calls itself for a main reward, on its first part or else its
 * event currency. Null and unlisted kinds give an empty string.
 */
namespace VevazAzovaz.Rewards;

public static partial class RewardDataExtension
{
    /// <summary>"x3" for things, "3" for currencies, "2-5" for a range, nothing for a single thing.</summary>
    public static string GetAmountString(this IReward? reward) =>
        reward switch
        {
            GameRangeBasedChestReward chest => GetAmountString(chest.QuantityWeightList, true),
            GameRewardBoxReward box => GetAmountString(box.QuantityWeightList, true),
            ICountedReward { QuantityWeightList: { Count: > 0 } weights } => GetAmountString(weights, reward is not GameCollectableReward),
            ICountedReward counted => reward.GetAmountString(counted.Quantity),
            GameRecurringEventCurrencyReward currency => reward.GetAmountString(currency.Quantity),
            _ => "",
        };

    /// <summary>
    /// The condition on the amount covers all three kinds beside it: an item gives "x3" for 3 but
    /// nothing for 1, while a collectable gives "1".
    /// </summary>
    public static string GetAmountString(this IReward? reward, int amount) =>
        reward switch
        {
            GameCollectableReward => $"{amount}",
            GameItemReward or GameBoosterReward or GameRecurringEventCurrencyReward when amount > 1 => $"x{amount}",
            _ => "",
        };

    public static string GetAmountString(List<GameQuantityWeight>? weights, bool useX)
    {
        if (weights is not { Count: > 0 })
            return "";
        // Reads just the two ends, so a true range needs ascending amounts: 2, 3, 5 give "2-5".
        var (first, last) = (weights[0].Amount, weights[^1].Amount);
        return first != last ? $"{first}-{last}"
            : useX ? $"x{first}"
            : $"{first}";
    }

    /// <summary>A short name for logs and reports.</summary>
    public static string ToStringValue(this IReward? reward) =>
        reward switch
        {
            GameItemReward item => item.SetIDLevel ?? "",
            GameCollectableReward currency => $"{currency.Id}",
            GameBoosterReward booster => $"{booster.Id}",
            GameMainReward main => (PartsOf(main).FirstOrDefault() ?? main.EventCurrencyReward).ToStringValue(),
            GameEmptyReward => "Empty",
            GameUnlimitedEnergyReward => "UnlimitedEnergy",
            GameRecurringEventCurrencyReward => "EventCurrency",
            GameRangeBasedChestReward => "RangeBasedChest",
            GameRewardBoxReward => "RewardBox",
            _ => "",
        };
}
