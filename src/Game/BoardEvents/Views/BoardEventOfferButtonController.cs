/*
 * Shows or hides the offer button by asking the event handler for an open offer when the board is
 * initialized and after a purchase.
 */
namespace VevazAzovaz.BoardEvents;

/// <summary>The button of an event's offer. It goes when the last pack is sold.</summary>
public class BoardEventOfferButtonController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<CanvasEvent.OpenedPurchaseSuccessPopup>
{
    public Button Button = null!;

    private static ShopTieredPackage? Offer => MasterController.Instance.MasterFeatureHandler.BoardEventHandler.GetOpenOffer();

    public void OnIconClick() => PopupManager.ShowBoardEventOfferPopup(true);

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        Button.Node.SetActive(Offer != null);
        if (Button.Node.Active)
            EventBusRaiser.FirebaseElementShown(new("offer", "boardevent_offer_icon"));
    }

    public void OnEvent(CanvasEvent.OpenedPurchaseSuccessPopup e)
    {
        // The offer is looked up again here, so a purchase that leaves it open keeps the button.
        // This step only hides; showing happens in InitializeBoard.
        if (Offer is null)
            Button.Node.SetActive(false);
    }
}
