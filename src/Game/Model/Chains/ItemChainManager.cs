namespace RibbonRoom;

/// <summary>Owns the item chains of the main board: knows each one's active link and maps set ids between generations.</summary>
public partial class ItemChainManager
{
    private readonly ItemChainsConfig? _config;
    private readonly List<ItemChainScriptableData> _chainDataList = [];
    private readonly Dictionary<int, ItemChainModel> _chains = [];
    private readonly List<ItemLinkModel> _links = [];
    private readonly Dictionary<int, ItemLinkModel> _activeLinksByChain = [];
    private readonly Dictionary<int, int> _setIdToChainIndex = [];
    private readonly Dictionary<int, int> _defaultSetIdToChainIndex = [];
    private BoardEntity? _boardEntity;

    /// <summary>A manager without chains, for the time before the configuration is there.</summary>
    public ItemChainManager() { }

    public ItemChainManager(ItemChainsConfig? config, BoardEntity? boardEntity)
    {
        (_config, _boardEntity) = (config, boardEntity);
        var configs = BoardDataLoader.LoadFeatureConfigs();
        if (configs.GetConfig(FeatureIDs.NewSpawner) is not NewSpawnerConfig authored)
            return;

        _chainDataList.AddRange(authored.ItemChains);
        foreach (var chainData in _chainDataList)
            AddChain(chainData, boardEntity?.User.Level ?? Live.PlayerLevel);
    }

    /// <summary>A new player's record is made after the manager, when the board is first built.</summary>
    private BoardEntity? Player => _boardEntity ?? Live.Player;

    public void SetBoardEntity(BoardEntity? boardEntity) => _boardEntity = boardEntity;

    /// <summary>A chain that opens in the middle of a session needs its first link at once, or no task could ask for its items.</summary>
    public void OpenNewChains(int userLevel)
    {
        foreach (var link in _links.Where(link => ActiveLinkOf(link.ChainIndex) == null))
            ActivateIfNewest(link, userLevel);
    }

    public bool IsInventoryLogicActive() => _config?.InventoryLogicActive == true;

    public ItemChainModel? GetItemChain(int chainIndex) => _chains.GetValueOrDefault(chainIndex);

    public ItemChainScriptableData? GetItemChainData(int chainIndex) => _chainDataList.ElementAtOrDefault(chainIndex);

    public ItemLinkModel? GetItemLink(ItemLinkID linkID) => GetItemChain(linkID.ChainIndex)?.GetLinkByID(linkID);

    public ItemLinkScriptableData? GetItemLinkData(ItemLinkID linkID) => DataOf(GetItemLink(linkID));

    public ItemChainModel? FindItemChainWithSetId(int setId) =>
        _setIdToChainIndex.TryGetValue(setId, out int index) ? _chains[index] : null;

    public ItemLinkScriptableData? FindActiveLinkDataBySetID(int setId) => DataOf(ActiveLinkOf(FindItemChainWithSetId(setId)?.ChainIndex));

    public ItemLinkScriptableData? FindActiveLinkDataByDefaultSetID(int defaultSetId) =>
        _defaultSetIdToChainIndex.TryGetValue(defaultSetId, out int index) ? DataOf(ActiveLinkOf(index)) : null;

    public ItemLinkModel? GetItemLinkWithItemSet(int itemSetId)
    {
        foreach (var link in _links)
            if (link.ContainsItemSet(itemSetId))
                return link;
        return null;
    }

    public List<ItemLinkModel> GetAllLinksOrderedByUnlockLevel() => [.. _links.OrderBy(link => link.UnlockLevel)];

    /// <summary>The spawner of the chain that makes this one; 0 if there is none.</summary>
    public int GetParentChainSpawnerSetId(int childSpawnerSetId) =>
        ChainDataOfSpawner(childSpawnerSetId) is { } child
            ? SpawnerOf(_chainDataList.Find(chain => chain.ChildrenChains.Contains(child)))
            : 0;

    /// <summary>The spawner of the chain that this one makes; 0 if there is none.</summary>
    public int GetChildChainSpawnerSetId(int parentSpawnerSetId) =>
        SpawnerOf(ChainDataOfSpawner(parentSpawnerSetId)?.ChildrenChains.FirstOrDefault());

    private ItemChainScriptableData? ChainDataOfSpawner(int setId) =>
        _chainDataList.Find(chain => chain.SerializedLinks.Exists(link => link.SpawnerSet?.SetId == setId));

    private int SpawnerOf(ItemChainScriptableData? chain) =>
        ActiveLinkOf(chain?.ChainIndex)?.SpawnerSetId ?? chain?.SerializedLinks.FirstOrDefault()?.SpawnerSet?.SetId ?? 0;

    private ItemLinkModel? ActiveLinkOf(int? chainIndex) => chainIndex is { } index ? _activeLinksByChain.GetValueOrDefault(index) : null;

    private ItemLinkScriptableData? DataOf(ItemLinkModel? link) =>
        link == null ? null : GetItemChainData(link.ChainIndex)?.GetLinkDataByID(link.LinkID);

    /// <summary>Of the authored links only those exist that the balance lists; they keep their numbers.</summary>
    private void AddChain(ItemChainScriptableData chainData, int userLevel)
    {
        var chain = _chains[chainData.ChainIndex] = chainData.ToModel();
        var remoteLinks = _config?.ItemChains?.Find(remote => remote.ChainIndex == chain.ChainIndex)?.Links ?? [];
        foreach (var link in chain.SerializedLinks.ToList())
        {
            if (remoteLinks.Find(candidate => candidate.LinkIndex == link.LinkIndex) is not { } remote)
            {
                chain.RemoveLink(link, reindexLinks: false);
                continue;
            }

            (link.UnlockLevel, link.ArchiveLevel) = (remote.UnlockLevel, remote.ArchiveLevel);
            KeepReached(chain, link, userLevel);
            if (remote.ArchiveReward is { } reward)
                _archiveRewards[link.LinkID] = Prize.Item(reward.SetID, reward.Level, 1);
            _links.Add(link);
            ActivateIfNewest(link, userLevel);
            foreach (int setId in link.ItemSetIdList.Prepend(link.SpawnerSetId).Where(id => id >= 0))
                _setIdToChainIndex[setId] = _defaultSetIdToChainIndex[GetDefaultSetIDFromArchivedID(setId)] = chain.ChainIndex;
        }
    }

    /// <summary>A player who owns a link's spawner has moved on to it, even if the balance has put its opening off since.</summary>
    private void KeepReached(ItemChainModel chain, ItemLinkModel link, int userLevel)
    {
        if (link.UnlockLevel <= userLevel || chain.GetLinkByIndex(link.LinkIndex - 1) is not { } previous)
            return;
        if (_boardEntity != null && SetsHeldBy(_boardEntity).Contains(link.SpawnerSetId))
            link.UnlockLevel = previous.ArchiveLevel = userLevel;
    }

    private void ActivateIfNewest(ItemLinkModel link, int userLevel)
    {
        if (link.UnlockLevel <= userLevel && link.UnlockLevel > (ActiveLinkOf(link.ChainIndex)?.UnlockLevel ?? int.MinValue))
            _activeLinksByChain[link.ChainIndex] = link;
    }
}
