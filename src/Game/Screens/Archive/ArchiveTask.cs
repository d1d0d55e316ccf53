/*
 * Works out which item sets an exchange concerns, for a chain version together with its child
 * versions. Sets of spawned items are listed for removal. A spawner set goes either to that list
 * or to the list of spawners to keep, depending on IsSpawnerRemovedWhenArchived.
 */
namespace RibbonRoom;

/// <summary>The task to exchange outdated items for a reward.</summary>
public class ArchiveTask(BoardData boardData, ItemChainVersion itemChainVersion)
{
    public ItemChainVersion ItemChainVersion => itemChainVersion;
    public ItemChainVersionId ItemChainVersionId => itemChainVersion.VersionId;

    private static ItemChainManager ItemChains => CurrentGame.ItemChains;

    /// <summary>
    /// Asks the manager again on each access, so nothing is cached here.
    /// </summary>
    private List<ItemChainVersion> ChainVersionAndChildChainVersions => ItemChains.GetChainVersionAndChildChainVersions(itemChainVersion);

    /// <summary>
    /// Takes the last item of the spawner set, so the set must exist on this board and must not be
    /// empty.
    /// </summary>
    public BoardItemData GetMaxLevelSpawnerData() => boardData.GetItemSet(itemChainVersion.SpawnerSetId)!.Items[^1];

    /// <summary>
    /// If one version has the removable spawner set 10 and spawns 11 and 12, and its child has the
    /// kept spawner set 20 and spawns 21, the result is 10, 11, 12 and 21, each mapped to the id
    /// used in the save. Duplicates are not filtered out here.
    /// </summary>
    public List<int> GetItemSetIdsToRemove() =>
        [
            .. ChainVersionAndChildChainVersions
                .Where(version => version.IsSpawnerRemovedWhenArchived)
                .Select(version => version.SpawnerSetId)
                .Concat(ChainVersionAndChildChainVersions.SelectMany(version => version.SpawnedItemSetIds))
                .Select(ItemChains.GetSetIdUsedInSave),
        ];

    public List<int> GetSpawnerSetIdsToKeep() =>
        [
            .. ChainVersionAndChildChainVersions
                .Where(version => !version.IsSpawnerRemovedWhenArchived)
                .Select(version => ItemChains.GetSetIdUsedInSave(version.SpawnerSetId)),
        ];
}
