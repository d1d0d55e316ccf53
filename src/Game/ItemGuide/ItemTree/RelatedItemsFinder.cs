/*
 * Answers one question for an item: what it gives if it has a spawn table, or else which items
 * give it. FindProductsOrSources is the way in and the private methods are its filters and
 * candidate lists. Sources are gathered in stages, from what the player owns through a fallback
 * spawner and the items of an event board to the permanent spawners. A source matches by item set
 * and not by level, and the result depends on the current state of the board and the inventory.
 */
namespace RibbonRoom;

/// <summary>Finds what belongs to an item by spawning: what a spawner gives, or where any other item comes from.</summary>
public sealed class RelatedItemsFinder(BoardController board)
{
    /// <summary>Boxes and chests that may hold anything are no help as a source.</summary>
    public static bool IsHiddenSource(BoardItemData item) =>
        item.SetID switch
        {
            ItemSetIDs.WonderChest => item.Level <= 3,
            _ when ItemSetIDs.IsChallengeBag(item.SetID) => item.Level <= 2,
            ItemSetIDs.EnergyBox
            or ItemSetIDs.PiggyBank
            or ItemSetIDs.GemPouch
            or ItemSetIDs.GoodieBag
            or ItemSetIDs.BigGoodieBag
            or ItemSetIDs.RoyalChest
            or ItemSetIDs.BigEnergyBox
            or ItemSetIDs.PinkChest
            or ItemSetIDs.BlueChest
            or (>= ItemSetIDs.SportsDiscoveryBox and <= ItemSetIDs.SnackDiscoveryBox)
            or ItemSetIDs.ArtisansChest
            or ItemSetIDs.TrophyChest
            or ItemSetIDs.DailyEnergyBox
            or ItemSetIDs.ThankYouBox
            or ItemSetIDs.EnergyBarrel => item.Level == 1,
            var set => item.Level == 1
                && (
                    ItemSetIDs.IsParcel(set) || ItemSetIDs.IsTreasureChest(set) || ItemSetIDs.IsHamper(set) || ItemSetIDs.IsSurpriseBox(set)
                ),
        };

    /// <summary>A sewing or vending machine that is not yet whole, and so neither gives anything nor comes from a spawner.</summary>
    public static bool IsUnfinishedMachine(BoardItemData item) =>
        ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID) switch
        {
            ItemSetIDs.SewingMachine => !CurrentGame.MainBoardData.IsItemMaxLevel(item.SetID, item.Level),
            ItemSetIDs.VendingMachine => item.Level < 2,
            _ => false,
        };

    /// <summary>
    /// Returns an empty list for an unknown item or an unfinished machine. Products can occur more
    /// than once, as the spawn table is not freed of duplicates here.
    /// </summary>
    public List<BoardItemData> FindProductsOrSources(ItemInfo itemInfo)
    {
        var boardData = board.BoardData.GetExactItemData(itemInfo) != null ? board.BoardData : CurrentGame.MainBoardData;
        if (boardData.GetExactItemData(itemInfo, skipWarning: true) is not { } item || IsUnfinishedMachine(item))
            return [];
        if (item.GetSpawnedItems() is { } table)
        {
            // What a perishable spawner leaves behind is not counted as a product. Without remains
            // this is null, which equals no set, so nothing is dropped.
            var leftOver = (item as BoardItemPerishableSpawner)?.Remains?.SetID;
            return [.. table.Select(entry => entry.itemData).Where(product => product != null && product.SetID != leftOver)];
        }

        // This query is lazy: it runs over all item sets only if one of the last two stages needs
        // it.
        var everything = boardData.GetAllItemSets().SelectMany(set => set.Items).Where(candidate => !IsHiddenSource(candidate));
        var creators = GetOwnedItems(boardData)
            .Where(owned => !IsHiddenSource(owned) && CanSpawnSameSetWithoutJelly(owned, item))
            .Distinct()
            .ToList();
        // Adds at most one fallback spawner, the first that is not yet listed and gives the set.
        // Unlike for owned items, a locked entry counts here.
        if (
            GetFallbackSpawners(item).FirstOrDefault(spawner => !creators.Contains(spawner) && CanSpawnSameSet(spawner, item)) is
            { } fallback
        )
            creators.Add(fallback);
        if (board.IsEventBoard)
            creators.AddRange([.. everything.Where(candidate => CanSpawnSameSetWithoutJelly(candidate, item)).Except(creators)]);
        // The last resort, when the earlier stages have found nothing. Locked entries count here
        // too.
        if (creators.Count == 0)
            creators.AddRange(everything.Where(candidate => IsPermanentSpawner(candidate) && CanSpawnSameSet(candidate, item)));
        return creators;
    }

    /// <summary>
    /// Compares sets only, so a spawner that gives level 1 is also a source of level 5 of the same
    /// set. Returns null if the item spawns nothing or nothing of that set.
    /// </summary>
    private static SpawnedItem? FindSpawnEntry(BoardItemData spawner, BoardItemData item) =>
        spawner.GetSpawnedItems()?.Find(entry => entry?.itemData?.SetID == item.SetID);

    private static bool CanSpawnSameSet(BoardItemData spawner, BoardItemData item) => FindSpawnEntry(spawner, item) != null;

    /// <summary>
    /// False both when there is no entry for the set and when the first such entry is locked.
    /// </summary>
    private static bool CanSpawnSameSetWithoutJelly(BoardItemData spawner, BoardItemData item) =>
        FindSpawnEntry(spawner, item) is { IsLocked: false };

    /// <summary>
    /// Archived sets are traced back to their default set first. The camera counts at any level,
    /// the vending machine only at level 2, the level from which IsUnfinishedMachine treats it as
    /// whole.
    /// </summary>
    private static bool IsPermanentSpawner(BoardItemData item) =>
        item is BoardItemTapSpawner
        || (ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID), item.Level)
            is
                (ItemSetIDs.Camera, _)
                or
                (ItemSetIDs.VendingMachine, 2);

    /// <summary>The spawners that the player builds and uses up, and so seldom owns: each is the top of its set.</summary>
    private static IEnumerable<BoardItemData> GetFallbackSpawners(BoardItemData item)
    {
        var ownSpawner = CurrentGame.ItemChains.FindLinkOfItemSet(item.SetID)?.SpawnerSetId ?? 0;
        // If the item's own chain is a later version of one of these sets, its spawner takes the
        // place of the default. With an interval of 1000, for example, spawner 3020 would replace
        // set 20. The last item of each set is taken, and OfType drops missing sets and items that
        // are not perishable spawners.
        return new[] { ItemSetIDs.Gifts, ItemSetIDs.Coffee, ItemSetIDs.SewingMachine }
            .Select(set => ownSpawner % ItemChainManager.CHAIN_SPAWNER_INTERVAL == set ? ownSpawner : set)
            .Select(set => CurrentGame.MainBoardData.FindItems(set)?.LastOrDefault())
            .OfType<BoardItemPerishableSpawner>();
    }

    /// <summary>
    /// Joins the items on the board with those in the inventory. Empty places, bubbled items and
    /// items that the given board data doesn't know are dropped.
    /// </summary>
    private IEnumerable<BoardItemData> GetOwnedItems(BoardData boardData) =>
        board
            .Items.Select(item => item.Entity)
            .Concat(board.GetInventoryEntity().InventoryItems)
            .Where(item => item is { IsBubbled: false })
            .Select(item => boardData.GetExactItemData(item.SetID, item.Level))
            .OfType<BoardItemData>();
}
