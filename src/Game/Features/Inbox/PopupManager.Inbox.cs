namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowInboxPopup() => ShowNow(PopupType.Inbox, Factory.ShowInboxPopup);

    public static void EnqueueInboxPopup() => EnqueueForced(PopupType.Inbox, Factory.ShowInboxPopup);

    public static void ShowInboxMailPopup(CouponClientModel couponClientModel) =>
        ShowNow(PopupType.InboxMail, () => Factory.Show<InboxMailPopup>(true, popup => popup.Initialize(couponClientModel)));
}

public sealed partial class PopupFactory
{
    public void ShowInboxPopup() => Show<InboxPopup>(true, popup => popup.Initialize());
}
