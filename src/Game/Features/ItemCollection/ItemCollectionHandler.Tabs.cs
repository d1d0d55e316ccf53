namespace RibbonRoom;

// Where in the album the unclaimed gems lie.
public sealed partial class ItemCollectionHandler
{
    private const int TabCountForSingleLinkChains = 2;

    /// <summary>The further tabs hold the chains' later links, so a balance without those hides them.</summary>
    public int GetTabCount() =>
        CurrentGame.ItemChains.GetItemChain(0)?.Links.Count == 1 ? TabCountForSingleLinkChains : Data.ItemCollectionTabList.Count;

    public List<int> GetItemSetIdsOfTab(int tabIndex) => Data.ItemCollectionTabList[tabIndex].SerializedItemSetList;

    /// <summary>The sets of a tab that hold a claimable sticker, from the top.</summary>
    public List<int> GetItemSetIdsWithClaimableGem(int tabIndex)
    {
        return GetItemSetIdsOfTab(tabIndex).FindAll(setID => _player.RewardClaimableItemList.Exists(item => IsClaimable(item, setID)));

        bool IsClaimable(ItemInfo item, int setID) => item.SetID == setID && IsInCollection(item) && !IsUndiscovered(item);
    }

    public bool HasClaimableGem() => IsUnlocked && GetFirstTabWithClaimableGem() >= 0;

    public bool HasClaimableGem(int tabIndex) => IsUnlocked && GetItemSetIdsWithClaimableGem(tabIndex).Count > 0;

    /// <summary>The leftmost shown tab with a claimable sticker, or -1.</summary>
    public int GetFirstTabWithClaimableGem() =>
        Enumerable.Range(0, GetTabCount()).FirstOrDefault(tab => GetItemSetIdsWithClaimableGem(tab).Count > 0, -1);
}
