/*
 * Sorts the item sets of one chain link and its child links into those that go and those that stay
 * when the link is archived. A flag on each link decides about its spawner set, and both lists are
 * mapped to saved set ids at the end. Nothing is cached, so each call asks the item chain manager
 * again.
 */
namespace RibbonRoom;

/// <summary>The items that are removed when the player exchanges an outdated generation of an item chain.</summary>
public class ItemsToArchive(BoardData boardData, ItemChainLink itemLink)
{
    public ItemChainLink ItemChainLink => itemLink;
    public ItemChainLinkId ItemChainLinkId => itemLink.LinkID;

    private static ItemChainManager ItemChains => MasterController.Instance.FeatureManager.ItemChainManager;

    private List<ItemChainLink> ItemChainLinkAndChildren => ItemChains.GetLinkWithChildLinks(itemLink);

    public BoardItemData GetMaxLevelSpawnerData() => boardData.GetItemSetWithoutReplacement(itemLink.SpawnerSetId)!.Items[^1];

    /// <summary>
    /// Product sets go whatever the flag says. A link with spawner set 5, products 6 and 7 and the
    /// flag off gives 6 and 7 here, and 5 in GetSpawnerSetIdsToKeep, before the mapping to saved
    /// ids.
    /// </summary>
    public List<int> GetItemSetIdsToRemove() =>
        [
            .. ItemChainLinkAndChildren
                .Where(link => link.IsSpawnerRemovedWhenArchived)
                .Select(link => link.SpawnerSetId)
                .Concat(ItemChainLinkAndChildren.SelectMany(link => link.ProductSetIds))
                .Select(ItemChains.GetSavedSetId),
        ];

    public List<int> GetSpawnerSetIdsToKeep() =>
        [
            .. ItemChainLinkAndChildren
                .Where(link => !link.IsSpawnerRemovedWhenArchived)
                .Select(link => ItemChains.GetSavedSetId(link.SpawnerSetId)),
        ];
}
