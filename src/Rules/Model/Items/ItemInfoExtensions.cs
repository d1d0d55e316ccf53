/*
 * Reduces different item holders to an ItemInfo, so that they can be compared; the two goal
 * overloads also convert the set to a chain version.
 */
namespace RibbonRoom;

/// <summary>Converts objects that contain an item to the item's kind.</summary>
public static class ItemInfoExtensions
{
    public static ItemInfo ToItemInfo(this BoardItemData? data) => data == null ? ItemInfo.Empty : new(data.SetID, data.Level);

    public static ItemInfo ToItemInfo(this TaskGoal? goal)
    {
        if (goal == null)
            return ItemInfo.Empty;
        int setID = CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(goal.ItemSet);
        return new(setID, goal.ItemLevel);
    }

    /// <summary>
    /// A null item and an item without data both give Empty, because the overload for BoardItemData
    /// accepts null.
    /// </summary>
    public static ItemInfo ToItemInfo(this SpawnableItem? item) => (item?.Item).ToItemInfo();

    public static ItemInfo ToItemInfo(this ItemEntityBase? item) => item == null ? ItemInfo.Empty : new(item.SetID, item.Level);

    /// <summary>
    /// The version follows the parent's set here, not the current version as for a TaskGoal.
    /// </summary>
    public static ItemInfo ToItemInfo(this ProgressiveItemGoalData goal, int parentSetID) =>
        new(CurrentGame.ItemChains.GetSetIdInSameChainVersionAs(goal.SetID, parentSetID), goal.Level);

    public static ItemInfo ToItemInfo(this WonItemEntity reward) => new(reward.SetID, reward.Level);
}
