/*
 * Lists what the item info shows beside an item: the products of a spawner or, for any other item,
 * the things that can spawn it. GetInfoAdditionalData first settles which board's data knows the
 * item, then either reads the item's own spawn table or searches for creators in widening steps:
 * owned items, one fallback spawner, the whole catalogue on an event board, and lasting sources if
 * nothing else was found. The small predicates below it decide what counts as a creator in each
 * step. Nothing is cached, so each call reflects the items on the board and in the inventory at
 * that moment.
 */
namespace VevazAzovaz.Collections;

/// <summary>Finds what belongs to an item by spawning: what a spawner gives, or where any other item comes from.</summary>
public sealed class ItemTreeAdditionalDataProvider(BoardController board)
{
    /// <summary>
    /// The sewing machine, vending machine and camera are compared after an archived set ID has
    /// been mapped to its default one. The present and cup sets are matched through the remainder
    /// of a chain spawner's set ID.
    /// </summary>
    public const int PresentSet = 41,
        CoffeeMachineSet = 50,
        CupSet = 51,
        SewingMachineSet = 85,
        VendingMachineSet = 95,
        CameraSet = 150;

    /// <summary>Boxes and chests that may hold anything are no help as a source.</summary>
    public static bool IsInVisibleItem(BoardItemData item) =>
        item.SetID switch
        {
            190 => item.Level <= 3,
            3000 or 3010 or 3021 or 3023 or 3025 or 3027 => item.Level <= 2,
            60
            or 70
            or 71
            or 73
            or 74
            or (>= 98 and <= 106)
            or (>= 111 and <= 125)
            or 130
            or 160
            or 170
            or 180
            or (>= 201 and <= 206)
            or 210
            or 220
            or 230
            or 240
            or 250
            or 300
            or 310
            or 320
            or 330
            or 340
            or 350
            or 360
            or 1000
            or 6000 => item.Level == 1,
            _ => false,
        };

    /// <summary>A sewing or vending machine that is not yet whole, and so neither gives anything nor comes from a spawner.</summary>
    public static bool IsUnfinishedMachine(BoardItemData item) =>
        ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID) switch
        {
            SewingMachineSet => !Live.MainBoard.IsItemMaxLevel(item.SetID, item.Level),
            VendingMachineSet => item.Level < 2,
            _ => false,
        };

    public List<BoardItemData> GetInfoAdditionalData(ItemInfo itemInfo)
    {
        // An item that this board's data doesn't know is looked up in the main board's data, and
        // all later lookups of owned items and sets use the same choice.
        var boardData = board.BoardData.GetBoardItemDataFallback(itemInfo) != null ? board.BoardData : Live.MainBoard;
        if (boardData.GetBoardItemDataFallback(itemInfo, skipWarning: true) is not { } item || IsUnfinishedMachine(item))
            return [];
        if (item.GetSpawnedItems() is { } table)
        {
            // A perishable spawner's table may include the set it turns into when used up, which
            // is no product. For other spawners this is null, which equals no set ID, so only null
            // products are dropped.
            var leftOver = (item as BoardItemPerishableSpawner)?.GetConfigAdaptor().GetPerishedSpawn()?.SetID;
            return [.. table.Select(entry => entry.itemData).Where(product => product != null && product.SetID != leftOver)];
        }

        var everything = boardData.GetAllSets().SelectMany(set => set.Items).Where(candidate => !IsInVisibleItem(candidate));
        var creators = OwnedItems(boardData).Where(owned => !IsInVisibleItem(owned) && GivesOpenly(owned, item)).Distinct().ToList();
        // Adds at most one fallback, the first that isn't listed yet, and accepts a locked entry,
        // unlike the owned items above.
        if (FallbackSpawners(item).FirstOrDefault(spawner => !creators.Contains(spawner) && Gives(spawner, item)) is { } fallback)
            creators.Add(fallback);
        if (board.IsEventBoard)
            creators.AddRange([.. everything.Where(candidate => GivesOpenly(candidate, item)).Except(creators)]);
        // The last resort also accepts locked entries, but only from sources that pass
        // IsLastingSource.
        if (creators.Count == 0)
            creators.AddRange(everything.Where(candidate => IsLastingSource(candidate) && Gives(candidate, item)));
        return creators;
    }

    /// <summary>
    /// Compares sets and ignores levels, so a spawner that gives level 1 of a set is also a source
    /// for level 5 of it.
    /// </summary>
    private static SpawnedItem? EntryFor(BoardItemData spawner, BoardItemData item) =>
        spawner.GetSpawnedItems()?.Find(entry => entry?.itemData?.SetID == item.SetID);

    private static bool Gives(BoardItemData spawner, BoardItemData item) => EntryFor(spawner, item) != null;

    private static bool GivesOpenly(BoardItemData spawner, BoardItemData item) => EntryFor(spawner, item) is { IsLocked: false };

    private static bool IsLastingSource(BoardItemData item) =>
        item is BoardItemDefaultSpawner
        || (ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID), item.Level) is (CameraSet, _) or (VendingMachineSet, 2);

    /// <summary>The spawners that the player builds and uses up, and so seldom owns: each is the top of its set.</summary>
    private static IEnumerable<BoardItemData> FallbackSpawners(BoardItemData item)
    {
        // Without a chain spawner this is 0, whose remainder matches none of the three sets, so
        // the plain sets are used. If the interval were 1000, spawner set 2041 would leave 41 and
        // replace the present set.
        var ownSpawner = Live.Chains.GetItemLinkWithItemSet(item.SetID)?.SpawnerSetId ?? 0;
        return new[] { PresentSet, CupSet, SewingMachineSet }
            .Select(set => ownSpawner % ItemChainManager.CHAIN_SPAWNER_INTERVAL == set ? ownSpawner : set)
            .Select(set => Live.MainBoard.GetBoardItemSetItems(set)?.LastOrDefault())
            .OfType<BoardItemPerishableSpawner>();
    }

    /// <summary>
    /// Bubbled items don't count as owned. Each item is looked up again by set and level, and those
    /// unknown to the chosen board data drop out.
    /// </summary>
    private IEnumerable<BoardItemData> OwnedItems(BoardData boardData) =>
        board
            .Items.Select(item => item.Entity)
            .Concat(board.GetInventoryEntity().InventoryItems)
            .Where(item => item is { IsBubbled: false })
            .Select(item => boardData.GetBoardItemDataFallback(item.SetID, item.Level))
            .OfType<BoardItemData>();
}
