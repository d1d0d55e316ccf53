namespace RibbonRoom;

/// <summary>
/// Converts items between the generations of their item chains. In a newer generation, each item set is replaced by another one, and the
/// player's older items get other set IDs. So callers must choose whether they mean an item that the player already has or an item that is
/// granted now. <see cref="CustomerTask.RequiresItem"/> determines which items a task accepts.
/// </summary>
public static class ItemGenerationConversions
{
    /// <summary>
    /// Returns the item with the set ID under which the player's existing items of this set are saved. This ID changes when the set is
    /// archived, because another set replaces it at a higher player level.
    /// </summary>
    public static ItemInfo ToSavedItemInfo(this ItemInfo itemInfo) =>
        new(CurrentGame.ItemChains.GetSavedSetId(itemInfo.SetID), itemInfo.Level);

    /// <summary>
    /// Returns the item with the ID of the set that defines it. For archived items, this is the set ID from before they were archived,
    /// under which the collection also lists them.
    /// </summary>
    public static ItemInfo ToUnarchivedItemInfo(this ItemInfo itemInfo) =>
        new(ItemChainManager.GetUnarchivedSetId(itemInfo.SetID), itemInfo.Level);

    /// <summary>Returns the item that the player must have on the board for a goal on a task card.</summary>
    public static ItemInfo ToSavedItemInfo(this BoardTaskGoal goal) => new ItemInfo(goal.ItemSet, goal.ItemLevel).ToSavedItemInfo();

    /// <summary>
    /// Returns the item that the player gets if a config or the content names this one: the item that replaces it in the current generation
    /// of its chain.
    /// </summary>
    public static ItemInfo ToGrantedItemInfo(this ItemInfo itemInfo) => itemInfo.GetItemInCurrentGeneration();

    /// <summary>
    /// Returns the item that a spawner makes if its table names this one: the item that replaces it in the generation of the spawner.
    /// Spawners that belong to no chain make items of the current generation.
    /// </summary>
    public static ItemInfo ToItemInfoSpawnedBy(this ItemInfo itemInfo, int spawnerSetID)
    {
        var isSpawnerInChain = CurrentGame.ItemChains.FindGenerationOfItemSet(spawnerSetID) != null;
        if (isSpawnerInChain)
            return new(CurrentGame.ItemChains.GetSetIdInGenerationOfParent(itemInfo.SetID, spawnerSetID), itemInfo.Level);
        return CurrentGame.IsEventBoardScreenSelected ? itemInfo : itemInfo.ToGrantedItemInfo();
    }
}
