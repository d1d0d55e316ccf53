namespace RibbonRoom;

/// <summary>
/// Converts items between the versions of their item chains. Callers must choose whether they mean an item that the player already has
/// or an item that is granted now, because their set IDs can differ.
/// </summary>
public static class ItemChainConversions
{
    /// <summary>Returns the item with the set ID under which the player's existing items of this set are saved.</summary>
    public static ItemInfo ToArchivedItemInfoIfArchived(this ItemInfo itemInfo) =>
        new(CurrentGame.ItemChains.GetArchivedSetIdIfArchived(itemInfo.SetID), itemInfo.Level);

    /// <summary>Returns the item with the ID of the set that defines it.</summary>
    public static ItemInfo ToUnarchivedItemInfo(this ItemInfo itemInfo) =>
        new(ItemChainManager.GetUnarchivedSetId(itemInfo.SetID), itemInfo.Level);

    /// <summary>Returns the item that the player must have on the board for a goal on a task card.</summary>
    public static ItemInfo ToArchivedItemInfoIfArchived(this TaskGoal goal) =>
        new ItemInfo(goal.ItemSet, goal.ItemLevel).ToArchivedItemInfoIfArchived();

    /// <summary>Returns the item that the player gets if a config or the content names this one.</summary>
    public static ItemInfo ToItemInfoGrantedNow(this ItemInfo itemInfo) => itemInfo.GetItemInCurrentChainVersion();

    /// <summary>
    /// Returns the item that a spawner makes if its table names this one. Spawners that belong to no chain make items of the current
    /// version.
    /// </summary>
    public static ItemInfo ToItemInfoSpawnedBy(this ItemInfo itemInfo, int spawnerSetID)
    {
        var isSpawnerInChain = CurrentGame.ItemChains.FindChainVersionOfItemSet(spawnerSetID) != null;
        if (isSpawnerInChain)
            return new(CurrentGame.ItemChains.GetSetIdInChainVersionOfParent(itemInfo.SetID, spawnerSetID), itemInfo.Level);
        return CurrentGame.IsEventBoardScreenSelected ? itemInfo : itemInfo.ToItemInfoGrantedNow();
    }
}
