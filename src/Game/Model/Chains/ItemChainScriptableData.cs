namespace RibbonRoom;

/// <summary>The chains that come with the game, in the order of their indexes.</summary>
public class NewSpawnerConfig : FeatureConfigBase
{
    public List<ItemChainScriptableData> ItemChains = [];
}

/// <summary>Which sets make up a chain. When its links open and retire is up to the balance.</summary>
public class ItemChainScriptableData
{
    public int ChainIndex;

    /// <summary>Chains whose link n belongs to the same generation as this one's.</summary>
    public List<ItemChainScriptableData> ChildrenChains = [];
    public List<ItemLinkScriptableData> SerializedLinks = [];

    public IReadOnlyList<ItemLinkScriptableData> Links => SerializedLinks;

    public List<ItemChainScriptableData> GetChildrenList() => ChildrenChains;

    public ItemChainModel ToModel()
    {
        var chain = new ItemChainModel(ChainIndex);
        foreach (var link in SerializedLinks)
            chain.AddLink(0, 0, link.SpawnerSet?.SetId ?? -1, link.SpawnerArchiveRemovable, link.ItemSets.ConvertAll(set => set.SetId));
        return chain;
    }

    public ItemLinkScriptableData? GetLinkDataByID(ItemLinkID linkID)
    {
        foreach (var link in SerializedLinks)
            if (link.LinkID == linkID)
                return link;
        return null;
    }
}

/// <summary>Which sets make up one link.</summary>
public class ItemLinkScriptableData
{
    public int ChainIndex;
    public int LinkIndex;
    public bool ExcludeFromInventory;

    /// <summary>Whether the spawner leaves with its items when the link is traded in, or only its spare copies.</summary>
    public bool SpawnerArchiveRemovable;
    public ItemLinkScriptableSetData? SpawnerSet;
    public List<ItemLinkScriptableSetData> ItemSets = [];

    public ItemLinkID LinkID => new(ChainIndex, LinkIndex);

    /// <summary>This link's counterpart of a set of any generation.</summary>
    public ItemLinkScriptableSetData? GetItemSet(int setId)
    {
        int defaultSetId = ItemChainManager.GetDefaultSetIDFromArchivedID(setId);
        if (SpawnerSet?.DefaultSetId == defaultSetId)
            return SpawnerSet;
        foreach (var set in ItemSets)
            if (set.DefaultSetId == defaultSetId)
                return set;
        return null;
    }

    /// <summary>One set of a link.</summary>
    public class ItemLinkScriptableSetData(int setId)
    {
        public int SetId { get; } = setId;

        public int DefaultSetId => ItemChainManager.GetDefaultSetIDFromArchivedID(SetId);

        /// <summary>Looked up each time, because the balance decides which of the board's two dictionaries counts.</summary>
        public BoardItemSetData? ItemSetData => Live.MainBoard.GetExactItemSet(SetId);
    }
}
