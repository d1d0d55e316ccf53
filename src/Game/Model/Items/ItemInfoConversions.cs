/*
 * Reduces goals, rewards and items to a set ID and level, where goals alone have their set ID
 * looked up in the item chains.
 */
namespace RibbonRoom;

/// <summary>Converts objects that contain an item to the item's kind.</summary>
public static class ItemInfoConversions
{
    public static ItemInfo ToItemInfo(this BoardItemData? data) => data == null ? ItemInfo.Empty : new(data.SetID, data.Level);

    public static ItemInfo ToItemInfo(this BoardTaskGoal? goal)
    {
        if (goal == null)
            return ItemInfo.Empty;
        // The result can therefore carry another set ID than the goal itself, while the level
        // stays.
        int setID = CurrentGame.ItemChains.GetActiveLinkSetID(goal.ItemSet);
        return new(setID, goal.ItemLevel);
    }

    /// <summary>
    /// A missing item and one without data both end as ItemInfo.Empty.
    /// </summary>
    public static ItemInfo ToItemInfo(this SpawnedItem? item) => (item?.itemData).ToItemInfo();

    public static ItemInfo ToItemInfo(this ItemEntityBase? item) => item == null ? ItemInfo.Empty : new(item.SetID, item.Level);

    /// <summary>
    /// The parent's set decides which set is returned, so pass the item that has the goal.
    /// </summary>
    public static ItemInfo ToItemInfo(this ProgressiveItemGoalData goal, int parentSetID) =>
        new(CurrentGame.ItemChains.GetSetIDInSameGeneration(goal.SetID, parentSetID), goal.Level);

    public static ItemInfo ToItemInfo(this RewardEntity reward) => new(reward.SetID, reward.Level);
}
