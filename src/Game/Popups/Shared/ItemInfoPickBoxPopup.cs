namespace RibbonRoom;

/// <summary>A card that shows one of a pick box's items from near, over the choice.</summary>
public sealed class ItemInfoPickBoxPopup : BasePopup
{
    public Picture ItemImage = null!;
    public Label ItemName = null!;

    public void Initialize(BoardItemData itemData)
    {
        ItemImage.Sprite = itemData.Image;
        ItemName.Text = Localizer.Instance.GetLocalizedBoardItemSting(itemData);
        TitleText!.Text = Localizer.Instance.GetLocalizedBoardItemSetSting(itemData);
    }

    public override string GetName() => "pick_box_info";
}
