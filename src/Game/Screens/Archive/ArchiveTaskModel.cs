/*
 * Splits the sets of a link and its child links into those that go when the link is archived and
 * the spawner sets that remain. SpawnerArchiveRemovable decides on which side a spawner set falls,
 * while the sets in ItemSetIdList are listed for removal regardless of it.
 */
namespace RibbonRoom;

/// <summary>The items that are removed when a chain link is archived.</summary>
public class ArchiveTaskModel(BoardData boardData, ItemLinkModel itemLink)
{
    public ItemLinkModel ItemLink => itemLink;
    public ItemLinkID ItemLinkId => itemLink.LinkID;

    private static ItemChainManager ItemChains => MasterController.Instance.MasterFeatureHandler.ItemChainManager;

    private List<ItemLinkModel> ItemLinkAndChildLinks => ItemChains.GetLinkWithChildLinks(itemLink);

    /// <summary>
    /// Expects the spawner set to exist and to hold at least one item, of which the last is taken.
    /// </summary>
    public BoardItemData GetSpawnerData() => boardData.GetExactItemSet(itemLink.SpawnerSetId)!.Items[^1];

    /// <summary>
    /// The ids are translated last, after both sources are joined, so spawner sets and item sets
    /// get the same mapping. A set that occurs in two links appears twice in the result.
    /// </summary>
    public List<int> GetRemovedItemSetIds() =>
        [
            .. ItemLinkAndChildLinks
                .Where(link => link.SpawnerArchiveRemovable)
                .Select(link => link.SpawnerSetId)
                .Concat(ItemLinkAndChildLinks.SelectMany(link => link.ItemSetIdList))
                .Select(ItemChains.GetSetIdOrArchivedSetId),
        ];

    /// <summary>
    /// The counterpart of the spawner filter above: for links with the spawner sets 1 (removable)
    /// and 2 (not removable), this returns the mapped id of 2.
    /// </summary>
    public List<int> GetRemainingSpawnerSetIds() =>
        [
            .. ItemLinkAndChildLinks
                .Where(link => !link.SpawnerArchiveRemovable)
                .Select(link => ItemChains.GetSetIdOrArchivedSetId(link.SpawnerSetId)),
        ];
}
