namespace RibbonRoom;

/// <summary>One item set as a row of the album. Its template has room for four, eight, twelve or sixteen stickers.</summary>
public sealed class ItemCollectionRowModel : BaseRecycleScrollModel
{
    public const int ColumnCount = 4;
    private const int MaxRows = 4;

    public ItemCollectionRowModel(BoardItemSetData set)
    {
        ItemSet = set;
        int neededRows = (set.Items.Count + ColumnCount - 1) / ColumnCount;
        // The first template has the most rows.
        TemplateIndex = MaxRows - Math.Clamp(neededRows, 1, MaxRows);
    }

    public BoardItemSetData ItemSet { get; }
}
