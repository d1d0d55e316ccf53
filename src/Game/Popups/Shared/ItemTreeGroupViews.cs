namespace RibbonRoom;

/// <summary>A panel of the item information; the panels are stacked by their order.</summary>
public abstract class ItemTreeGroupBase : Component
{
    public abstract int GetLayoutOrder();
}

/// <summary>Tells how many items a chest holds.</summary>
public sealed class ItemTreeChestGroupView : ItemTreeGroupBase
{
    public Label NumberOfItemsText = null!;

    public override int GetLayoutOrder() => 7;

    public void SetText(int count)
    {
        string number = $"{count}";
        TextUtils.SetColor(ref number, Color.Parse("#E8397E"));
        NumberOfItemsText.Text = Localizer.Text("key_contains_items").Replace("[0]", TextUtils.SetRelativeFontSize(ref number, 120));
    }
}

/// <summary>A tip told in the pictures of a set's tip items.</summary>
public abstract class ItemTreeTipGroupView : ItemTreeGroupBase
{
    public List<Picture> TipImages = [];

    public virtual void SetImages(BoardItemSetData setData)
    {
        foreach (var (index, image) in TipImages.Index())
            image.Sprite = setData.TipItems.ElementAtOrDefault(index)?.Image;
    }
}

/// <summary>One item leads to another.</summary>
public sealed class ItemTreeShortTipGroupView : ItemTreeTipGroupView
{
    public override int GetLayoutOrder() => 7;
}

/// <summary>Two items together give a third.</summary>
public sealed class ItemTreeSplitTipLayoutGroupView : ItemTreeTipGroupView
{
    public override int GetLayoutOrder() => 6;
}

/// <summary>An item gives another when it is tapped, or when its time has come.</summary>
public sealed class ItemTreeTapTipLayoutGroupView : ItemTreeTipGroupView
{
    public Node Item1Hand = null!;
    public Node Item1TapText = null!;
    public Node Item1Clock = null!;

    public override int GetLayoutOrder() => 5;

    public override void SetImages(BoardItemSetData setData)
    {
        base.SetImages(setData);
        Item1Clock.Active = setData.SetID == ItemSetIDs.TimedSource;
        Item1Hand.Active = Item1TapText.Active = !Item1Clock.Active;
    }
}
