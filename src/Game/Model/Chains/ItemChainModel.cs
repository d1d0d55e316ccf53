namespace RibbonRoom;

/// <summary>A spawner and its products through their generations, the links. The balance says which links exist, and when.</summary>
public class ItemChainModel
{
    public int ChainIndex;
    public List<ItemLinkModel> Links = [];

    /// <summary>Chains whose link n belongs to the same generation as this one's.</summary>
    public List<ItemChainModel> Children = [];

    public ItemLinkModel? GetLinkByIndex(int linkIndex) => Links.Find(link => link.LinkIndex == linkIndex);
}

/// <summary>One generation of a chain.</summary>
public class ItemLinkModel
{
    public int ChainIndex;
    public int LinkIndex;

    /// <summary>The player level at which this generation retires; 0 for never.</summary>
    public int ArchiveLevel;
    public int UnlockLevel;
    public int SpawnerSetId;

    /// <summary>Whether the spawner leaves with its items when the link is traded in, or only its spare copies.</summary>
    public bool SpawnerArchiveRemovable;

    /// <summary>There is no place for its spawner on the shelf.</summary>
    public bool ExcludeFromInventory;
    public List<int> ItemSetIdList = [];

    public ItemLinkID LinkID => new(ChainIndex, LinkIndex);

    public IEnumerable<int> AllItemSetIds => ItemSetIdList.Prepend(SpawnerSetId);

    public bool ContainsItemSet(int itemSetId) => itemSetId == SpawnerSetId || ItemSetIdList.Contains(itemSetId);

    /// <summary>What a set of any generation is called in this one; none for a set of another chain.</summary>
    public int? FindCounterpartSetId(int setId)
    {
        int defaultSetId = ItemChainManager.GetDefaultSetIDFromArchivedID(setId);
        if (ItemChainManager.GetDefaultSetIDFromArchivedID(SpawnerSetId) == defaultSetId)
            return SpawnerSetId;
        foreach (int product in ItemSetIdList)
            if (ItemChainManager.GetDefaultSetIDFromArchivedID(product) == defaultSetId)
                return product;
        return null;
    }

    public string GetReportName() => $"archive_task_{SpawnerSetId}";
}
