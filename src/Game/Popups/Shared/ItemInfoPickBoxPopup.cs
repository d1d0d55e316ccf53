namespace VevazAzovaz.Popups;

/// <summary>The small card that tells what a pick box is.</summary>
public sealed class ItemInfoPickBoxPopup : BasePopup
{
    public Picture ItemImage = null!;
    public Label ItemName = null!;

    private bool _preventLatestPopup;

    public void Initialize(BoardItemData itemData, bool topPopup)
    {
        ItemImage.Sprite = itemData.Image;
        ItemName.Text = Localizer.Instance.GetLocalizedBoardItemSetSting(itemData);
        if (topPopup) SortingLayerManager.SetObjectSortingData(Node, SortingLayer.Default, 100);
    }

    public void ArrangeFromLocation(LocationHandler? locationHandler) =>
        _preventLatestPopup = locationHandler?.IsFrom<ShopLocation>() ?? _preventLatestPopup;

    public override string GetName() => "pick_box_info";

    public override void ClosePopupClick()
    {
        PopupManager.DismissPopupPreventAutoPopup(this);
        if (!_preventLatestPopup) PopupManager.InvokeForceTriggerPopups();
    }
}
