namespace RibbonRoom;

/// <summary>Returns the feature that keeps items of this set in its own storage instead of on the main board, or null.</summary>
public static partial class RewardExtensions
{
    public static IFeatureWithPurchasedItems? FindFeatureThatStoresItem(int setID) =>
        CurrentGame.Features?.GetHandlers<IFeatureWithPurchasedItems>().Find(handler => handler.IsItemSetOfFeature(setID));
}
