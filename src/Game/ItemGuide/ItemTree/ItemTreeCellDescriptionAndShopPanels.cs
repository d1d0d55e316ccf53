namespace RibbonRoom;

/// <summary>A panel with a title and several item cells.</summary>
public sealed class ItemTreeCellsPanel : ItemTreePanel
{
    public enum CellContentType
    {
        Set = 0,
        Creation = 2,
        NextLevel = 3,
    }

    public Label TitleText = null!;
    public Layout CellsLayout = null!;

    public CellContentType Content { get; private set; }

    public override int GetSortOrder() => (int)Content;

    public void Initialize(CellContentType contentType, string titleText)
    {
        Content = contentType;
        TitleText.Text = titleText;
        CellsLayout.Align = contentType == CellContentType.Set ? Align.TopLeft : Align.Top;
    }

    public ItemTreeCell AddCell(BoardItemData item)
    {
        var cell = ViewFactory.Create<ItemTreeCell>(nameof(ItemTreeCell), CellsLayout.Node);
        cell.SetItem(item);
        return cell;
    }
}

/// <summary>A panel with a text that explains how an unusual item works.</summary>
public sealed class ItemTreeDescriptionPanel : ItemTreePanel
{
    public Label DescriptionText = null!;

    public override int GetSortOrder() => 4;
}

/// <summary>A panel with a button to the shop, shown while an item of this merge chain is on sale.</summary>
public sealed class ItemTreeShopPanel : ItemTreePanel
{
    public Button ShopButton = null!;

    public override int GetSortOrder() => 1;
}
