namespace RibbonRoom;

public partial class BoardData
{
    /// <summary>
    /// Merging two items can create a bubble with an item that a task requires. Returns the lowest level of the merged item and the lowest
    /// level of the required item for this, or (-1, -1) if this item never appears in a bubble.
    /// </summary>
    public (int MinMergedLevel, int MinGoalLevel) GetMinItemLevelsForBubbleAfterMerge(
        ItemInfo item,
        out BubblesConfig.BubbleItemConfig bubbleConfig
    )
    {
        const int never = -1;
        var itemSet = FindItemSetConfig(item.SetID);
        var bubbleGroup = BubblesConfig.BubbleGroupList.Find(group => group.GroupID == itemSet?.BubbleGroupId);
        var configOfItem = bubbleGroup?.BubbleItemList.Find(config => config.Level == item.Level);
        bubbleConfig = configOfItem ?? BubblesConfig.BubbleGroupList.FirstOrDefault()?.BubbleItemList.FirstOrDefault() ?? new();
        if (itemSet is null or { MinLevelForBubble: never } or { MinTaskForBubble: never } || configOfItem is null)
            return (never, never);
        if (GetItemSet(item.SetID) == null || IsItemAtMaxLevel(item))
            return (never, never);
        return (itemSet.MinLevelForBubble, itemSet.MinTaskForBubble);
    }

    /// <summary>Returns the price and chance of a bubble with this item, or those of the first config if the item has none.</summary>
    public BubblesConfig.BubbleItemConfig GetBubbleConfig(ItemInfo item)
    {
        GetMinItemLevelsForBubbleAfterMerge(item, out var bubbleConfig);
        return bubbleConfig;
    }

    /// <summary>Returns the offer to pop a bubble with this item, or null if the bubble cannot be popped for gems or an ad.</summary>
    public BubblesConfig.BubbleItemConfig? FindBubblePopOffer(ItemInfo item)
    {
        var (minMergedLevel, minGoalLevel) = GetMinItemLevelsForBubbleAfterMerge(item, out var offer);
        return minMergedLevel != -1 && minGoalLevel != -1 ? offer : null;
    }

    private ItemSetsConfig.ItemSetConfig? FindItemSetConfig(int itemSetId)
    {
        var sets = ItemSetsConfig.BalanceSetList;
        return sets.Find(set => set.SetID == ItemChainManager.GetSetIdBeforeArchiving(itemSetId))
            ?? sets.Find(set => set.SetID == ItemChainManager.GetSetIdInFirstChainVersion(itemSetId));
    }
}
