namespace RibbonRoom;

/// <summary>The task to exchange outdated items for a reward.</summary>
public class ArchiveTask(BoardData boardData, ItemChainVersion itemChainVersion)
{
    public ItemChainVersion ItemChainVersion => itemChainVersion;
    public ItemChainVersionId ItemChainVersionId => itemChainVersion.VersionId;

    private static ItemChainManager ItemChains => GameRoot.Instance.FeatureManager.ItemChainManager;

    private List<ItemChainVersion> ChainVersionAndChildChainVersions => ItemChains.GetChainVersionAndChildChainVersions(itemChainVersion);

    public BoardItemData GetMaxLevelSpawnerData() => boardData.GetItemSet(itemChainVersion.SpawnerSetId)!.Items[^1];

    public List<int> GetItemSetIdsToRemove() =>
        [
            .. ChainVersionAndChildChainVersions
                .Where(link => link.IsSpawnerRemovedWhenArchived)
                .Select(link => link.SpawnerSetId)
                .Concat(ChainVersionAndChildChainVersions.SelectMany(link => link.SpawnedItemSetIds))
                .Select(ItemChains.GetSetIdUsedInSave),
        ];

    public List<int> GetSpawnerSetIdsToKeep() =>
        [
            .. ChainVersionAndChildChainVersions
                .Where(link => !link.IsSpawnerRemovedWhenArchived)
                .Select(link => ItemChains.GetSetIdUsedInSave(link.SpawnerSetId)),
        ];
}
