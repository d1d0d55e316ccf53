namespace RibbonRoom;

/// <summary>Determines the active version of each item chain of the main board, and converts set IDs between versions.</summary>
public partial class ItemChainManager
{
    private readonly ItemChainsConfig? _config;
    private readonly List<ItemChain> _chains = [];
    private readonly List<ItemChainVersion> _chainVersions = [];
    private readonly Dictionary<int, ItemChainVersion> _activeVersionsByChainIndex = [];
    private readonly Dictionary<int, int> _chainIndexesBySetId = [];
    private readonly Dictionary<int, int> _chainIndexesBySetIdInFirstVersion = [];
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
    internal PlayerSave? PlayerSave => _playerSave ?? CurrentGame.Player;

    public void SetPlayerSave(PlayerSave? playerSave) => _playerSave = playerSave;

    /// <summary>Returns the spawners that every player must have from a certain player level on, sorted by this level.</summary>
    public List<GuaranteedSpawnersConfig> GetGuaranteedSpawnersConfigs() => [.. _config?.SpawnerBackupItems?.Order().AsEnumerable() ?? []];

    public bool IsSpawnerShelfEnabled() => _config?.InventoryLogicActive == true;

    public ItemChain? GetItemChain(int chainIndex) => _chains.ElementAtOrDefault(chainIndex);

    public ItemChainVersion? GetChainVersion(ItemChainVersionId versionId) =>
        GetItemChain(versionId.ChainIndex)?.FindVersionByIndex(versionId.VersionIndex);

    public ItemChain? FindChainOfItemSet(int itemSetId) =>
        _chainIndexesBySetId.TryGetValue(itemSetId, out int index) ? _chains[index] : null;

    public ItemChainVersion? FindActiveChainVersionBySetId(int itemSetId) =>
        FindActiveChainVersion(FindChainOfItemSet(itemSetId)?.ChainIndex);

    public ItemChainVersion? FindActiveChainVersionBySetIdInFirstVersion(int setIdInFirstVersion) =>
        _chainIndexesBySetIdInFirstVersion.TryGetValue(setIdInFirstVersion, out int index) ? FindActiveChainVersion(index) : null;

    public ItemChainVersion? FindChainVersionOfItemSet(int itemSetId)
    {
        foreach (var version in _chainVersions)
            if (version.ContainsItemSet(itemSetId))
                return version;
        return null;
    }

    public ItemChainVersion? FindChainVersionOfSpawner(int spawnerSetId) =>
        _chainVersions.Find(version => version.SpawnerSetId == spawnerSetId);

    public List<ItemChainVersion> GetChainVersionsSortedByUnlockLevel() =>
        [.. _chainVersions.OrderBy(version => version.UnlockedAtPlayerLevel)];

    /// <summary>Returns the set ID of the spawner that makes the given spawner, or 0 if there is none.</summary>
    public int GetSetIdOfSpawnerThatMakes(int childSpawnerSetId) =>
        FindChainOfSpawner(childSpawnerSetId) is { } child
            ? GetSpawnerSetIdInActiveVersion(_chains.Find(chain => chain.ChildChains.Contains(child)))
            : 0;

    /// <summary>Returns the set ID of the spawner that the given spawner makes, or 0 if there is none.</summary>
    public int GetSetIdOfSpawnerMadeBy(int parentSpawnerSetId) =>
        GetSpawnerSetIdInActiveVersion(FindChainOfSpawner(parentSpawnerSetId)?.ChildChains.FirstOrDefault());

    private ItemChain? FindChainOfSpawner(int itemSetId) =>
        _chains.Find(chain => chain.Versions.Exists(version => version.SpawnerSetId == itemSetId));

    private int GetSpawnerSetIdInActiveVersion(ItemChain? chain) =>
        (FindActiveChainVersion(chain?.ChainIndex) ?? chain?.Versions.FirstOrDefault())?.SpawnerSetId ?? 0;

    private ItemChainVersion? FindActiveChainVersion(int? chainIndex) =>
        chainIndex is { } index ? _activeVersionsByChainIndex.GetValueOrDefault(index) : null;

    /// <summary>
    /// Removes the versions that the config does not list, and applies the configured levels and rewards to the others.
    /// </summary>
    private void InitializeChain(ItemChain chain, int playerLevel)
    {
        var versionConfigs = _config?.ItemChains?.Find(chainConfig => chainConfig.ChainIndex == chain.ChainIndex)?.Links ?? [];
        chain.Versions.RemoveAll(chainVersion => !versionConfigs.Exists(config => config.LinkIndex == chainVersion.VersionIndex));
        foreach (var chainVersion in chain.Versions)
        {
            var config = versionConfigs.Find(config => config.LinkIndex == chainVersion.VersionIndex)!;
            chainVersion.UnlockedAtPlayerLevel = config.UnlockLevel;
            chainVersion.ArchivedAtPlayerLevel = config.ArchiveLevel;
            KeepChainVersionUnlockedIfSpawnerOwned(chain, chainVersion, playerLevel);
            if (config.ArchiveReward is { } reward)
                _rewardsForArchivedItemsByChainVersion[chainVersion.VersionId] = RewardEntry.CreateForItem(reward.SetID, reward.Level, 1);
            _chainVersions.Add(chainVersion);
            ActivateChainVersionIfNewest(chainVersion, playerLevel);
            MapItemSetsToChain(chainVersion, chain.ChainIndex);
        }
    }

    private void MapItemSetsToChain(ItemChainVersion chainVersion, int chainIndex)
    {
        foreach (int setId in chainVersion.AllItemSetIds)
        {
            _chainIndexesBySetId[setId] = chainIndex;
            _chainIndexesBySetIdInFirstVersion[GetSetIdInFirstChainVersion(setId)] = chainIndex;
        }
    }
}
