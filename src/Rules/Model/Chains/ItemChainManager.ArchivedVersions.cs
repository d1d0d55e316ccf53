namespace RibbonRoom;

// The versions that end at a certain player level. ItemChainArchiver archives them.
public partial class ItemChainManager
{
    private readonly Dictionary<ItemChainVersionId, RewardEntry> _rewardsForArchivedItemsByChainVersion = [];

    public ArchivedItemExchange ArchivedItemExchange => field ??= new(this);

    /// <summary>How long the player can exchange the items of an archived version for a reward.</summary>
    public long ArchiveTaskDurationSeconds => _config?.ArchiveTaskDurationSeconds ?? 0;

    public RewardEntry? FindConfiguredRewardForArchivedItems(ItemChainVersionId versionId) =>
        _rewardsForArchivedItemsByChainVersion.GetValueOrDefault(versionId);

    public List<ItemChainVersion> GetChainVersionsArchivedAtPlayerLevel(int playerLevel) =>
        _chainVersions.FindAll(version => version.ArchivedAtPlayerLevel == playerLevel);

    public List<ItemChainVersion> GetArchivableChainVersions() => _chainVersions.FindAll(version => version.ArchivedAtPlayerLevel > 0);

    public List<ItemChainVersion> GetChainVersionsAllowedOnSpawnerShelf() =>
        IsSpawnerShelfEnabled()
            ?
            [
                .. _chainVersions
                    .Where(version => version.ArchivedAtPlayerLevel != 0 && !version.IsExcludedFromSpawnerShelf)
                    .OrderBy(version => version.ArchivedAtPlayerLevel),
            ]
            : [];

    /// <summary>Returns the given version, and the same version of each child chain.</summary>
    public List<ItemChainVersion> GetChainVersionAndChildChainVersions(ItemChainVersion chainVersion) =>
        [
            chainVersion,
            .. _chains[chainVersion.ChainIndex]
                .ChildChains.Select(child => child.FindVersionByIndex(chainVersion.VersionIndex))
                .OfType<ItemChainVersion>(),
        ];
}
