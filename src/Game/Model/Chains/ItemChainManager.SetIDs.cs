namespace RibbonRoom;

// A set with the default ID d (below 1000) has the ID 100000 + (k - 1) * 1000 + d in link k >= 1. When link k is archived, its items get
// the ID 1000000 + k * 1000 + d. IDs from 1001 to 99999 belong to no chain.
public partial class ItemChainManager
{
    public const int ArchivedSetIdOffset = 1000000;
    public const int SeparateSpawnerSetIdOffset = 100000;
    public const int GenerationSetIdInterval = 1000;

    public static int GetFirstGenerationSetId(int setId) =>
        setId is > GenerationSetIdInterval and < SeparateSpawnerSetIdOffset ? setId : setId % GenerationSetIdInterval;

    /// <summary>Returns the ID of the set that defines an item with this ID.</summary>
    public static int GetUnarchivedSetId(int setId)
    {
        if (setId < ArchivedSetIdOffset)
            return setId;
        var id = setId - ArchivedSetIdOffset;
        return id < GenerationSetIdInterval ? id : SeparateSpawnerSetIdOffset + id - GenerationSetIdInterval;
    }

    public static bool IsItemSetArchived(int setID)
    {
        if (setID >= ArchivedSetIdOffset)
            return true;
        var link = CurrentGame.ItemChains.FindLinkOfItemSet(setID);
        return link is { ArchiveLevel: > 0 } && CurrentGame.PlayerLevel >= link.ArchiveLevel;
    }

    /// <summary>Returns the ID that items of this set get when their link is archived.</summary>
    public int GetArchivedSetID(int setID) => FindLinkOfItemSet(setID) is { } link ? CalculateArchivedSetId(setID, link) : setID;

    /// <summary>Returns the ID that items of this set have now: the archived one if their link is archived.</summary>
    public int GetSavedSetId(int setID) => IsItemSetArchived(setID) ? GetArchivedSetID(setID) : setID;

    /// <summary>Returns the set's counterpart in the active link of its chain.</summary>
    public int GetSetIdInCurrentGeneration(int setID)
    {
        var activeLink = FindActiveLink(FindLinkOfItemSet(setID)?.ChainIndex);
        return activeLink?.FindCounterpartSetId(setID) ?? setID;
    }

    /// <summary>Returns the counterparts of this set in all links of its chain, or only the set itself if it belongs to no chain.</summary>
    public List<int> GetSetIdsInAllGenerations(int setID)
    {
        var ownLink = FindLinkOfItemSet(setID);
        if (ownLink == null)
            return [setID];
        return [.. _chains[ownLink.ChainIndex].Links.Select(link => link.FindCounterpartSetId(setID)).OfType<int>()];
    }

    /// <summary>
    /// Returns the counterpart of a set in the generation of <paramref name="parentSetID"/>, in the same chain or a child chain.
    /// </summary>
    public int GetSetIdInParentGeneration(int setID, int parentSetID)
    {
        var parentLink = FindLinkOfItemSet(parentSetID);
        if (parentLink == null)
            return setID;
        var setIDInParentLink = parentLink.FindCounterpartSetId(setID);
        if (setIDInParentLink != null)
            return setIDInParentLink.Value;
        foreach (var childChain in _chains[parentLink.ChainIndex].ChildChains)
        {
            var setIDInChildLink = childChain.FindLinkByIndex(parentLink.LinkIndex)?.FindCounterpartSetId(setID);
            if (setIDInChildLink != null)
                return setIDInChildLink.Value;
        }
        return setID;
    }

    private static int CalculateArchivedSetId(int setID, ItemChainLink link) =>
        ArchivedSetIdOffset + link.LinkIndex * GenerationSetIdInterval + GetFirstGenerationSetId(setID);
}
