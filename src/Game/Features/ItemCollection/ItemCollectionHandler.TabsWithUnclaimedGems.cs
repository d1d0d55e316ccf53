namespace RibbonRoom;

// Finds the tabs and item sets with unclaimed gems.
public sealed partial class ItemCollectionHandler
{
    private const int TabCountIfItemChainHasOneVersion = 2;

    /// <summary>
    /// Returns the number of visible tabs. The last tabs show replacements of the first tabs' item sets, and are hidden if the config
    /// contains none.
    /// </summary>
    public int GetTabCount() =>
        CurrentGame.ItemChains.GetItemChain(0)?.Versions.Count == 1
            ? TabCountIfItemChainHasOneVersion
            : CollectionData.ItemCollectionTabList.Count;

    public List<int> GetItemSetIdsOfTab(int tabIndex) => CollectionData.ItemCollectionTabList[tabIndex].SerializedItemSetList;

    /// <summary>Returns the item sets of a tab that have a gem to claim, from the top.</summary>
    public List<int> GetItemSetIdsWithClaimableGem(int tabIndex)
    {
        return GetItemSetIdsOfTab(tabIndex).FindAll(setID => _player.RewardClaimableItemList.Exists(item => IsClaimable(item, setID)));

        bool IsClaimable(ItemInfo item, int setID) => item.SetID == setID && IsVisibleInCollection(item) && !IsUndiscovered(item);
    }

    public bool HasClaimableGem() => IsUnlocked && FindTabIndexWithClaimableGem() >= 0;

    public bool HasClaimableGem(int tabIndex) => IsUnlocked && GetItemSetIdsWithClaimableGem(tabIndex).Count > 0;

    /// <summary>Returns the first visible tab with a gem to claim, or -1 if there is none.</summary>
    public int FindTabIndexWithClaimableGem() =>
        Enumerable.Range(0, GetTabCount()).FirstOrDefault(tab => GetItemSetIdsWithClaimableGem(tab).Count > 0, -1);
}
