namespace RibbonRoom;

/// <summary>A card that shows one of a pick box's items from near, over the choice.</summary>
public sealed class PickBoxItemPopup : BasePopup
{
    public Picture ItemImage = null!;
    public Label ItemNameText = null!;

    public void Initialize(BoardItemData itemData)
    {
        ItemImage.Sprite = itemData.Image;
        ItemNameText.Text = Localizer.Instance.GetItemName(itemData);
        TitleText!.Text = Localizer.Instance.GetItemSetName(itemData);
    }

    public override string GetReportedName() => "pick_box_info";
}
