namespace RibbonRoom;

/// <summary>Finds the feature that keeps an item. Such items do not exist on the main board.</summary>
public static partial class RewardExtensions
{
    public static IPurchasedItemHandler? FindFeatureThatKeepsItem(int setID) =>
        CurrentGame.Features?.GetHandlers<IPurchasedItemHandler>().Find(handler => handler.IsEventItemSet(setID));
}
