namespace RibbonRoom;

/// <summary>
/// An item chain: item sets that replace each other as the player's level rises. Each version of a chain consists of a spawner and the
/// items that it makes.
/// </summary>
public class ItemChain
{
    public int ChainIndex;
    public List<ItemChainVersion> Versions = [];

    /// <summary>The chains whose spawners are made by this chain's spawner. Versions with the same index belong together.</summary>
    public List<ItemChain> ChildChains = [];

    public ItemChainVersion? FindVersionByIndex(int versionIndex) => Versions.Find(version => version.VersionIndex == versionIndex);
}

/// <summary>One version of an item chain: a spawner and the items that it makes.</summary>
public class ItemChainVersion
{
    public int ChainIndex;
    public int VersionIndex;

    /// <summary>
    /// The player level at which the next version replaces this one, or 0 for never. The player can then exchange the items of this
    /// version for a reward.
    /// </summary>
    public int ArchivedAtPlayerLevel;
    public int UnlockedAtPlayerLevel;
    public int SpawnerSetId;

    /// <summary>
    /// True if the spawner is removed when the player exchanges the version's items. If false, only spare spawners are removed.
    /// </summary>
    public bool IsSpawnerRemovedWhenArchived;

    /// <summary>True if the inventory's shelf for archived spawners has no place for this version's spawner.</summary>
    public bool IsExcludedFromSpawnerShelf;
    public List<int> SpawnedItemSetIds = [];

    public ItemChainVersionId VersionId => new(ChainIndex, VersionIndex);

    public IEnumerable<int> AllItemSetIds => SpawnedItemSetIds.Prepend(SpawnerSetId);

    public bool ContainsItemSet(int itemSetId) => itemSetId == SpawnerSetId || SpawnedItemSetIds.Contains(itemSetId);

    /// <summary>Returns the set that replaces the given one in this version, or null for a set of another chain.</summary>
    public int? FindReplacementSetId(int itemSetId)
    {
        int defaultSetId = ItemChainManager.GetSetIdInFirstChainVersion(itemSetId);
        if (ItemChainManager.GetSetIdInFirstChainVersion(SpawnerSetId) == defaultSetId)
            return SpawnerSetId;
        foreach (int product in SpawnedItemSetIds)
            if (ItemChainManager.GetSetIdInFirstChainVersion(product) == defaultSetId)
                return product;
        return null;
    }

    public string GetArchiveTaskNameForAnalytics() => $"archive_task_{SpawnerSetId}";
}
