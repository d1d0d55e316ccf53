namespace RibbonRoom;

/// <summary>The letters that still hold a gift.</summary>
public sealed class InboxPopup : BasePopup
{
    public Node LayoutParentRect = null!;
    public Node EmptyText = null!;

    public override string GetName() => "inbox";

    public void Initialize()
    {
        var mails = CouponClientService.GetCouponClientModelList();
        EmptyText.SetActive(mails.Count == 0);
        foreach (var mail in mails)
            Views.Create<InboxMailHolderController>("InboxMailHolder", LayoutParentRect).Initialize(mail, OnInboxMailClicked);
        Detail = $"{mails.Count}";
    }

    public override void ClosePopupClick()
    {
        Close();
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
    }

    private void OnInboxMailClicked(CouponClientModel mail)
    {
        mail.SetMailOpened();
        Close();
        PopupManager.Open<InboxMailPopup>(popup => popup.Initialize(mail));
    }
}
