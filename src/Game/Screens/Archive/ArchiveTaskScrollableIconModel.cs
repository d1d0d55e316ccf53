/*
 * Lists what an archived link and the rest of its family take out of the game. Spawner sets marked
 * as removable join the family's item sets in one list, and the other spawner sets are returned
 * separately, so that a caller can treat them differently.
 */
namespace RibbonRoom;

/// <summary>What leaves the game when a link of a chain is archived.</summary>
public class ArchiveTaskScrollableIconModel(BoardData boardData, ItemLinkModel itemLink)
{
    public ItemLinkModel ItemLink => itemLink;
    public ItemLinkID LinkID => itemLink.LinkID;

    private static ItemChainManager Chains => MasterController.Instance.MasterFeatureHandler.ItemChainManager;

    /// <summary>
    /// Queried anew at each use; GetCurrentBoardItemSetIDs therefore asks the manager twice.
    /// </summary>
    private List<ItemLinkModel> Family => Chains.GetFamily(itemLink);

    public BoardItemData GetBoardItemData() => boardData.GetExactItemSet(itemLink.SpawnerSetId)!.Items[^1];

    /// <summary>
    /// Duplicates stay in the list. A family without removable spawners still yields its item sets,
    /// since these are added without looking at the flag.
    /// </summary>
    public List<int> GetCurrentBoardItemSetIDs() =>
        [
            .. Family
                .Where(link => link.SpawnerArchiveRemovable)
                .Select(link => link.SpawnerSetId)
                .Concat(Family.SelectMany(link => link.ItemSetIdList))
                .Select(Chains.GetCurrentIDFromSetID),
        ];

    public List<int> GetSpawnerSetIDs() =>
        [.. Family.Where(link => !link.SpawnerArchiveRemovable).Select(link => Chains.GetCurrentIDFromSetID(link.SpawnerSetId))];
}
