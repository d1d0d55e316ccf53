namespace RibbonRoom;

/// <summary>The task to exchange outdated items for a reward.</summary>
public class ArchiveTask(BoardData boardData, ItemChainGeneration itemLink)
{
    public ItemChainGeneration ItemChainGeneration => itemLink;
    public ItemChainGenerationId ItemChainGenerationId => itemLink.GenerationId;

    private static ItemChainManager ItemChains => MasterController.Instance.FeatureManager.ItemChainManager;

    private List<ItemChainGeneration> GenerationIncludingChildChains => ItemChains.GetGenerationIncludingChildChains(itemLink);

    public BoardItemData GetMaxLevelSpawnerData() => boardData.GetItemSetWithExactId(itemLink.SpawnerSetId)!.Items[^1];

    public List<int> GetItemSetIdsToRemove() =>
        [
            .. GenerationIncludingChildChains
                .Where(link => link.IsSpawnerRemovedWhenArchived)
                .Select(link => link.SpawnerSetId)
                .Concat(GenerationIncludingChildChains.SelectMany(link => link.ProductSetIds))
                .Select(ItemChains.GetSavedSetId),
        ];

    public List<int> GetSpawnerSetIdsToKeep() =>
        [
            .. GenerationIncludingChildChains
                .Where(link => !link.IsSpawnerRemovedWhenArchived)
                .Select(link => ItemChains.GetSavedSetId(link.SpawnerSetId)),
        ];
}
