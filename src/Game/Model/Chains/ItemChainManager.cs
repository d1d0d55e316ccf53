namespace RibbonRoom;

/// <summary>Determines the active generation of each item chain of the main board, and converts set IDs between generations.</summary>
public partial class ItemChainManager
{
    private readonly ItemChainsConfig? _config;
    private readonly List<ItemChain> _chains = [];
    private readonly List<ItemChainGeneration> _generations = [];
    private readonly Dictionary<int, ItemChainGeneration> _activeGenerationsByChainIndex = [];
    private readonly Dictionary<int, int> _chainIndexesBySetId = [];
    private readonly Dictionary<int, int> _chainIndexesByFirstGenerationSetId = [];
    private PlayerSave? _playerSave;

    /// <summary>Creates a manager without chains, for the time before the config is loaded.</summary>
    public ItemChainManager() { }

    public ItemChainManager(ItemChainsConfig? config, PlayerSave? playerSave)
    {
        _config = config;
        _playerSave = playerSave;
        _chains = BoardDataLoader.ReadItemChains(Assets.ReadText);
        foreach (var chain in _chains)
            InitializeChain(chain, playerSave?.User.Level ?? CurrentGame.PlayerLevel);
    }

    /// <summary>
    /// The player's save. For a new player, it is created after this manager, so it must be read from <see cref="CurrentGame"/>.
    /// </summary>
    private PlayerSave? Player => _playerSave ?? CurrentGame.Player;

    public void SetPlayerSave(PlayerSave? playerSave) => _playerSave = playerSave;

    /// <summary>Activates the first generation of all chains that the player has just unlocked.</summary>
    public void ActivateNewChains(int playerLevel)
    {
        foreach (var link in _generations.Where(link => FindActiveGeneration(link.ChainIndex) == null))
            ActivateGenerationIfNewest(link, playerLevel);
    }

    public bool IsSpawnerShelfEnabled() => _config?.InventoryLogicActive == true;

    public ItemChain? GetItemChain(int chainIndex) => _chains.ElementAtOrDefault(chainIndex);

    public ItemChainGeneration? GetGeneration(ItemChainGenerationId generationId) =>
        GetItemChain(generationId.ChainIndex)?.FindGenerationByIndex(generationId.GenerationIndex);

    public ItemChain? FindChainOfItemSet(int setId) => _chainIndexesBySetId.TryGetValue(setId, out int index) ? _chains[index] : null;

    public ItemChainGeneration? FindActiveGenerationBySetId(int setId) => FindActiveGeneration(FindChainOfItemSet(setId)?.ChainIndex);

    public ItemChainGeneration? FindActiveGenerationByFirstSetId(int firstGenerationSetId) =>
        _chainIndexesByFirstGenerationSetId.TryGetValue(firstGenerationSetId, out int index) ? FindActiveGeneration(index) : null;

    public ItemChainGeneration? FindGenerationOfItemSet(int itemSetId)
    {
        foreach (var link in _generations)
            if (link.ContainsItemSet(itemSetId))
                return link;
        return null;
    }

    public List<ItemChainGeneration> GetGenerationsSortedByUnlockLevel() => [.. _generations.OrderBy(link => link.UnlockLevel)];

    /// <summary>Returns the set ID of the spawner that makes the given spawner, or 0 if there is none.</summary>
    public int GetParentSpawnerSetId(int childSpawnerSetId) =>
        FindChainOfSpawner(childSpawnerSetId) is { } child
            ? GetActiveSpawnerSetId(_chains.Find(chain => chain.ChildChains.Contains(child)))
            : 0;

    /// <summary>Returns the set ID of the spawner that the given spawner makes, or 0 if there is none.</summary>
    public int GetChildSpawnerSetId(int parentSpawnerSetId) =>
        GetActiveSpawnerSetId(FindChainOfSpawner(parentSpawnerSetId)?.ChildChains.FirstOrDefault());

    private ItemChain? FindChainOfSpawner(int setId) => _chains.Find(chain => chain.Generations.Exists(link => link.SpawnerSetId == setId));

    private int GetActiveSpawnerSetId(ItemChain? chain) =>
        (FindActiveGeneration(chain?.ChainIndex) ?? chain?.Generations.FirstOrDefault())?.SpawnerSetId ?? 0;

    private ItemChainGeneration? FindActiveGeneration(int? chainIndex) =>
        chainIndex is { } index ? _activeGenerationsByChainIndex.GetValueOrDefault(index) : null;

    /// <summary>
    /// Removes the generations that the config does not list, and applies the configured levels and rewards to the others.
    /// </summary>
    private void InitializeChain(ItemChain chain, int playerLevel)
    {
        var generationConfigs = _config?.ItemChains?.Find(chainConfig => chainConfig.ChainIndex == chain.ChainIndex)?.Links ?? [];
        chain.Generations.RemoveAll(generation => !generationConfigs.Exists(config => config.LinkIndex == generation.GenerationIndex));
        foreach (var generation in chain.Generations)
        {
            var config = generationConfigs.Find(config => config.LinkIndex == generation.GenerationIndex)!;
            generation.UnlockLevel = config.UnlockLevel;
            generation.ArchiveLevel = config.ArchiveLevel;
            KeepGenerationUnlockedIfSpawnerOwned(chain, generation, playerLevel);
            if (config.ArchiveReward is { } reward)
                _archiveRewardsByGeneration[generation.GenerationId] = RewardEntry.CreateForItem(reward.SetID, reward.Level, 1);
            _generations.Add(generation);
            ActivateGenerationIfNewest(generation, playerLevel);
            MapItemSetsToChain(generation, chain.ChainIndex);
        }
    }

    private void MapItemSetsToChain(ItemChainGeneration generation, int chainIndex)
    {
        foreach (int setId in generation.AllItemSetIds)
        {
            _chainIndexesBySetId[setId] = chainIndex;
            _chainIndexesByFirstGenerationSetId[GetSetIdInFirstGeneration(setId)] = chainIndex;
        }
    }

    /// <summary>
    /// Keeps a generation unlocked if the player already has its spawner, even if the config now unlocks it at a later level.
    /// </summary>
    private void KeepGenerationUnlockedIfSpawnerOwned(ItemChain chain, ItemChainGeneration generation, int playerLevel)
    {
        if (generation.UnlockLevel <= playerLevel || _playerSave == null)
            return;
        var previousGeneration = chain.FindGenerationByIndex(generation.GenerationIndex - 1);
        if (previousGeneration == null)
            return;
        var ownsSpawner = GetSetIdsOfOwnedItems(_playerSave).Contains(generation.SpawnerSetId);
        if (!ownsSpawner)
            return;
        generation.UnlockLevel = playerLevel;
        previousGeneration.ArchiveLevel = playerLevel;
    }

    private void ActivateGenerationIfNewest(ItemChainGeneration generation, int playerLevel)
    {
        var activeUnlockLevel = FindActiveGeneration(generation.ChainIndex)?.UnlockLevel ?? int.MinValue;
        if (generation.UnlockLevel <= playerLevel && generation.UnlockLevel > activeUnlockLevel)
            _activeGenerationsByChainIndex[generation.ChainIndex] = generation;
    }
}
