namespace VevazAzovaz.Rewards;

/// <summary>Draws, grants and describes rewards of every kind.</summary>
/// <remarks>
/// Whoever shows a reward in a way of its own receives it here and is told what was given; all others call <see cref="Payments"/>.
/// </remarks>
public static partial class RewardDataExtension
{
    /// <summary>Grants all but unlimited energy and event currency, which are the caller's to pay.</summary>
    public static Payment ReceiveReward(this GameMainReward? reward, string trigger) =>
        new(reward.AllParts().OfType<ICountedReward>().Select(part => part.ReceiveReward(trigger)).OfType<Prize>());

    /// <summary>Grants a single thing, and writes the amount that was drawn into its Quantity.</summary>
    public static Prize? ReceiveReward(this ICountedReward reward, string trigger) =>
        Payments.Grant(reward, reward.Quantity = Draw(reward), trigger);

    public static void ReceiveReward(this List<GameItemReward>? rewards, string trigger) =>
        rewards?.ForEach(reward => reward.ReceiveReward(trigger));

    /// <summary>Grants one piece of a bundle's extra, to the feature that claims its set or else to the won-items area.</summary>
    public static void ReceiveReward(this BundleItemExtra extra, string trigger)
    {
        if (FeatureClaiming(extra.SetID) is { } feature)
            feature.AddPurchaseRewardItemToEntity(extra.SetID, extra.LevelID, trigger);
        else
            Live.Player!.User.ChangeActiveRewards(extra.SetID, extra.LevelID, trigger, false);
    }

    public static void ReceiveReward(this List<BundleItemExtra>? extras, string trigger)
    {
        foreach (var extra in extras ?? [])
            for (int i = 0; i < extra.Amount; i++)
                extra.ReceiveReward(trigger);
    }

    public static bool IsIapBundleItemFeaturePurchaseHandler(this BundleItemExtra extra) => FeatureClaiming(extra.SetID) != null;

    private static IPurchaseRewardAreaHandler? FeatureClaiming(int setID) =>
        Live.Features?.GetHandlers<IPurchaseRewardAreaHandler>().Find(handler => handler.IsPurchaseRewardItemExists(setID));
}
