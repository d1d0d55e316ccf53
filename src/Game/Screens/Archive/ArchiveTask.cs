namespace RibbonRoom;

/// <summary>The task to exchange outdated items for a reward.</summary>
public class ArchiveTask(BoardData boardData, ItemChainGeneration itemChainGeneration)
{
    public ItemChainGeneration ItemChainGeneration => itemChainGeneration;
    public ItemChainGenerationId ItemChainGenerationId => itemChainGeneration.GenerationId;

    private static ItemChainManager ItemChains => MasterController.Instance.FeatureManager.ItemChainManager;

    private List<ItemChainGeneration> GenerationAndItsChildren => ItemChains.GetGenerationAndItsChildren(itemChainGeneration);

    public BoardItemData GetMaxLevelSpawnerData() => boardData.GetItemSetWithExactId(itemChainGeneration.SpawnerSetId)!.Items[^1];

    public List<int> GetItemSetIdsToRemove() =>
        [
            .. GenerationAndItsChildren
                .Where(link => link.IsSpawnerRemovedWhenArchived)
                .Select(link => link.SpawnerSetId)
                .Concat(GenerationAndItsChildren.SelectMany(link => link.ProductSetIds))
                .Select(ItemChains.GetSavedSetId),
        ];

    public List<int> GetSpawnerSetIdsToKeep() =>
        [
            .. GenerationAndItsChildren
                .Where(link => !link.IsSpawnerRemovedWhenArchived)
                .Select(link => ItemChains.GetSavedSetId(link.SpawnerSetId)),
        ];
}
