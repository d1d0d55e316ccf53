namespace RibbonRoom;

/// <summary>A panel of the item information; the panels are stacked by their order.</summary>
public abstract class ItemTreePanel : Component
{
    public abstract int GetPanelOrder();
}

/// <summary>Tells how many items a chest holds.</summary>
public sealed class ItemTreeChestContentsPanel : ItemTreePanel
{
    public Label ItemCountText = null!;

    public override int GetPanelOrder() => 7;

    public void ShowItemCount(int itemCount)
    {
        string number = $"{itemCount}";
        TextUtils.WrapInColorTag(ref number, Color.Parse("#E8397E"));
        ItemCountText.Text = Localizer.GetText("key_contains_items").Replace("[0]", TextUtils.WrapInSizeTag(ref number, 120));
    }
}

/// <summary>A tip told in the pictures of a set's tip items.</summary>
public abstract class ItemTreeTipPanel : ItemTreePanel
{
    public List<Picture> TipImages = [];

    public virtual void ShowTipItems(BoardItemSetData itemSet)
    {
        foreach (var (index, image) in TipImages.Index())
            image.Sprite = itemSet.TipItems.ElementAtOrDefault(index)?.Image;
    }
}

/// <summary>One item leads to another.</summary>
public sealed class ItemTreeNextItemTipPanel : ItemTreeTipPanel
{
    public override int GetPanelOrder() => 7;
}

/// <summary>Two items together give a third.</summary>
public sealed class ItemTreeCombineTipPanel : ItemTreeTipPanel
{
    public override int GetPanelOrder() => 6;
}

/// <summary>An item gives another when it is tapped, or when its time has come.</summary>
public sealed class ItemTreeTapTipPanel : ItemTreeTipPanel
{
    public Node TapHandIcon = null!;
    public Node TapText = null!;
    public Node WaitClockIcon = null!;

    public override int GetPanelOrder() => 5;

    public override void ShowTipItems(BoardItemSetData itemSet)
    {
        base.ShowTipItems(itemSet);
        WaitClockIcon.Active = itemSet.SetID == ItemSetIDs.TimedSpawner;
        TapHandIcon.Active = TapText.Active = !WaitClockIcon.Active;
    }
}
