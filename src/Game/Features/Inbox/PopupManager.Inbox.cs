/*
 * Shows the popup of one mail at once, through ShowNow.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowInboxMailPopup(CouponClientModel couponClientModel) =>
        ShowNow(() => Factory.Show<InboxMailPopup>(true, popup => popup.Initialize(couponClientModel)));
}
