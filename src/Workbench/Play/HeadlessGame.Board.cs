namespace Workbench;

public partial class HeadlessGame
{
    /// <summary>Puts an item on a cell, and replaces the item that was there.</summary>
    /// <param name="item">An item such as "11_2", followed by any of: jelly, boxed, bubbled, charged, full, empty, charging.</param>
    public ItemController PutItem(string item, int x, int y) =>
        item.Split(' ') is [var kind, .. var states]
            ? BoardCheats.PutItemOnCell(ItemKeyConverter.ParseItemInfo(kind), new Coordinate(x, y), states)
            : throw new ArgumentException($"'{item}' is not an item such as 11_2", nameof(item));

    public ItemController? FindItem(int x, int y) => Board.Grid.GetBoardPosition(new Coordinate(x, y))?.Item;

    public Vector2 GetCellScreenPosition(int x, int y) => Camera.WorldToScreen(Board.Grid.GetWorldPosition(new Coordinate(x, y)));
}
