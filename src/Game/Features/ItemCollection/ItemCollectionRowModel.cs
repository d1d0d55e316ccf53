namespace RibbonRoom;

/// <summary>A row of the collection, with one item set. There are templates for four, eight, twelve and sixteen stickers.</summary>
public sealed class ItemCollectionRowModel : RecyclingListRowModel
{
    public const int ColumnCount = 4;
    private const int MaxItemRowsPerSet = 4;

    public ItemCollectionRowModel(BoardItemSetData set)
    {
        ItemSet = set;
        int neededRows = (set.Items.Count + ColumnCount - 1) / ColumnCount;
        // The templates are sorted by their number of sticker rows, the largest first.
        TemplateIndex = MaxItemRowsPerSet - Math.Clamp(neededRows, 1, MaxItemRowsPerSet);
    }

    public BoardItemSetData ItemSet { get; }
}
