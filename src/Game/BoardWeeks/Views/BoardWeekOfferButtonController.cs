/*
 * Shows the button on board initialization if the handler has an open offer, then watches for the
 * offer's end. The purchase event and a timed check both lead to HideWhenOver, which never shows
 * the button again.
 */
namespace RibbonRoom;

/// <summary>The button of an event's offer. It goes when the last pack is sold, or the event is over.</summary>
public class BoardWeekOfferButtonController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<CanvasEvent.OpenedPurchaseSuccessPopup>
{
    private const float LookSeconds = 1;

    public Button Button = null!;

    private float _secondsSinceLook;

    private static ShopTieredPackage? Offer => MasterController.Instance.MasterFeatureHandler.BoardWeekHandler.GetOpenOffer();

    public void OnIconClick() => BoardWeekOfferPopup.TryOpen(isUserClick: true);

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        Button.Node.SetActive(Offer != null);
        // Reported only if the button really became visible.
        if (Button.Node.Active)
            EventBusRaiser.ReportElementShown(new("offer", "boardevent_offer_icon"));
    }

    public void OnEvent(CanvasEvent.OpenedPurchaseSuccessPopup e) => HideWhenOver();

    protected override void UpdateTick()
    {
        // Adds the frame time and compares in one step: after 0.6 and another 0.6 seconds the sum
        // of 1.2 triggers a check.
        if ((_secondsSinceLook += Time.Delta) < LookSeconds)
            return;
        _secondsSinceLook = 0;
        HideWhenOver();
    }

    private void HideWhenOver()
    {
        // Looks up the offer only while the button is visible.
        if (Button.Node.Active && Offer is null)
            Button.Node.SetActive(false);
    }
}
