namespace RibbonRoom;

/// <summary>A titled panel of item cells.</summary>
public sealed class ItemTreeCellGroup : ItemTreeGroupBase
{
    public enum Role
    {
        Set = 0,
        Creation = 2,
        NextLevel = 3,
    }

    public Label Title = null!;
    public Layout Cells = null!;

    public Role Shows { get; private set; }

    public override int GetLayoutOrder() => (int)Shows;

    public void Initialize(Role role, string title)
    {
        (Shows, Title.Text) = (role, title);
        Cells.Align = role == Role.Set ? Align.TopLeft : Align.Top;
    }

    public ItemTreeCell AddCell(BoardItemData item)
    {
        var cell = Views.Create<ItemTreeCell>(nameof(ItemTreeCell), Cells.Node);
        cell.Inject(item);
        return cell;
    }
}

/// <summary>Says in words how an unusual item works.</summary>
public sealed class ItemTreeDescriptionGroup : ItemTreeGroupBase
{
    public Label DescriptionText = null!;

    public override int GetLayoutOrder() => 4;
}

/// <summary>Leads to the shop while something of the chain is on sale.</summary>
public sealed class ItemTreeSeeInButton : ItemTreeGroupBase
{
    public Button Button = null!;

    public override int GetLayoutOrder() => 1;
}
