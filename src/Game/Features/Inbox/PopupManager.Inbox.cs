namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowInboxPopup() => ShowNow(PopupType.Inbox, OpenInbox);

    public static void EnqueueInboxPopup() => EnqueueForced(PopupType.Inbox, OpenInbox);

    public static void ShowInboxMailPopup(CouponClientModel couponClientModel) =>
        ShowNow(PopupType.InboxMail, () => Factory.Show<InboxMailPopup>(true, popup => popup.Initialize(couponClientModel)));

    private static void OpenInbox() => Factory.Show<InboxPopup>(true, popup => popup.Initialize());
}
