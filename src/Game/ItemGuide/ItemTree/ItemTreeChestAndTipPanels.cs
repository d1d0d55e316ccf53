namespace RibbonRoom;

/// <summary>A panel of the item information. Its position among the panels depends on <see cref="GetSortOrder"/>.</summary>
public abstract class ItemTreePanel : Component
{
    public abstract int GetSortOrder();
}

/// <summary>A panel with the number of items in a chest.</summary>
public sealed class ItemTreeChestContentsPanel : ItemTreePanel
{
    public Label ItemCountText = null!;

    public override int GetSortOrder() => 7;

    public void ShowItemCount(int itemCount)
    {
        string number = $"{itemCount}";
        TextTagFormatter.WrapInColorTag(ref number, Color.Parse("#E8397E"));
        ItemCountText.Text = Localizer.GetText("key_contains_items").Replace("[0]", TextTagFormatter.WrapInSizeTag(ref number, 120));
    }
}

/// <summary>A panel that explains in pictures how to get or use an item. The pictures show the tip items of the item's set.</summary>
public abstract class ItemTreeTipPanel : ItemTreePanel
{
    public List<Picture> TipImages = [];

    public virtual void ShowTipItems(BoardItemSetData itemSet)
    {
        foreach (var (index, image) in TipImages.Index())
            image.Sprite = itemSet.TipItems.ElementAtOrDefault(index)?.Image;
    }
}

/// <summary>Shows two tip items, with an arrow from the first to the second.</summary>
public sealed class NextItemTipPanel : ItemTreeTipPanel
{
    public override int GetSortOrder() => 7;
}

/// <summary>Shows two items, and the item that they create together.</summary>
public sealed class CombineItemsTipPanel : ItemTreeTipPanel
{
    public override int GetSortOrder() => 6;
}

/// <summary>Shows an item, and another item that the player gets by tapping it.</summary>
public sealed class TapItemTipPanel : ItemTreeTipPanel
{
    public Node TapHandIcon = null!;
    public Node TapText = null!;
    public Node WaitClockIcon = null!;

    public override int GetSortOrder() => 5;

    public override void ShowTipItems(BoardItemSetData itemSet)
    {
        base.ShowTipItems(itemSet);
        WaitClockIcon.Active = itemSet.SetID == ItemSetIDs.AutoSpawner;
        TapHandIcon.Active = TapText.Active = !WaitClockIcon.Active;
    }
}
