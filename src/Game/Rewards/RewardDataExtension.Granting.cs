namespace RibbonRoom;

/// <summary>What was bought for a feature goes there; the main board doesn't know it. All else is paid by <see cref="Payments"/>.</summary>
public static partial class RewardDataExtension
{
    /// <summary>Grants one piece of a bundle's extra, to the feature that claims its set or else to the won-items area.</summary>
    public static void ReceiveReward(this BundleItemExtra extra, string trigger)
    {
        if (FeatureClaiming(extra.SetID) is { } feature)
            feature.AddPurchaseRewardItemToEntity(extra.SetID, extra.LevelID, trigger);
        else
            Live.Player!.User.Win(extra.SetID, extra.LevelID, trigger);
    }

    public static void ReceiveReward(this List<BundleItemExtra>? extras, string trigger)
    {
        foreach (var extra in extras ?? [])
            for (int i = 0; i < extra.Amount; i++)
                extra.ReceiveReward(trigger);
    }

    public static bool IsIapBundleItemFeaturePurchaseHandler(this BundleItemExtra extra) => FeatureClaiming(extra.SetID) != null;

    public static IPurchaseRewardAreaHandler? FeatureClaiming(int setID) =>
        Live.Features?.GetHandlers<IPurchaseRewardAreaHandler>().Find(handler => handler.IsPurchaseRewardItemExists(setID));
}
