namespace RibbonRoom;

/// <summary>
/// Converts items between the generations of their chains. Each set of a chain has a successor in the next generation, and its items get
/// another ID when they are archived. So callers choose whether they mean an existing item or one that is granted.
/// <see cref="CustomerTask.RequiresItem"/> determines which items a task accepts.
/// </summary>
public static class ItemGenerationConversions
{
    /// <summary>
    /// Returns the ID that existing items of exactly this set have on the board, in the inventory, among the won items and in saves.
    /// </summary>
    public static ItemInfo ToSavedItemInfo(this ItemInfo itemInfo) =>
        new(CurrentGame.ItemChains.GetSavedSetId(itemInfo.SetID), itemInfo.Level);

    /// <summary>Returns the set that defines an existing item. Archived items also keep their place in the collection.</summary>
    public static ItemInfo ToUnarchivedItemInfo(this ItemInfo itemInfo) =>
        new(ItemChainManager.GetUnarchivedSetId(itemInfo.SetID), itemInfo.Level);

    /// <summary>Returns the existing item that meets a goal shown on a task card.</summary>
    public static ItemInfo ToSavedItemInfo(this BoardTaskGoal goal) => new ItemInfo(goal.ItemSet, goal.ItemLevel).ToSavedItemInfo();

    /// <summary>Returns the item that the player gets when content names this one: its counterpart in the current generation.</summary>
    public static ItemInfo ToGrantedItemInfo(this ItemInfo itemInfo) => itemInfo.GetItemInCurrentGeneration();

    /// <summary>
    /// Returns the item that a spawner makes when its table names this one: its counterpart in the spawner's own generation. Spawners
    /// outside all chains make items of the current generation.
    /// </summary>
    public static ItemInfo ToItemInfoSpawnedBy(this ItemInfo itemInfo, int spawnerSetID)
    {
        var isSpawnerInChain = CurrentGame.ItemChains.FindLinkOfItemSet(spawnerSetID) != null;
        if (isSpawnerInChain)
            return new(CurrentGame.ItemChains.GetSetIdInParentGeneration(itemInfo.SetID, spawnerSetID), itemInfo.Level);
        return CurrentGame.IsEventBoardScreenSelected ? itemInfo : itemInfo.ToGrantedItemInfo();
    }
}
