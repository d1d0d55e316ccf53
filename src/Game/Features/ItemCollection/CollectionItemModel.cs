namespace RibbonRoom;

/// <summary>One item set as a row of the album. Its template has room for four, eight, twelve or sixteen stickers.</summary>
public sealed class CollectionItemModel : BaseRecycleScrollModel
{
    public const int Columns = 4;
    private const int MostRows = 4;

    public CollectionItemModel(BoardItemSetData set) =>
        (Set, UIModelObjectIndex) = (set, MostRows - Math.Clamp((set.Items.Count + Columns - 1) / Columns, 1, MostRows));

    public BoardItemSetData Set { get; }
}
