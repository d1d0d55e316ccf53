/*
 * Registers the "board_items" report, which gives a snapshot of the board, the inventory and the
 * stored spawners. Each board or inventory row becomes a value of its own, made by the static text
 * methods below from the event's PlayerSave and BoardData. Within a row, commas separate the slots
 * and an empty slot keeps its comma, so an item's place in the text shows its place in the row.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports all items on the board and in the inventory, as short texts.</summary>
internal sealed class BoardItemsReport : AnalyticsReportGroup
{
    /// <summary>
    /// These numbers fix how many row values the report has, whatever the size of the board. On a
    /// board with fewer rows the extra values are empty texts.
    /// </summary>
    private const int BoardRows = 8,
        InventoryRows = 4,
        InventoryColumns = 8;

    public BoardItemsReport()
    {
        var report = AddReport<BoardContentsReported>("board_items")
            .SendWhenServiceIsReady()
            .AddPlayerValues("level level_balance meta_task_max coin_balance gem_balance energy_balance item_task_max meta_level")
            .AddText("event_type", e => e.Reason)
            .AddPlayerValues("is_tester");
        // Rows count from 0 in the code but from 1 in the report, so row 0 is sent as "row_1".
        foreach (int row in Enumerable.Range(0, BoardRows))
            report.AddText($"row_{row + 1}", e => GetBoardRowText(e.PlayerSave, e.BoardData, row));
        foreach (int row in Enumerable.Range(0, InventoryRows))
            report.AddText($"inventory_{row + 1}", e => GetInventoryRowText(e.PlayerSave, row));
        report.AddText("inventory_spawners", e => GetSpawnerInventoryText(e.PlayerSave)).AddSeasonPassValues();
    }

    /// <summary>
    /// Returns the items of a board row as a text such as "10_2,,12_1": each item's set and level. Empty cells and blocked items have no
    /// text.
    /// </summary>
    public static string GetBoardRowText(PlayerSave player, BoardData board, int row)
    {
        // Positions are stored column by column, so the cells of one row lie RowCount apart. With
        // 8 rows, row 2 consists of the indexes 2, 10, 18 and so on. Take stops after ColumnCount
        // cells, even if the list is longer.
        var positionsInRow = player.Positions.Where((_, index) => index % board.RowCount == row).Take(board.ColumnCount);
        return string.Join(',', positionsInRow.Select(position => GetItemTextUnlessBlocked(position.Item)));
    }

    private static string GetItemTextUnlessBlocked(ItemEntity? item)
    {
        // The pattern also fails for null, so an empty cell and a blocked item both end up as an
        // empty text, and item is not null in the next line.
        bool isFree = item is { IsJelly: false, IsBubbled: false, IsBoxed: false };
        return isFree ? $"{item.ToItemInfo().GetItemInCurrentChainVersion()}" : "";
    }

    public static string GetInventoryRowText(PlayerSave player, int row)
    {
        var items = player.Inventory?.InventoryItems;
        // The word "null" marks a missing inventory, which an empty one could not show: that gives
        // a text of commas only.
        if (items == null)
            return "null";
        // Row 0 covers the slots 0 to 7 and row 1 the slots 8 to 15.
        var slotIndexes = Enumerable.Range(row * InventoryColumns, InventoryColumns);
        // Slots past the end of the list are filled with empty texts, so a row has 8 entries and 7
        // commas. With 10 items, row 1 holds two items and six empty entries.
        return string.Join(',', slotIndexes.Select(index => index < items.Count ? $"{items[index].ToItemInfo()}" : ""));
    }

    public static string GetSpawnerInventoryText(PlayerSave player)
    {
        var spawnerItems = player.Inventory?.SpawnerItems;
        if (spawnerItems == null)
            return "null";
        // There is one entry for each archivable chain version, stored or not, in the order that
        // ItemChains returns them. That order decides which chain a position in the text belongs
        // to.
        return string.Join(',', CurrentGame.ItemChains.GetArchivableChainVersions().Select(GetSpawnerText));

        string GetSpawnerText(ItemChainVersion link)
        {
            // An entry for the chain is not enough: it can exist without an item, and then the
            // spawner counts as not stored.
            bool isStored = spawnerItems.Exists(entry => entry.LinkID == link.VersionId && entry.ItemEntity != null);
            return isStored ? $"{link.SpawnerSetId}" : "";
        }
    }
}
