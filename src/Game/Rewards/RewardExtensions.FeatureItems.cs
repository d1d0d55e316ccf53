namespace RibbonRoom;

/// <summary>Returns the feature that stores this item itself, or null. Such items do not exist on the main board.</summary>
public static partial class RewardExtensions
{
    public static IFeatureWithPurchasedItems? FindFeatureThatStoresItem(int setID) =>
        CurrentGame.Features?.GetHandlers<IFeatureWithPurchasedItems>().Find(handler => handler.IsItemSetOfFeature(setID));
}
