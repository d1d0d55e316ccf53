/*
 * Finds which spawner makes an item set and classifies it, so that ItemGemPrices can choose a
 * formula. A lookup goes from the item set to its spawner set, then to the level that the player
 * owns, and then to a type. Perishable spawners need a further search through their parents, which
 * calls the same methods again, so a depth counter is passed along to end circular chains. A
 * failed lookup gives the default tuple: null data with the type Unknown.
 */
namespace RibbonRoom;

/// <summary>The types of spawners. Each has its own price formula.</summary>
public enum SpawnerType
{
    /// <summary>
    /// Must stay the first value, because a default tuple has to mean Unknown.
    /// </summary>
    Unknown,
    DefaultSpawner,
    AutoSpawner,
    PerishableSpawner,
    ChargeableSpawner,
    ProgressiveSpawner,
}

/// <summary>Finds the spawner that makes the items of a set, at the highest level that the player owns.</summary>
public sealed class SpawnerFinder(PlayerSave playerSave, BoardData boardData, ItemChainManager itemChains)
{
    /// <summary>
    /// Circular chain data would otherwise make the search for parents recurse until the stack
    /// overflows.
    /// </summary>
    private const int MaxSpawnerSearchDepth = 20;

    /// <summary>
    /// Returns 0 if the set has no active chain version.
    /// </summary>
    public int GetSpawnerSetIdForItemSet(int itemSetId) => itemChains.FindActiveChainVersionBySetId(itemSetId)?.SpawnerSetId ?? 0;

    public (BoardItemData? Data, SpawnerType Type) GetSpawnerDataForItemSet(int itemSetId) =>
        GetSpawnerDataForItemSet(itemSetId, searchDepth: 0);

    public RechargingSpawnerBoardItem? FindParentSpawner(int perishableSpawnerSetId)
    {
        int parent = itemChains.GetSetIdOfSpawnerThatMakes(perishableSpawnerSetId);
        if (parent == 0)
            TaskGenerationLog.WriteWarning($"Could not find Parent Chain Spawner for Perishable Spawner Set {perishableSpawnerSetId}");
        // The cast gives null for a parent that doesn't recharge, and callers then leave out the
        // parent's cost.
        return FindSpawnerAtHighestOwnedLevel(parent, 0).Data as RechargingSpawnerBoardItem;
    }

    private (BoardItemData? Data, SpawnerType Type) GetSpawnerDataForItemSet(int itemSetId, int searchDepth) =>
        FindSpawnerAtHighestOwnedLevel(GetSpawnerSetIdForItemSet(itemSetId), searchDepth + 1);

    private (BoardItemData? Data, SpawnerType Type) FindSpawnerAtHighestOwnedLevel(int spawnerSetId, int searchDepth)
    {
        if (boardData.FindItems(spawnerSetId) is not [.., var topLevel] levels)
            return default;
        // Level 1 is at index 0. A player without this spawner has level 0, so the index is -1,
        // ElementAtOrDefault returns null, and the top level is used.
        var ownedLevel = levels.ElementAtOrDefault(GetHighestOwnedSpawnerLevel(spawnerSetId) - 1) ?? topLevel;
        // A perishable spawner disappears when it is used up, and the player merges pieces into a new one. If the player only has such
        // pieces at the moment, the price is calculated as if the spawner were complete.
        bool ownsOnlyPieces = ownedLevel is PlainBoardItem && topLevel is PerishableSpawnerBoardItem;
        return GetSpawnerDataAndType(ownsOnlyPieces ? topLevel : ownedLevel, levels, searchDepth);
    }

    /// <summary>
    /// Returns the highest level of this spawner that the player has on the board, in the inventory or in the rewards, or 0 if there is
    /// none.
    /// </summary>
    private int GetHighestOwnedSpawnerLevel(int spawnerSetId) =>
        playerSave
            .GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory | ItemPlaces.RewardsArea)
            .Where(item => item.SetID == spawnerSetId)
            .Select(item => item.Level)
            .DefaultIfEmpty()
            .Max();

    private (BoardItemData? Data, SpawnerType Type) GetSpawnerDataAndType(
        BoardItemData item,
        List<BoardItemData> spawnerLevels,
        int searchDepth
    )
    {
        if (searchDepth > MaxSpawnerSearchDepth)
        {
            TaskGenerationLog.WriteError($"Infinite Recursion detected in DetermineSpawnerType for Set {item.SetID}");
            return default;
        }
        // The first level decides for machines, even if the player owns a finished one, because
        // the formulas start from the unfinished machine's goals or charge set.
        bool startsAsUnfinishedMachine = spawnerLevels[0] is MachineBoardItem or ChargeableBoardItem;
        var levelThatDefinesType = startsAsUnfinishedMachine ? spawnerLevels[0] : item;
        return levelThatDefinesType switch
        {
            MachineBoardItem buildableMachine => (buildableMachine, SpawnerType.ProgressiveSpawner),
            ChargeableBoardItem chargeableMachine => (chargeableMachine, SpawnerType.ChargeableSpawner),
            RechargingSpawnerBoardItem spawner => (
                spawner,
                spawner.Config.UsesEnergy ? SpawnerType.DefaultSpawner : SpawnerType.AutoSpawner
            ),
            PerishableSpawnerBoardItem spawner => GetPerishableSpawnerDataAndType(spawner, spawnerLevels, searchDepth),
            _ => default,
        };
    }

    private (BoardItemData? Data, SpawnerType Type) GetPerishableSpawnerDataAndType(
        BoardItemData item,
        List<BoardItemData> spawnerLevels,
        int searchDepth
    )
    {
        int parentSetId = FindParentSpawnerSetId(item.SetID);
        // The search would come back to the same set again and again.
        if (parentSetId == item.SetID)
        {
            TaskGenerationLog.WriteError($"Self-referencing Parent Spawner detected for Set {item.SetID}. Aborting recursion.");
            return default;
        }
        // A perishable spawner gets its own type if its parent can be traced to a rechargeable
        // spawner. If not, a rechargeable level in the same set can stand for it.
        if (parentSetId > 0 && ComesFromRechargingSpawner(parentSetId, searchDepth + 1))
            return (item, SpawnerType.PerishableSpawner);
        var rechargingSpawnerOfSameSet = spawnerLevels.FindLast(level => level is RechargingSpawnerBoardItem);
        return rechargingSpawnerOfSameSet == null ? default : (rechargingSpawnerOfSameSet, SpawnerType.DefaultSpawner);
    }

    private bool ComesFromRechargingSpawner(int parentSetId, int searchDepth)
    {
        var originType = GetSpawnerDataForItemSet(parentSetId, searchDepth).Type;
        // Unknown here means that no spawner was found that makes the parent, so the parent itself
        // is classified instead.
        bool isParentTheOrigin = originType == SpawnerType.Unknown;
        if (isParentTheOrigin)
            originType = FindSpawnerAtHighestOwnedLevel(parentSetId, searchDepth).Type;
        return originType is SpawnerType.DefaultSpawner or SpawnerType.AutoSpawner;
    }

    private int FindParentSpawnerSetId(int itemSetId)
    {
        // Links where the set is its own spawner are skipped, since they don't lead to a parent.
        // The first other link in unlock order wins, and the item chains are asked directly if it
        // names no spawner.
        var linkOfItem = itemChains
            .GetChainVersionsSortedByUnlockLevel()
            .Find(link => link.ContainsItemSet(itemSetId) && link.SpawnerSetId != itemSetId);
        int spawnerSetId = linkOfItem?.SpawnerSetId ?? 0;
        return spawnerSetId != 0 ? spawnerSetId : itemChains.GetSetIdOfSpawnerThatMakes(itemSetId);
    }
}
