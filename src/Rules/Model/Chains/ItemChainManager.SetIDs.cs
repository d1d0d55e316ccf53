namespace RibbonRoom;

// The same item set has another ID in each version of its chain. In version 0 it has the default ID d, which is below 1000. In
// version k >= 1 it has the ID 100000 + (k - 1) * 1000 + d. When version k is archived, the player's items get the ID
// 1000000 + k * 1000 + d. IDs from 1001 to 99999 belong to no chain.
public partial class ItemChainManager
{
    public const int ItemSetIdOffsetOfArchivedItems = 1000000;
    public const int ItemSetIdOffsetOfLaterChainVersions = 100000;
    public const int ItemSetIdStepPerChainVersion = 1000;

    public static int GetSetIdInFirstChainVersion(int itemSetId) =>
        itemSetId is > ItemSetIdStepPerChainVersion and < ItemSetIdOffsetOfLaterChainVersions
            ? itemSetId
            : itemSetId % ItemSetIdStepPerChainVersion;

    /// <summary>Converts an archived ID to the ID of the set that defines it. Other IDs are returned unchanged.</summary>
    public static int GetSetIdBeforeArchiving(int itemSetId)
    {
        if (itemSetId < ItemSetIdOffsetOfArchivedItems)
            return itemSetId;
        var id = itemSetId - ItemSetIdOffsetOfArchivedItems;
        return id < ItemSetIdStepPerChainVersion ? id : ItemSetIdOffsetOfLaterChainVersions + id - ItemSetIdStepPerChainVersion;
    }

    public bool IsItemSetArchived(int itemSetId)
    {
        if (itemSetId >= ItemSetIdOffsetOfArchivedItems)
            return true;
        var version = FindChainVersionOfItemSet(itemSetId);
        return version is { ArchivedAtPlayerLevel: > 0 } && (PlayerSave?.User.Level ?? 1) >= version.ArchivedAtPlayerLevel;
    }

    /// <summary>Returns the ID that items of this set get when their version is archived.</summary>
    public int GetSetIdAfterArchiving(int itemSetId) =>
        FindChainVersionOfItemSet(itemSetId) is { } version ? CalculateSetIdAfterArchiving(itemSetId, version) : itemSetId;

    /// <summary>Returns the ID that items of this set have now, which may be the archived one.</summary>
    public int GetSetIdUsedInSave(int itemSetId) => IsItemSetArchived(itemSetId) ? GetSetIdAfterArchiving(itemSetId) : itemSetId;

    /// <summary>Returns the ID of the set that replaces the given one in the current version of its chain.</summary>
    public int GetSetIdInCurrentChainVersion(int itemSetId)
    {
        var activeVersion = FindActiveChainVersion(FindChainVersionOfItemSet(itemSetId)?.ChainIndex);
        return activeVersion?.FindReplacementSetId(itemSetId) ?? itemSetId;
    }

    /// <summary>
    /// Returns the IDs that a set has in all versions of its chain, or only the given ID if the set belongs to no chain.
    /// </summary>
    public List<int> GetIdsOfSameSetInAllChainVersions(int itemSetId)
    {
        var ownVersion = FindChainVersionOfItemSet(itemSetId);
        if (ownVersion == null)
            return [itemSetId];
        return [.. _chains[ownVersion.ChainIndex].Versions.Select(version => version.FindReplacementSetId(itemSetId)).OfType<int>()];
    }

    /// <summary>
    /// Returns the ID that a set has in the same version as <paramref name="parentSetID"/>. The set can belong to the same chain or to a
    /// child chain.
    /// </summary>
    public int GetSetIdInSameChainVersionAs(int itemSetId, int parentSetID)
    {
        var parentVersion = FindChainVersionOfItemSet(parentSetID);
        if (parentVersion == null)
            return itemSetId;
        return parentVersion.FindReplacementSetId(itemSetId) ?? FindReplacementSetIdInChildChains(parentVersion, itemSetId) ?? itemSetId;
    }

    private int? FindReplacementSetIdInChildChains(ItemChainVersion parentVersion, int itemSetId)
    {
        foreach (var childChain in _chains[parentVersion.ChainIndex].ChildChains)
        {
            var counterpart = childChain.FindVersionByIndex(parentVersion.VersionIndex)?.FindReplacementSetId(itemSetId);
            if (counterpart != null)
                return counterpart;
        }
        return null;
    }

    internal static int CalculateSetIdAfterArchiving(int itemSetId, ItemChainVersion chainVersion) =>
        ItemSetIdOffsetOfArchivedItems + chainVersion.VersionIndex * ItemSetIdStepPerChainVersion + GetSetIdInFirstChainVersion(itemSetId);
}

/// <summary>
/// Converts items between the versions of their item chains. Callers must choose whether they mean an item that the player already has
/// or an item that is granted now, because their set IDs can differ.
/// </summary>
public static class ItemVersionConverter
{
    /// <summary>Returns the item with the set ID under which the player's existing items of this set are saved.</summary>
    public static ItemInfo ToSavedItem(this ItemInfo itemInfo) =>
        new(CurrentGame.ItemChains.GetSetIdUsedInSave(itemInfo.SetID), itemInfo.Level);

    /// <summary>Returns the item with the ID of the set that defines it.</summary>
    public static ItemInfo ToOriginalOfArchivedItem(this ItemInfo itemInfo) =>
        new(ItemChainManager.GetSetIdBeforeArchiving(itemInfo.SetID), itemInfo.Level);

    /// <summary>Returns the item that the player must have on the board for a goal on a task card.</summary>
    public static ItemInfo ToSavedItem(this TaskGoal goal) => new ItemInfo(goal.ItemSet, goal.ItemLevel).ToSavedItem();

    /// <summary>Returns the item that the player gets if a config or the content names this one.</summary>
    public static ItemInfo ToCurrentVersionOfItem(this ItemInfo itemInfo) => itemInfo.GetItemInCurrentChainVersion();

    /// <summary>
    /// Returns the item that a spawner makes if its table names this one. Spawners that belong to no chain make items of the current
    /// version.
    /// </summary>
    public static ItemInfo ToVersionMadeBySpawner(this ItemInfo itemInfo, int spawnerSetID)
    {
        var isSpawnerInChain = CurrentGame.ItemChains.FindChainVersionOfItemSet(spawnerSetID) != null;
        return isSpawnerInChain
            ? new(CurrentGame.ItemChains.GetSetIdInSameChainVersionAs(itemInfo.SetID, spawnerSetID), itemInfo.Level)
            : itemInfo.ToCurrentVersionOfItem();
    }
}
