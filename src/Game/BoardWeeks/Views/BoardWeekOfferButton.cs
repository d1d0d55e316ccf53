namespace RibbonRoom;

/// <summary>The button of an event's offer. It disappears when the last package is sold or the event is over.</summary>
public class BoardWeekOfferButton
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<CanvasEvents.PurchaseSuccessPopupOpened>
{
    private const float OfferCheckIntervalSeconds = 1;

    public Button Button = null!;

    private float _secondsSinceCheck;

    private static ShopTieredPackage? AvailableOffer =>
        MasterController.Instance.MasterFeatureHandler.BoardWeekHandler.FindAvailableOffer();

    public void OnIconClick() => BoardWeekOfferPopup.TryOpen(isUserClick: true);

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        Button.Node.SetActive(AvailableOffer != null);
        if (Button.Node.Active)
            EventBusRaiser.ReportElementShown(new("offer", "boardevent_offer_icon"));
    }

    public void OnEvent(CanvasEvents.PurchaseSuccessPopupOpened e) => HideIfOfferEnded();

    protected override void UpdateEveryFrame()
    {
        _secondsSinceCheck += Time.DeltaSeconds;
        if (_secondsSinceCheck < OfferCheckIntervalSeconds)
            return;
        _secondsSinceCheck = 0;
        HideIfOfferEnded();
    }

    private void HideIfOfferEnded()
    {
        if (Button.Node.Active && AvailableOffer is null)
            Button.Node.SetActive(false);
    }
}
