namespace RibbonRoom;

/// <summary>The button in the settings that opens the inbox, with the number of mails.</summary>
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
