namespace RibbonRoom;

/// <summary>The gear of the home screen, with a badge while a coupon waits.</summary>
public class SettingsButtonController : BaseSubscriber, IEventReceiver<CouponEvent.InformCouponCount>
{
    public Button SettingsButton = null!;
    public NotificationBadge NotificationBadge = null!;

    public void OnEvent(CouponEvent.InformCouponCount e) => CheckNotification(e.CouponCount);

    protected override void OnCreate()
    {
        base.OnCreate();
        SettingsButton.Clicked += () => PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        CheckNotification(CouponClientService.GetActiveCouponCount());
    }

    private void CheckNotification(int couponCount)
    {
        if (couponCount < 1)
            NotificationBadge.StopNotification();
        else
            NotificationBadge.StartNotification(isText: false);
    }
}
