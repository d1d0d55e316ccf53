using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>A picture of the whole board and the bag, in short texts.</summary>
internal sealed class BoardItemsReport : ReportTable
{
    private const int BoardRows = 8,
        InventoryRows = 4,
        InventoryColumns = 8;

    public BoardItemsReport()
    {
        var report = AddReport<BoardItemsListed>("board_items")
            .WaitForService()
            .SetPlayer(e => e.BoardEntity)
            .AddPlayerValues("level level_balance meta_task_max coin_balance gem_balance energy_balance item_task_max meta_level")
            .AddText("event_type", e => e.Reason)
            .AddPlayerValues("is_tester");
        foreach (int row in Enumerable.Range(0, BoardRows))
            report.AddText($"row_{row + 1}", e => GetBoardRowData(e.BoardEntity, e.BoardData, row));
        foreach (int row in Enumerable.Range(0, InventoryRows))
            report.AddText($"inventory_{row + 1}", e => GetInventoryData(e.BoardEntity, row));
        report.AddText("inventory_spawners", e => GetSpawnerInventoryData(e.BoardEntity)).AddSeasonValues();
    }

    /// <summary>The free items of a row, such as "10_2,,12_1".</summary>
    public static string GetBoardRowData(BoardEntity player, BoardData board, int row) =>
        string.Join(
            ',',
            player
                .Positions.Where((_, index) => index % board.RowCount == row)
                .Take(board.ColumnCount)
                .Select(position =>
                    position.Item is { IsJelly: false, IsBubbled: false, IsBoxed: false } item
                        ? $"{item.ToItemInfo().GetActiveItemInfo()}"
                        : ""
                )
        );

    public static string GetInventoryData(BoardEntity player, int row) =>
        player.Inventory?.InventoryItems is not { } items
            ? "null"
            : string.Join(
                ',',
                Enumerable
                    .Range(row * InventoryColumns, InventoryColumns)
                    .Select(place => place < items.Count ? $"{items[place].ToItemInfo()}" : "")
            );

    public static string GetSpawnerInventoryData(BoardEntity player) =>
        player.Inventory?.SpawnerItems is not { } shelf
            ? "null"
            : string.Join(
                ',',
                CurrentGame
                    .ItemChains.GetArchivableLinks()
                    .Select(link =>
                        shelf.Exists(entry => entry.LinkID == link.LinkID && entry.ItemEntity != null) ? $"{link.SpawnerSetId}" : ""
                    )
            );
}
