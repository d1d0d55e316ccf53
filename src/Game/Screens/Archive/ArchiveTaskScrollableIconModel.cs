namespace VevazAzovaz.Screens;

/// <summary>What leaves the game when a link of a chain is archived.</summary>
public class ArchiveTaskScrollableIconModel(BoardData boardData, ItemLinkModel itemLink)
{
    public ItemLinkModel ItemLink => itemLink;
    public ItemLinkID LinkID => itemLink.LinkID;

    private static ItemChainManager Chains => MasterController.Instance.MasterFeatureHandler.ItemChainManager;

    /// <summary>The link, and the same link of every chain that grows out of its own.</summary>
    private IEnumerable<ItemLinkModel> Family =>
        Chains
            .GetItemChainData(itemLink.ChainIndex)!
            .GetChildrenList()
            .Select(child => Chains.GetItemChain(child.ChainIndex)?.GetLinkByIndex(itemLink.LinkIndex))
            .OfType<ItemLinkModel>()
            .Prepend(itemLink);

    public BoardItemData GetBoardItemData() => boardData.GetBoardItemSetFallback(itemLink.SpawnerSetId, false)!.Items[^1];

    public List<int> GetCurrentBoardItemSetIDs(bool excludeSpawner) =>
        [
            .. Family
                .Where(link => !excludeSpawner || link.SpawnerArchiveRemovable)
                .Select(link => link.SpawnerSetId)
                .Concat(Family.SelectMany(link => link.ItemSetIdList))
                .Select(Chains.GetCurrentIDFromSetID),
        ];

    public List<int> GetSpawnerSetIDs(bool excludeRemovable) =>
        [
            .. Family
                .Where(link => !excludeRemovable || !link.SpawnerArchiveRemovable)
                .Select(link => Chains.GetCurrentIDFromSetID(link.SpawnerSetId)),
        ];
}
