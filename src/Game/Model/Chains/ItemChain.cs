namespace RibbonRoom;

/// <summary>
/// A spawner and the items that it makes, in several generations, called links. The config determines which links exist, and when.
/// </summary>
public class ItemChain
{
    public int ChainIndex;
    public List<ItemChainLink> Links = [];

    /// <summary>Chains in which link n belongs to the same generation as link n of this chain.</summary>
    public List<ItemChain> ChildChains = [];

    public ItemChainLink? FindLinkByIndex(int linkIndex) => Links.Find(link => link.LinkIndex == linkIndex);
}

/// <summary>One generation of a chain.</summary>
public class ItemChainLink
{
    public int ChainIndex;
    public int LinkIndex;

    /// <summary>The player level at which this generation is archived, or 0 for never.</summary>
    public int ArchiveLevel;
    public int UnlockLevel;
    public int SpawnerSetId;

    /// <summary>True if trading in the link removes the spawner with its items, and false if only spare spawners are removed.</summary>
    public bool IsSpawnerRemovedWhenArchived;

    /// <summary>True if the link's spawner has no place on the shelf.</summary>
    public bool IsExcludedFromSpawnerShelf;
    public List<int> ProductSetIds = [];

    public ItemChainLinkId LinkID => new(ChainIndex, LinkIndex);

    public IEnumerable<int> AllItemSetIds => ProductSetIds.Prepend(SpawnerSetId);

    public bool ContainsItemSet(int itemSetId) => itemSetId == SpawnerSetId || ProductSetIds.Contains(itemSetId);

    /// <summary>Returns the counterpart of a set in this generation, or null for a set of another chain.</summary>
    public int? FindCounterpartSetId(int setId)
    {
        int defaultSetId = ItemChainManager.GetFirstGenerationSetId(setId);
        if (ItemChainManager.GetFirstGenerationSetId(SpawnerSetId) == defaultSetId)
            return SpawnerSetId;
        foreach (int product in ProductSetIds)
            if (ItemChainManager.GetFirstGenerationSetId(product) == defaultSetId)
                return product;
        return null;
    }

    public string GetReportedArchiveTaskName() => $"archive_task_{SpawnerSetId}";
}
