namespace RibbonRoom;

/// <summary>
/// A set of a chain has a successor in the next generation, and its items another number once it has retired. So whoever handles an
/// item says here what is meant: the one that lies somewhere, or the one that is given. What an order takes, the task knows:
/// <see cref="Tasks.BoardTaskItem.Takes"/>.
/// </summary>
public static class ItemGenerations
{
    /// <summary>The number under which items of this very set lie on the board, in the bag and among the won items, and are saved.</summary>
    public static ItemInfo ToSavedItemInfo(this ItemInfo itemInfo) =>
        new(CurrentGame.ItemChains.GetSavedSetId(itemInfo.SetID), itemInfo.Level);

    /// <summary>The set whose definition an item that lies somewhere follows: also a retired one has its place in the collection.</summary>
    public static ItemInfo ToUnarchivedItemInfo(this ItemInfo itemInfo) =>
        new(ItemChainManager.GetSetIDFromArchivedID(itemInfo.SetID), itemInfo.Level);

    /// <summary>What meets a goal that a card shows, as it lies on the board.</summary>
    public static ItemInfo ToSavedItemInfo(this BoardTaskGoal goal) => new ItemInfo(goal.ItemSet, goal.ItemLevel).ToSavedItemInfo();

    /// <summary>What the player gets where content names this item: the same one in the generation that is played.</summary>
    public static ItemInfo ToGrantedItemInfo(this ItemInfo itemInfo) => itemInfo.GetActiveItemInfo();

    /// <summary>What a spawner makes of the item that its table names: something of its own generation. What is in no chain gives what is played.</summary>
    public static ItemInfo ToItemInfoSpawnedBy(this ItemInfo itemInfo, int spawnerSetID)
    {
        var isSpawnerInChain = CurrentGame.ItemChains.FindLinkOfItemSet(spawnerSetID) != null;
        if (isSpawnerInChain)
            return new(CurrentGame.ItemChains.GetSetIDInSameGeneration(itemInfo.SetID, spawnerSetID), itemInfo.Level);
        return CurrentGame.IsEventBoardScreenSelected ? itemInfo : itemInfo.ToGrantedItemInfo();
    }
}
