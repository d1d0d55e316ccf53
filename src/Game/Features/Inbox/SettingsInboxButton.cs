namespace RibbonRoom;

/// <summary>The way from the settings to the player's post, with the number of letters.</summary>
public sealed class SettingsInboxButton : GameComponent, IEventReceiver<CouponEvents.CouponCountChanged>
{
    public NotificationBadge NotificationBadge = null!;

    public void OnInboxButtonClicked()
    {
        PopupManager.Close<SettingsPopup>();
        PopupManager.Open<InboxPopup>(popup => popup.Initialize());
    }

    public void OnEvent(CouponEvents.CouponCountChanged e) => NotificationBadge.ShowCount(e.CouponCount);

    protected override void OnCreate()
    {
        base.OnCreate();
        NotificationBadge.ShowCount(InboxService.GetMailCount());
    }
}
