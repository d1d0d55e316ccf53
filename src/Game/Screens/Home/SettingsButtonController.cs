namespace RibbonRoom;

/// <summary>The settings button of the home screen, with a badge while the player has a coupon to redeem.</summary>
public class SettingsButtonController : GameComponent, IEventReceiver<CouponEvents.CouponCountChanged>
{
    public Button SettingsButton = null!;
    public NotificationBadge NotificationBadge = null!;

    public void OnEvent(CouponEvents.CouponCountChanged e) => UpdateCouponBadge(e.CouponCount);

    protected override void OnCreate()
    {
        base.OnCreate();
        SettingsButton.Clicked += () => PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        UpdateCouponBadge(InboxService.GetMailCount());
    }

    private void UpdateCouponBadge(int couponCount)
    {
        if (couponCount < 1)
            NotificationBadge.HideBadge();
        else
            NotificationBadge.ShowHoppingBadge(showsText: false);
    }
}
