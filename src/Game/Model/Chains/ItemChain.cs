namespace RibbonRoom;

/// <summary>
/// An item chain: item sets that replace each other as the player's level rises. Each generation of a chain consists
/// of a spawner and the items that it makes. The config determines which generations exist, and at which player levels.
/// </summary>
public class ItemChain
{
    public int ChainIndex;
    public List<ItemChainGeneration> Generations = [];

    /// <summary>
    /// The chains whose spawners are made by this chain's spawner. A generation of this chain belongs together with the generations of the
    /// child chains that have the same index.
    /// </summary>
    public List<ItemChain> ChildChains = [];

    public ItemChainGeneration? FindGenerationByIndex(int generationIndex) =>
        Generations.Find(link => link.GenerationIndex == generationIndex);
}

/// <summary>One generation of an item chain: a spawner and the items that it makes.</summary>
public class ItemChainGeneration
{
    public int ChainIndex;
    public int GenerationIndex;

    /// <summary>
    /// The player level at which the next generation replaces this one, or 0 for never. This generation is then archived, and the player
    /// can exchange its items for a reward.
    /// </summary>
    public int ArchiveLevel;
    public int UnlockLevel;
    public int SpawnerSetId;

    /// <summary>
    /// True if the spawner is removed when the player exchanges the generation's items for a reward. If false, only spare spawners are
    /// removed.
    /// </summary>
    public bool IsSpawnerRemovedWhenArchived;

    /// <summary>
    /// True if the shelf in the inventory, which stores the spawners of archived generations, has no place for this generation's spawner.
    /// </summary>
    public bool IsExcludedFromSpawnerShelf;
    public List<int> ProductSetIds = [];

    public ItemChainGenerationId GenerationId => new(ChainIndex, GenerationIndex);

    public IEnumerable<int> AllItemSetIds => ProductSetIds.Prepend(SpawnerSetId);

    public bool ContainsItemSet(int itemSetId) => itemSetId == SpawnerSetId || ProductSetIds.Contains(itemSetId);

    /// <summary>
    /// Returns the set that takes the place of the given one in this generation. Returns null for a set of another chain.
    /// </summary>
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
