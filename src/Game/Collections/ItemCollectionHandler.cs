namespace VevazAzovaz.Collections;

/// <summary>How well the player knows a kind of item.</summary>
public enum DiscoverType { Discovered, RewardCollectable, SeenElseWhere, Unknown }

/// <summary>Keeps the record of which items the player has had or only seen. The album that would show them is never unlocked.</summary>
public partial class ItemCollectionHandler(BoardEntity player, VeskItemCollectionConfig? config)
{
    public bool IsUnlocked => false;

    /// <summary>Whether a find waits for its gem to be claimed.</summary>
    public bool GemActive => config?.GemActive == true;

    public bool IsInCollection(ItemInfo itemInfo) => false;

    public bool IsNewItem(ItemInfo itemInfo) => Exists(itemInfo) && GetDiscoverType(itemInfo) >= DiscoverType.SeenElseWhere;

    public DiscoverType GetDiscoverType(ItemInfo itemInfo)
    {
        var kind = KindOf(itemInfo);
        return player.SeenItemList.Contains(kind) ? DiscoverType.Discovered
            : player.RewardClaimableItemList.Contains(kind) ? DiscoverType.RewardCollectable
            : player.SeenElseWhereItemList.Contains(kind) ? DiscoverType.SeenElseWhere
            : DiscoverType.Unknown;
    }

    public bool TryAddToDiscoveredListCheckGemActive(ItemInfo itemInfo)
    {
        if (!IsNewItem(itemInfo)) return false;
        player.SeenElseWhereItemList.Remove(KindOf(itemInfo));
        return Enter(GemActive ? player.RewardClaimableItemList : player.SeenItemList, itemInfo);
    }

    public bool TryAddToSeenElseWhereItemList(ItemInfo itemInfo) =>
        Exists(itemInfo) && GetDiscoverType(itemInfo) == DiscoverType.Unknown && Enter(player.SeenElseWhereItemList, itemInfo);

    private static bool Exists(ItemInfo itemInfo) => Live.MainBoard.GetBoardItemDataFallback(itemInfo, skipWarning: true) != null;

    private static ItemInfo KindOf(ItemInfo itemInfo) => new(ItemChainManager.GetSetIDFromArchivedID(itemInfo.SetID), itemInfo.Level);

    private static bool Enter(List<ItemInfo> list, ItemInfo itemInfo)
    {
        list.Add(KindOf(itemInfo));
        EventBusRaiser.SaveBoard();
        return true;
    }
}
