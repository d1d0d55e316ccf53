namespace RibbonRoom;

/// <summary>
/// An item chain: item sets that replace each other as the player's level rises. Each generation of a chain consists of a spawner and the
/// items that it makes.
/// </summary>
public class ItemChain
{
    public int ChainIndex;
    public List<ItemChainGeneration> Generations = [];

    /// <summary>The chains whose spawners are made by this chain's spawner. Generations with the same index belong together.</summary>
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
    /// The player level at which the next generation replaces this one, or 0 for never. The player can then exchange the items of this
    /// generation for a reward.
    /// </summary>
    public int ArchiveLevel;
    public int UnlockLevel;
    public int SpawnerSetId;

    /// <summary>
    /// True if the spawner is removed when the player exchanges the generation's items. If false, only spare spawners are removed.
    /// </summary>
    public bool IsSpawnerRemovedWhenArchived;

    /// <summary>True if the inventory's shelf for archived spawners has no place for this generation's spawner.</summary>
    public bool IsExcludedFromSpawnerShelf;
    public List<int> ProductSetIds = [];

    public ItemChainGenerationId GenerationId => new(ChainIndex, GenerationIndex);

    public IEnumerable<int> AllItemSetIds => ProductSetIds.Prepend(SpawnerSetId);

    public bool ContainsItemSet(int itemSetId) => itemSetId == SpawnerSetId || ProductSetIds.Contains(itemSetId);

    /// <summary>Returns the set that replaces the given one in this generation, or null for a set of another chain.</summary>
    public int? FindCounterpartSetId(int setId)
    {
        int defaultSetId = ItemChainManager.GetSetIdInFirstGeneration(setId);
        if (ItemChainManager.GetSetIdInFirstGeneration(SpawnerSetId) == defaultSetId)
            return SpawnerSetId;
        foreach (int product in ProductSetIds)
            if (ItemChainManager.GetSetIdInFirstGeneration(product) == defaultSetId)
                return product;
        return null;
    }

    public string GetReportedArchiveTaskName() => $"archive_task_{SpawnerSetId}";
}
