namespace RibbonRoom;

/// <summary>What was bought for a feature goes there; the main board doesn't know it. All else is paid by <see cref="RewardGranter"/>.</summary>
public static partial class RewardDataExtension
{
    public static IPurchaseRewardAreaHandler? FeatureClaiming(int setID) =>
        CurrentGame.Features?.GetHandlers<IPurchaseRewardAreaHandler>().Find(handler => handler.IsPurchaseRewardItemExists(setID));
}
