namespace RibbonRoom;

// A set with the default ID d (below 1000) has the ID 100000 + (k - 1) * 1000 + d in link k >= 1. When link k is archived, its items get
// the ID 1000000 + k * 1000 + d. IDs from 1001 to 99999 belong to no chain.
public partial class ItemChainManager
{
    public const int ARCHIVED_ID_OFFSET = 1000000;
    public const int NEW_SPAWNER_ID_OFFSET = 100000;
    public const int CHAIN_SPAWNER_INTERVAL = 1000;

    public static int GetDefaultSetIDFromArchivedID(int archivedID) =>
        archivedID is > CHAIN_SPAWNER_INTERVAL and < NEW_SPAWNER_ID_OFFSET ? archivedID : archivedID % CHAIN_SPAWNER_INTERVAL;

    /// <summary>Returns the ID of the set that defines an item with this ID.</summary>
    public static int GetSetIDFromArchivedID(int archivedID)
    {
        if (archivedID < ARCHIVED_ID_OFFSET)
            return archivedID;
        var id = archivedID - ARCHIVED_ID_OFFSET;
        return id < CHAIN_SPAWNER_INTERVAL ? id : NEW_SPAWNER_ID_OFFSET + id - CHAIN_SPAWNER_INTERVAL;
    }

    public static bool IsItemArchived(int setID)
    {
        if (setID >= ARCHIVED_ID_OFFSET)
            return true;
        var link = CurrentGame.ItemChains.FindLinkOfItemSet(setID);
        return link is { ArchiveLevel: > 0 } && CurrentGame.PlayerLevel >= link.ArchiveLevel;
    }

    /// <summary>Returns the ID that items of this set get when their link is archived.</summary>
    public int GetArchivedSetID(int setID) => FindLinkOfItemSet(setID) is { } link ? GetArchivedSetIDInLink(setID, link) : setID;

    /// <summary>Returns the ID that items of this set have now: the archived one if their link is archived.</summary>
    public int GetSetIdOrArchivedSetId(int setID) => IsItemArchived(setID) ? GetArchivedSetID(setID) : setID;

    /// <summary>Returns the set's counterpart in the active link of its chain.</summary>
    public int GetActiveLinkSetID(int setID)
    {
        var activeLink = FindActiveLink(FindLinkOfItemSet(setID)?.ChainIndex);
        return activeLink?.FindSetIdInThisGeneration(setID) ?? setID;
    }

    /// <summary>Returns the counterparts of this set in all links of its chain, or only the set itself if it belongs to no chain.</summary>
    public List<int> GetSetIDsOfAllLinks(int setID)
    {
        var ownLink = FindLinkOfItemSet(setID);
        if (ownLink == null)
            return [setID];
        return [.. _chains[ownLink.ChainIndex].Links.Select(link => link.FindSetIdInThisGeneration(setID)).OfType<int>()];
    }

    /// <summary>
    /// Returns the counterpart of a set in the generation of <paramref name="parentSetID"/>, in the same chain or a child chain.
    /// </summary>
    public int GetSetIDInSameGeneration(int setID, int parentSetID)
    {
        var parentLink = FindLinkOfItemSet(parentSetID);
        if (parentLink == null)
            return setID;
        var setIDInParentLink = parentLink.FindSetIdInThisGeneration(setID);
        if (setIDInParentLink != null)
            return setIDInParentLink.Value;
        foreach (var childChain in _chains[parentLink.ChainIndex].Children)
        {
            var setIDInChildLink = childChain.FindLinkByIndex(parentLink.LinkIndex)?.FindSetIdInThisGeneration(setID);
            if (setIDInChildLink != null)
                return setIDInChildLink.Value;
        }
        return setID;
    }

    private static int GetArchivedSetIDInLink(int setID, ItemLinkModel link) =>
        ARCHIVED_ID_OFFSET + link.LinkIndex * CHAIN_SPAWNER_INTERVAL + GetDefaultSetIDFromArchivedID(setID);
}
