namespace RibbonRoom;

/// <summary>The task to exchange outdated items for a reward.</summary>
public class ArchiveTask(BoardData boardData, ItemChainVersion itemChainVersion)
{
    public ItemChainVersion ItemChainVersion => itemChainVersion;
    public ItemChainVersionId ItemChainVersionId => itemChainVersion.VersionId;

    private static ItemChainManager ItemChains => GameRoot.Instance.FeatureManager.ItemChainManager;

    private List<ItemChainVersion> ChainVersionAndItsChildren => ItemChains.GetChainVersionAndItsChildren(itemChainVersion);

    public BoardItemData GetMaxLevelSpawnerData() => boardData.GetItemSetWithExactId(itemChainVersion.SpawnerSetId)!.Items[^1];

    public List<int> GetItemSetIdsToRemove() =>
        [
            .. ChainVersionAndItsChildren
                .Where(link => link.IsSpawnerRemovedWhenArchived)
                .Select(link => link.SpawnerSetId)
                .Concat(ChainVersionAndItsChildren.SelectMany(link => link.SpawnedItemSetIds))
                .Select(ItemChains.GetArchivedSetIdIfArchived),
        ];

    public List<int> GetSpawnerSetIdsToKeep() =>
        [
            .. ChainVersionAndItsChildren
                .Where(link => !link.IsSpawnerRemovedWhenArchived)
                .Select(link => ItemChains.GetArchivedSetIdIfArchived(link.SpawnerSetId)),
        ];
}
