namespace VevazAzovaz.Model;

/// <summary>A spawner and its products through their generations, the links.</summary>
public class ItemChainModel(int chainIndex)
{
    public int ChainIndex = chainIndex;
    public List<ItemLinkModel> SerializedLinks = [];

    public IReadOnlyList<ItemLinkModel> Links => SerializedLinks;

    public ItemLinkModel? GetLinkByIndex(int linkIndex) => SerializedLinks.Find(link => link.LinkIndex == linkIndex);

    public ItemLinkModel? GetLinkByID(ItemLinkID linkID) => linkID.ChainIndex == ChainIndex ? GetLinkByIndex(linkID.LinkIndex) : null;

    public List<ItemLinkModel> GetLinksByUnlockLevel(int unlockLevel) => SerializedLinks.FindAll(link => link.UnlockLevel == unlockLevel);
}

/// <summary>One generation of a chain.</summary>
public class ItemLinkModel
{
    public int ChainIndex;
    public int LinkIndex;

    /// <summary>The player level at which this generation retires; 0 for never.</summary>
    public int ArchiveLevel;
    public int UnlockLevel;

    /// <summary>-1 for a link without a spawner.</summary>
    public int SpawnerSetId = -1;
    public bool SpawnerArchiveRemovable;
    public List<int> ItemSetIdList = [];

    public ItemLinkID LinkID => new(ChainIndex, LinkIndex);

    public int GetChainIndex() => ChainIndex;

    public bool ContainsItemSet(int itemSetId) => itemSetId == SpawnerSetId || ItemSetIdList.Contains(itemSetId);

    public string GetFirebaseCodeName() => $"archive_task_{SpawnerSetId}";
}
