namespace RibbonRoom;

// The same item set has another ID in each generation of its chain. In generation 0 it has the default ID d, which is below 1000. In
// generation k >= 1 it has the ID 100000 + (k - 1) * 1000 + d. When generation k is archived, the player's items get the ID
// 1000000 + k * 1000 + d. IDs from 1001 to 99999 belong to no chain.
public partial class ItemChainManager
{
    public const int ArchivedSetIdOffset = 1000000;
    public const int LaterGenerationSetIdOffset = 100000;
    public const int GenerationSetIdInterval = 1000;

    public static int GetSetIdInFirstGeneration(int setId) =>
        setId is > GenerationSetIdInterval and < LaterGenerationSetIdOffset ? setId : setId % GenerationSetIdInterval;

    /// <summary>Converts an archived ID to the ID of the set that defines it. Other IDs are returned unchanged.</summary>
    public static int GetUnarchivedSetId(int setId)
    {
        if (setId < ArchivedSetIdOffset)
            return setId;
        var id = setId - ArchivedSetIdOffset;
        return id < GenerationSetIdInterval ? id : LaterGenerationSetIdOffset + id - GenerationSetIdInterval;
    }

    public static bool IsItemSetArchived(int setID)
    {
        if (setID >= ArchivedSetIdOffset)
            return true;
        var link = CurrentGame.ItemChains.FindGenerationOfItemSet(setID);
        return link is { ArchiveLevel: > 0 } && CurrentGame.PlayerLevel >= link.ArchiveLevel;
    }

    /// <summary>Returns the ID that items of this set get when their generation is archived.</summary>
    public int GetArchivedSetID(int setID) => FindGenerationOfItemSet(setID) is { } link ? CalculateArchivedSetId(setID, link) : setID;

    /// <summary>Returns the ID that items of this set have now, which may be the archived one.</summary>
    public int GetSavedSetId(int setID) => IsItemSetArchived(setID) ? GetArchivedSetID(setID) : setID;

    /// <summary>Returns the ID of the set that replaces the given one in the current generation of its chain.</summary>
    public int GetSetIdInCurrentGeneration(int setID)
    {
        var activeLink = FindActiveGeneration(FindGenerationOfItemSet(setID)?.ChainIndex);
        return activeLink?.FindCounterpartSetId(setID) ?? setID;
    }

    /// <summary>
    /// Returns the IDs that a set has in all generations of its chain, or only the given ID if the set belongs to no chain.
    /// </summary>
    public List<int> GetSetIdsInAllGenerations(int setID)
    {
        var ownLink = FindGenerationOfItemSet(setID);
        if (ownLink == null)
            return [setID];
        return [.. _chains[ownLink.ChainIndex].Generations.Select(link => link.FindCounterpartSetId(setID)).OfType<int>()];
    }

    /// <summary>
    /// Returns the ID that a set has in the same generation as <paramref name="parentSetID"/>. The set can belong to the same chain or to a
    /// child chain.
    /// </summary>
    public int GetSetIdInGenerationOfParent(int setID, int parentSetID)
    {
        var parentGeneration = FindGenerationOfItemSet(parentSetID);
        if (parentGeneration == null)
            return setID;
        return parentGeneration.FindCounterpartSetId(setID) ?? FindCounterpartInChildChains(parentGeneration, setID) ?? setID;
    }

    private int? FindCounterpartInChildChains(ItemChainGeneration parentGeneration, int setID)
    {
        foreach (var childChain in _chains[parentGeneration.ChainIndex].ChildChains)
        {
            var counterpart = childChain.FindGenerationByIndex(parentGeneration.GenerationIndex)?.FindCounterpartSetId(setID);
            if (counterpart != null)
                return counterpart;
        }
        return null;
    }

    private static int CalculateArchivedSetId(int setID, ItemChainGeneration generation) =>
        ArchivedSetIdOffset + generation.GenerationIndex * GenerationSetIdInterval + GetSetIdInFirstGeneration(setID);
}
