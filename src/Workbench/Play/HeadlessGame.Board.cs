namespace Workbench;

public partial class HeadlessGame
{
    /// <summary>Lays an item on a cell, in place of what was there.</summary>
    /// <param name="item">A kind such as "11_2", then any of jelly, boxed, bubbled, charged, full, empty or charging.</param>
    public ItemController PutItem(string item, int x, int y) =>
        item.Split(' ') is [var kind, .. var states]
            ? BoardCheats.PutItemOnCell(ItemKeyParser.ParseItemInfo(kind), new Coordinate(x, y), states)
            : throw new ArgumentException("No item", nameof(item));
}
