namespace RibbonRoom;

/// <summary>Returns the feature that keeps items of this set in its own storage instead of on the main board, or null.</summary>
public static partial class RewardExtensions
{
    public static IFeatureSavingPurchasedItems? FindFeatureThatStoresItem(int itemSetId) =>
        CurrentGame.Features?.GetHandlers<IFeatureSavingPurchasedItems>().Find(handler => handler.IsItemSetOfFeature(itemSetId));
}
