namespace RibbonRoom;

/// <summary>A panel with a title and a number of item cells.</summary>
public sealed class ItemTreeCellPanel : ItemTreePanel
{
    public enum PanelContent
    {
        Set = 0,
        Creation = 2,
        NextLevel = 3,
    }

    public Label TitleText = null!;
    public Layout Cells = null!;

    public PanelContent Content { get; private set; }

    public override int GetPanelOrder() => (int)Content;

    public void Initialize(PanelContent content, string title)
    {
        Content = content;
        TitleText.Text = title;
        Cells.Align = content == PanelContent.Set ? Align.TopLeft : Align.Top;
    }

    public ItemTreeCell AddCell(BoardItemData item)
    {
        var cell = ViewFactory.Create<ItemTreeCell>(nameof(ItemTreeCell), Cells.Node);
        cell.SetItem(item);
        return cell;
    }
}

/// <summary>A panel with a text that explains how an unusual item works.</summary>
public sealed class ItemTreeDescriptionPanel : ItemTreePanel
{
    public Label DescriptionText = null!;

    public override int GetPanelOrder() => 4;
}

/// <summary>A panel with a button to the shop, shown while an item of the chain is on sale.</summary>
public sealed class ItemTreeShopPanel : ItemTreePanel
{
    public Button ShopButton = null!;

    public override int GetPanelOrder() => 1;
}
