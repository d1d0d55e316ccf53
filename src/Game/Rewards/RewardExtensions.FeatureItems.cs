namespace RibbonRoom;

/// <summary>Finds the feature that keeps an item. Such items do not exist on the main board.</summary>
public static partial class RewardExtensions
{
    public static IFeatureWithPurchasedItems? FindFeatureThatStoresItem(int setID) =>
        CurrentGame.Features?.GetHandlers<IFeatureWithPurchasedItems>().Find(handler => handler.IsItemSetOfFeature(setID));
}
