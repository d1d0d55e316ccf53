namespace RibbonRoom;

/// <summary>What was bought for a feature goes there; the main board doesn't know it. All else is paid by <see cref="RewardGranter"/>.</summary>
public static partial class RewardExtensions
{
    public static IPurchasedItemHandler? FindFeatureThatKeepsItem(int setID) =>
        CurrentGame.Features?.GetHandlers<IPurchasedItemHandler>().Find(handler => handler.IsOwnItemSet(setID));
}
