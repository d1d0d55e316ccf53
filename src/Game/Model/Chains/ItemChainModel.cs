namespace RibbonRoom;

/// <summary>A spawner and its products through their generations, the links.</summary>
public class ItemChainModel(int chainIndex)
{
    public int ChainIndex = chainIndex;
    public List<ItemLinkModel> SerializedLinks = [];

    public IReadOnlyList<ItemLinkModel> Links => SerializedLinks;

    public ItemLinkModel? GetLinkByIndex(int linkIndex) => SerializedLinks.Find(link => link.LinkIndex == linkIndex);

    public ItemLinkModel? GetLinkByID(ItemLinkID linkID) => linkID.ChainIndex == ChainIndex ? GetLinkByIndex(linkID.LinkIndex) : null;

    public int GetNextAvailableLinkIndex() => SerializedLinks.Select(link => link.LinkIndex).DefaultIfEmpty(-1).Max() + 1;

    public ItemLinkModel AddLink(int unlockLevel, int archiveLevel, int spawnerSetId, bool spawnerArchiveRemovable, List<int>? itemSetIds)
    {
        var link = new ItemLinkModel
        {
            ChainIndex = ChainIndex,
            LinkIndex = GetNextAvailableLinkIndex(),
            UnlockLevel = unlockLevel,
            ArchiveLevel = archiveLevel,
            SpawnerSetId = spawnerSetId,
            SpawnerArchiveRemovable = spawnerArchiveRemovable,
            ItemSetIdList = itemSetIds ?? [],
        };
        SerializedLinks.Add(link);
        return link;
    }

    public bool RemoveLink(ItemLinkModel link, bool reindexLinks)
    {
        var isRemoved = SerializedLinks.Remove(link);
        if (isRemoved && reindexLinks)
            ReindexLinks();
        return isRemoved;
    }

    public void ReindexLinks()
    {
        foreach (var (position, link) in SerializedLinks.Index())
            (link.ChainIndex, link.LinkIndex) = (ChainIndex, position);
    }

    /// <returns>What is wrong with the links' numbers.</returns>
    public List<string> ValidateChain() =>
        [
            .. SerializedLinks
                .GroupBy(link => link.LinkIndex)
                .Where(same => same.Count() > 1)
                .Select(same => $"Duplicate link index found: {same.Key}"),
            .. SerializedLinks
                .Where(link => link.ChainIndex != ChainIndex)
                .Select(link => $"Link {link.LinkIndex} has inconsistent chain index: {link.ChainIndex} vs {ChainIndex}"),
        ];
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

    public bool ContainsItemSet(int itemSetId) => itemSetId == SpawnerSetId || ItemSetIdList.Contains(itemSetId);

    /// <returns>What is wrong with the link's own numbers.</returns>
    public List<string> Validate()
    {
        List<string> faults = [];
        if (LinkIndex < 0)
            faults.Add($"Invalid link index: {LinkIndex}");
        if (UnlockLevel < 0)
            faults.Add($"Invalid unlock level: {UnlockLevel}");
        if (SpawnerSetId < -1)
            faults.Add($"Invalid spawner set ID: {SpawnerSetId}");
        return faults;
    }

    public string GetReportName() => $"archive_task_{SpawnerSetId}";
}
