namespace RibbonRoom;

/// <summary>
/// A set of a chain has a successor in the next generation, and its items another number once it has retired. So whoever handles an
/// item says here what is meant: the one that lies somewhere, or the one that is given. What an order takes, the task knows:
/// <see cref="Tasks.BoardTaskItem.Takes"/>.
/// </summary>
public static class ItemGenerations
{
    /// <summary>The number under which items of this very set lie on the board, in the bag and among the won items, and are saved.</summary>
    public static ItemInfo AsHeld(this ItemInfo kind) => new(CurrentGame.Chains.GetCurrentIDFromSetID(kind.SetID), kind.Level);

    /// <summary>The set whose definition an item that lies somewhere follows: also a retired one has its place in the collection.</summary>
    public static ItemInfo AsDefined(this ItemInfo held) => new(ItemChainManager.GetSetIDFromArchivedID(held.SetID), held.Level);

    /// <summary>What meets a goal that a card shows, as it lies on the board.</summary>
    public static ItemInfo AsHeld(this BoardTaskGoal shown) => new ItemInfo(shown.ItemSet, shown.ItemLevel).AsHeld();

    /// <summary>What the player gets where content names this item: the same one in the generation that is played.</summary>
    public static ItemInfo AsGiven(this ItemInfo kind) => kind.GetActiveItemInfo();

    /// <summary>What a spawner makes of the item that its table names: something of its own generation. What is in no chain gives what is played.</summary>
    public static ItemInfo AsGivenBy(this ItemInfo kind, int spawnerSetID) =>
        CurrentGame.Chains.GetItemLinkWithItemSet(spawnerSetID) != null
            ? new(CurrentGame.Chains.LookupSetIDInParentLink(kind.SetID, spawnerSetID), kind.Level)
        : CurrentGame.IsEventScreen ? kind
        : kind.AsGiven();
}
