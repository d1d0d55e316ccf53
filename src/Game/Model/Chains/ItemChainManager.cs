namespace RibbonRoom;

/// <summary>
/// Manages the item chains of the main board: determines the active link (generation) of each chain, and converts set IDs between
/// generations.
/// </summary>
public partial class ItemChainManager
{
    private readonly ItemChainsConfig? _config;
    private readonly List<ItemChain> _chains = [];
    private readonly List<ItemChainLink> _links = [];
    private readonly Dictionary<int, ItemChainLink> _activeLinksByChain = [];
    private readonly Dictionary<int, int> _chainIndexesBySetId = [];
    private readonly Dictionary<int, int> _chainIndexesByFirstGenerationSetId = [];
    private BoardEntity? _boardEntity;

    /// <summary>Creates a manager without chains, for the time before the config is loaded.</summary>
    public ItemChainManager() { }

    public ItemChainManager(ItemChainsConfig? config, BoardEntity? boardEntity)
    {
        _config = config;
        _boardEntity = boardEntity;
        _chains = BoardDataLoader.ReadItemChains(Assets.ReadText);
        foreach (var chain in _chains)
            InitializeChain(chain, boardEntity?.User.Level ?? CurrentGame.PlayerLevel);
    }

    /// <summary>
    /// The player's save. For a new player, it is created after this manager, so it must be read from <see cref="CurrentGame"/>.
    /// </summary>
    private BoardEntity? Player => _boardEntity ?? CurrentGame.Player;

    public void SetBoardEntity(BoardEntity? boardEntity) => _boardEntity = boardEntity;

    /// <summary>
    /// Activates the first link of all chains that the player has just unlocked. Without an active link, no task could require the chain's
    /// items.
    /// </summary>
    public void ActivateNewChains(int userLevel)
    {
        foreach (var link in _links.Where(link => FindActiveLink(link.ChainIndex) == null))
            ActivateLinkIfNewest(link, userLevel);
    }

    public bool IsSpawnerShelfEnabled() => _config?.InventoryLogicActive == true;

    public ItemChain? GetItemChain(int chainIndex) => _chains.ElementAtOrDefault(chainIndex);

    public ItemChainLink? GetChainLink(ItemChainLinkId linkID) => GetItemChain(linkID.ChainIndex)?.FindLinkByIndex(linkID.LinkIndex);

    public ItemChain? FindChainOfItemSet(int setId) => _chainIndexesBySetId.TryGetValue(setId, out int index) ? _chains[index] : null;

    public ItemChainLink? FindActiveLinkBySetID(int setId) => FindActiveLink(FindChainOfItemSet(setId)?.ChainIndex);

    public ItemChainLink? FindActiveLinkByFirstGenerationSetId(int defaultSetId) =>
        _chainIndexesByFirstGenerationSetId.TryGetValue(defaultSetId, out int index) ? FindActiveLink(index) : null;

    public ItemChainLink? FindLinkOfItemSet(int itemSetId)
    {
        foreach (var link in _links)
            if (link.ContainsItemSet(itemSetId))
                return link;
        return null;
    }

    public List<ItemChainLink> GetAllLinksOrderedByUnlockLevel() => [.. _links.OrderBy(link => link.UnlockLevel)];

    /// <summary>
    /// Returns the spawner that makes the given spawner. It is the active spawner of the parent chain. Returns 0 if there is no parent
    /// chain.
    /// </summary>
    public int GetParentChainSpawnerSetId(int childSpawnerSetId) =>
        FindChainOfSpawner(childSpawnerSetId) is { } child
            ? GetActiveSpawnerSetId(_chains.Find(chain => chain.ChildChains.Contains(child)))
            : 0;

    /// <summary>
    /// Returns the spawner that the given spawner makes. It is the active spawner of the child chain. Returns 0 if there is no child chain.
    /// </summary>
    public int GetChildChainSpawnerSetId(int parentSpawnerSetId) =>
        GetActiveSpawnerSetId(FindChainOfSpawner(parentSpawnerSetId)?.ChildChains.FirstOrDefault());

    private ItemChain? FindChainOfSpawner(int setId) => _chains.Find(chain => chain.Links.Exists(link => link.SpawnerSetId == setId));

    private int GetActiveSpawnerSetId(ItemChain? chain) =>
        (FindActiveLink(chain?.ChainIndex) ?? chain?.Links.FirstOrDefault())?.SpawnerSetId ?? 0;

    private ItemChainLink? FindActiveLink(int? chainIndex) => chainIndex is { } index ? _activeLinksByChain.GetValueOrDefault(index) : null;

    /// <summary>
    /// Removes the links that the config does not list, and applies the configured levels and rewards to the others. The indexes of the
    /// links don't change.
    /// </summary>
    private void InitializeChain(ItemChain chain, int userLevel)
    {
        var remoteLinks = _config?.ItemChains?.Find(remote => remote.ChainIndex == chain.ChainIndex)?.Links ?? [];
        chain.Links.RemoveAll(link => !remoteLinks.Exists(remote => remote.LinkIndex == link.LinkIndex));
        foreach (var link in chain.Links)
        {
            var remote = remoteLinks.Find(candidate => candidate.LinkIndex == link.LinkIndex)!;
            link.UnlockLevel = remote.UnlockLevel;
            link.ArchiveLevel = remote.ArchiveLevel;
            KeepLinkOfOwnedSpawnerUnlocked(chain, link, userLevel);
            if (remote.ArchiveReward is { } reward)
                _archiveRewardsByLink[link.LinkID] = RewardEntry.CreateItem(reward.SetID, reward.Level, 1);
            _links.Add(link);
            ActivateLinkIfNewest(link, userLevel);
            foreach (int setId in link.AllItemSetIds)
            {
                _chainIndexesBySetId[setId] = chain.ChainIndex;
                _chainIndexesByFirstGenerationSetId[GetFirstGenerationSetId(setId)] = chain.ChainIndex;
            }
        }
    }

    /// <summary>Keeps a link unlocked if the player already has its spawner, even if the config now unlocks it at a later level.</summary>
    private void KeepLinkOfOwnedSpawnerUnlocked(ItemChain chain, ItemChainLink link, int userLevel)
    {
        if (link.UnlockLevel <= userLevel || _boardEntity == null)
            return;
        var previousLink = chain.FindLinkByIndex(link.LinkIndex - 1);
        if (previousLink == null)
            return;
        var ownsSpawner = GetOwnedSetIds(_boardEntity).Contains(link.SpawnerSetId);
        if (!ownsSpawner)
            return;
        link.UnlockLevel = userLevel;
        previousLink.ArchiveLevel = userLevel;
    }

    private void ActivateLinkIfNewest(ItemChainLink link, int userLevel)
    {
        var activeUnlockLevel = FindActiveLink(link.ChainIndex)?.UnlockLevel ?? int.MinValue;
        if (link.UnlockLevel <= userLevel && link.UnlockLevel > activeUnlockLevel)
            _activeLinksByChain[link.ChainIndex] = link;
    }
}
