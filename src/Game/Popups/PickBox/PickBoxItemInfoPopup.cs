namespace RibbonRoom;

/// <summary>Shows one item of a pick box in a larger size, above the selection.</summary>
public sealed class PickBoxItemInfoPopup : BasePopup
{
    public Picture ItemImage = null!;
    public Label ItemNameText = null!;

    public void Initialize(BoardItemData itemData)
    {
        ItemImage.Sprite = itemData.Image;
        ItemNameText.Text = Localizer.Instance.GetItemName(itemData);
        TitleText!.Text = Localizer.Instance.GetItemSetName(itemData);
    }

    public override string GetNameForAnalytics() => "pick_box_info";
}
