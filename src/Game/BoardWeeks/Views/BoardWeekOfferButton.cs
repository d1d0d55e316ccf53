/*
 * Decides when the board is initialized whether the button is visible, and afterwards only ever
 * hides it: after a purchase popup or at the next timed check. An offer that appears later
 * therefore shows up with the next BoardInitialized event.
 */
namespace RibbonRoom;

/// <summary>The button of an event's offer. It disappears when all packages are sold or the event ends.</summary>
public class BoardWeekOfferButton
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<ScreenEvents.PurchaseSuccessPopupOpened>
{
    private const float OfferCheckIntervalSeconds = 1;

    public Button Button = null!;

    private float _secondsSinceOfferCheck;

    private static ShopTieredPackage? AvailableOffer => CurrentGame.Features!.BoardWeekHandler.FindAvailableEventOffer();

    public void OnIconClick() => BoardWeekOfferPopup.TryOpen(isOpenedByPlayer: true);

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        Button.Node.SetActive(AvailableOffer != null);
        if (Button.Node.Active)
            EventRaiser.ReportScreenElementShown(new("offer", "boardevent_offer_icon"));
    }

    public void OnEvent(ScreenEvents.PurchaseSuccessPopupOpened e) => HideIfOfferEnded();

    protected override void UpdateEveryFrame()
    {
        _secondsSinceOfferCheck += Time.DeltaSeconds;
        // Limits the offer lookup to about once a second. With frames of 0.4 seconds it runs at
        // 1.2, and the surplus 0.2 is dropped.
        if (_secondsSinceOfferCheck < OfferCheckIntervalSeconds)
            return;
        _secondsSinceOfferCheck = 0;
        HideIfOfferEnded();
    }

    private void HideIfOfferEnded()
    {
        // The active check comes first, so a hidden button costs no lookup.
        if (Button.Node.Active && AvailableOffer is null)
            Button.Node.SetActive(false);
    }
}
