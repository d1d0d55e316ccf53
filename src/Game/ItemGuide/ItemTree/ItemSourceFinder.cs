/*
 * Answers what to show beside an item: its products if it has a spawn table, otherwise the
 * spawners that give items of its set. Sources are collected from the player's board and
 * inventory, then extended by one spawner the player can build and, on an event board, by the
 * defined items. Only if all that yields nothing are permanent spawners searched. Matching is by
 * item set, so the level of the spawned item does not matter.
 */
namespace RibbonRoom;

/// <summary>Finds the items that a spawner gives or, for any other item, the spawners from which it comes.</summary>
public sealed class ItemSourceFinder(BoardController board)
{
    /// <summary>
    /// Returns true for boxes and chests that can contain almost anything. The item information does not show them as an item's source.
    /// </summary>
    public static bool IsNeverShownAsSource(BoardItemData item) => item.Level <= GetMaxItemLevelNeverShownAsSource(item.SetID);

    /// <summary>
    /// Gives the highest level that is hidden as a source. For the WonderChest it is 3, so level 3
    /// is hidden and level 4 is not. The default of 0 hides no item from level 1 upwards.
    /// </summary>
    private static int GetMaxItemLevelNeverShownAsSource(int itemSetId) =>
        itemSetId switch
        {
            ItemSetIDs.WonderChest => 3,
            _ when ItemSetIDs.IsChallengeBag(itemSetId) => 2,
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
            or ItemSetIDs.EnergyBarrel => 1,
            _ when ItemSetIDs.IsParcel(itemSetId) || ItemSetIDs.IsTreasureChest(itemSetId) => 1,
            _ when ItemSetIDs.IsHamper(itemSetId) || ItemSetIDs.IsSurpriseBox(itemSetId) => 1,
            _ => 0,
        };

    /// <summary>Returns true for an incomplete sewing or vending machine, which gives no items and does not come from a spawner.</summary>
    public static bool IsUnfinishedMachineItem(BoardItemData item) =>
        ItemChainManager.GetSetIdInFirstChainVersion(item.SetID) switch
        {
            ItemSetIDs.SewingMachine => !CurrentGame.MainBoardData.IsItemAtMaxLevel(item.SetID, item.Level),
            ItemSetIDs.VendingMachine => item.Level < 2,
            _ => false,
        };

    /// <summary>
    /// Returns an empty list for an unknown item or an unfinished machine.
    /// </summary>
    public List<BoardItemData> FindSpawnedItemsOrSources(ItemInfo itemInfo)
    {
        // An item that this board does not define is looked up in the main board's data, and its
        // sources are then searched there too.
        var boardData = board.BoardData.GetItemData(itemInfo) != null ? board.BoardData : CurrentGame.MainBoardData;
        var item = boardData.GetItemData(itemInfo, skipWarning: true);
        if (item == null || IsUnfinishedMachineItem(item))
            return [];
        var spawnedItems = item.GetSpawnableItems();
        // A null table means that the item is no spawner. An empty table does not lead to the
        // source search.
        if (spawnedItems == null)
            return FindSourceSpawners(item, boardData);
        // What a used-up spawner leaves behind is not one of its products. Without remains this is
        // null, which excludes nothing.
        var remainsSetId = (item as PerishableSpawnerBoardItem)?.Remains?.SetID;
        return [.. spawnedItems.Select(spawned => spawned.Item).Where(product => product != null && product.SetID != remainsSetId)];
    }

    private List<BoardItemData> FindSourceSpawners(BoardItemData item, BoardData boardData)
    {
        // Distinct is needed because the player may own several copies of the same spawner.
        var sources = FindSourcesThatSpawnWithoutJelly(GetBoardAndInventoryItems(boardData), item).Distinct().ToList();
        // Adds at most one spawner, the first in the order of the method's list that is not yet
        // present. An entry in jelly is accepted here, unlike in the search above.
        var playerBuiltSource = GetSpawnersThatPlayerBuildsByMerging(item)
            .FirstOrDefault(spawner => !sources.Contains(spawner) && CanSpawnItemOfSameSet(spawner, item));
        if (playerBuiltSource != null)
            sources.Add(playerBuiltSource);

        // Runs only when enumerated, so the full search is skipped on a main board that already
        // has sources.
        var allDefinedItems = boardData.GetAllItemSets().SelectMany(set => set.Items);
        if (board.IsEventBoard)
            sources = [.. sources.Union(FindSourcesThatSpawnWithoutJelly(allDefinedItems, item))];
        // The fallback also accepts products in jelly, but only from permanent spawners.
        return sources.Count > 0 ? sources : FindPermanentSources(allDefinedItems, item);
    }

    private static IEnumerable<BoardItemData> FindSourcesThatSpawnWithoutJelly(IEnumerable<BoardItemData> candidates, BoardItemData item) =>
        candidates.Where(candidate => !IsNeverShownAsSource(candidate) && CanSpawnJellyFreeItemOfSameSet(candidate, item));

    private static List<BoardItemData> FindPermanentSources(IEnumerable<BoardItemData> candidates, BoardItemData item) =>
        [
            .. candidates.Where(candidate =>
                !IsNeverShownAsSource(candidate) && IsPermanentSpawner(candidate) && CanSpawnItemOfSameSet(candidate, item)
            ),
        ];

    /// <summary>
    /// Finds the first entry of the item's set at whatever level. The jelly check looks at this
    /// entry alone.
    /// </summary>
    private static SpawnableItem? FindItemInSpawnTable(BoardItemData spawner, BoardItemData item) =>
        spawner.GetSpawnableItems()?.Find(entry => entry?.Item?.SetID == item.SetID);

    private static bool CanSpawnItemOfSameSet(BoardItemData spawner, BoardItemData item) => FindItemInSpawnTable(spawner, item) != null;

    private static bool CanSpawnJellyFreeItemOfSameSet(BoardItemData spawner, BoardItemData item) =>
        FindItemInSpawnTable(spawner, item) is { IsInJelly: false };

    private static bool IsPermanentSpawner(BoardItemData item)
    {
        if (item is TapSpawnerBoardItem)
            return true;
        // Reduces the id to the first chain version, so that later versions of the camera or
        // machine match as well.
        var setId = ItemChainManager.GetSetIdInFirstChainVersion(item.SetID);
        return setId == ItemSetIDs.Camera || (setId == ItemSetIDs.VendingMachine && item.Level == 2);
    }

    /// <summary>
    /// Returns the spawners that the player builds by merging. Each is the highest level of its set, and disappears after some uses.
    /// </summary>
    private static IEnumerable<BoardItemData> GetSpawnersThatPlayerBuildsByMerging(BoardItemData item)
    {
        // If the item's chain version has its own spawner set, that set replaces the default one
        // below. The remainder finds the default: with a step of 1000, set 2045 would give 45.
        var ownSpawnerSetId = CurrentGame.ItemChains.FindChainVersionOfItemSet(item.SetID)?.SpawnerSetId ?? 0;
        var defaultSetId = ownSpawnerSetId % ItemChainManager.ItemSetIdStepPerChainVersion;
        int[] builtSpawnerSetIds = [ItemSetIDs.Gifts, ItemSetIDs.Coffee, ItemSetIDs.SewingMachine];
        return builtSpawnerSetIds
            .Select(setId => setId == defaultSetId ? ownSpawnerSetId : setId)
            .Select(setId => CurrentGame.MainBoardData.FindItems(setId)?.LastOrDefault())
            .OfType<PerishableSpawnerBoardItem>();
    }

    /// <summary>
    /// Bubbled items and empty slots do not count as owned. Items that the given board data does
    /// not define are dropped.
    /// </summary>
    private IEnumerable<BoardItemData> GetBoardAndInventoryItems(BoardData boardData) =>
        board
            .Items.Select(item => item.Entity)
            .Concat(board.SavedBoard.Inventory.InventoryItems)
            .Where(item => item is { IsBubbled: false })
            .Select(item => boardData.GetItemData(item.SetID, item.Level))
            .OfType<BoardItemData>();
}
