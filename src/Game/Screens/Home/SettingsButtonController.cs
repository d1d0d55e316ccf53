namespace VevazAzovaz.Screens;

/// <summary>The gear of the home screen, with a badge while a coupon waits.</summary>
public class SettingsButtonController : BaseSubscriber, IEventReceiver<CouponEvent.InformCouponCount>
{
    public Button SettingsButton = null!;
    public NotificationBadge NotificationBadge = null!;

    public void OnEvent(CouponEvent.InformCouponCount e)
    {
        if (e.CouponCount < 1)
            NotificationBadge.StopNotification();
        else
            NotificationBadge.StartNotification(false);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        SettingsButton.Clicked += () => PopupManager.ShowSettingsPopup(true);
    }
}
