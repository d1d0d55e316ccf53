namespace RibbonRoom;

/// <summary>Finds the feature that keeps the items of a set in its own storage instead of on the main board.</summary>
public static partial class RewardExtensions
{
    public static IFeatureSavingPurchasedItems? FindFeatureThatStoresItem(int itemSetId) =>
        CurrentGame.RunningFeatures?.GetHandlers<IFeatureSavingPurchasedItems>().Find(handler => handler.IsItemSetOfFeature(itemSetId));
}
