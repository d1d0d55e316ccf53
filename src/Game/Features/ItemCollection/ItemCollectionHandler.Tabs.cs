namespace RibbonRoom;

// Where in the album the unclaimed gems lie.
public sealed partial class ItemCollectionHandler
{
    private const int TabsWithoutLaterLinks = 2;

    /// <summary>The further tabs hold the chains' later links, so a balance without those hides them.</summary>
    public int GetTabCount() => CurrentGame.Chains.GetItemChain(0)?.Links.Count == 1 ? TabsWithoutLaterLinks : Data.ItemCollectionTabList.Count;

    public List<int> GetTabSetIdsSetIds(int tabIndex) => Data.ItemCollectionTabList[tabIndex].SerializedItemSetList;

    /// <summary>The sets of a tab that hold a claimable sticker, from the top.</summary>
    public List<int> GetTargetSets(int tabIndex) =>
        GetTabSetIdsSetIds(tabIndex)
            .FindAll(setID =>
                _player.RewardClaimableItemList.Exists(item => item.SetID == setID && IsInCollection(item) && !IsNewItem(item))
            );

    public bool HasRewardClaimable() => IsUnlocked && GetFirstTabIndex() >= 0;

    public bool HasRewardClaimable(int tabIndex) => IsUnlocked && GetTargetSets(tabIndex).Count > 0;

    /// <summary>The leftmost shown tab with a claimable sticker, or -1.</summary>
    public int GetFirstTabIndex() => Enumerable.Range(0, GetTabCount()).FirstOrDefault(tab => GetTargetSets(tab).Count > 0, -1);
}
