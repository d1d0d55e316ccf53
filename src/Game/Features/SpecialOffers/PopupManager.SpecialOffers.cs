/*
 * Builds and queues the popup requests for special and feature offers. The entry points differ in
 * opening type, in trigger and in what they do about a request that already waits, but all get
 * theirs from Request. A request keeps the offer's ID rather than the offer, and the factory looks
 * that ID up when the popup is due.
 */
namespace VevazAzovaz.Popups;

// A queued offer is asked for again as it opens: by then its time may be up.
public static partial class PopupManager
{
    public static void EnqueueSpecialAddressableOfferPopup(SpecialOffer offer)
    {
        // One request of this type waits at a time, whichever offer it is for; another offer has
        // to be queued again later.
        if (HasPopupRequest(PopupType.SpecialAddressableOffer))
            return;
        LogManager.Log($"Special Offer Activated and Added to Auto Popups: Offer ID {offer.Config.OfferID}");
        Enqueue(Request(offer, PopupOpeningType.AutoPopup, SpecialOfferTrigger.AutoPopup));
    }

    /// <summary>After a purchase, to hand over the gift.</summary>
    public static void EnqueueSpecialAddressableOfferPopupTriggered(SpecialOffer offer)
    {
        // What already waits for this offer is dropped first, so that the triggered request takes
        // its place instead of joining it.
        RemoveSpecialOfferLocationPopupRequests(offer.Config.OfferID);
        var request = Request(offer, PopupOpeningType.ForceTrigger, SpecialOfferTrigger.None);
        request.ComesByItself = false;
        Enqueue(request);
    }

    /// <summary>When the event's popup has made way.</summary>
    public static void EnqueueFeatureAddressableOfferPopup(SpecialOffer offer, SpecialOfferTrigger trigger)
    {
        if (!HasPopupRequest(PopupType.FeatureAddressableOffer))
            Enqueue(Request(offer, PopupOpeningType.Triggered, trigger));
    }

    public static void ShowSpecialAddressableOfferPopup(SpecialOffer offer, SpecialOfferTrigger trigger) =>
        ShowInstant(Request(offer, PopupOpeningType.Click, trigger));

    private static QueuedRequest Request(SpecialOffer offer, PopupOpeningType opening, SpecialOfferTrigger trigger)
    {
        string id = offer.Config.OfferID;
        var request = PopupRequestFactory.CreateInstantPopupRequest(
            offer.Config.IsSpecial ? PopupType.SpecialAddressableOffer : PopupType.FeatureAddressableOffer,
            opening,
            () => Factory.ShowSpecialAddressableOfferPopup(id, trigger),
            () => AddressableSpecialOfferHandler.Current?.FindByID(id) != null
        );
        // The sale that leads to a gift ends before its own popup has gone.
        request.CanBeOpenedAction = () => !IsPopupActive<AddressableOfferPopup>();
        request.PriorityData = PopupRequestHelper.GetDefaultPriorityData(request.RequestedPopupType);
        // The feature ID set here is the offer's own ID, the same value by which the triggered
        // popup removes earlier requests.
        request.OriginLocation = LocationHandler.Get().AddLocationSelf<SpecialOfferLocation>().SetFeatureID(id);
        return request;
    }
}

public sealed partial class PopupFactory
{
    public void ShowSpecialAddressableOfferPopup(string offerID, SpecialOfferTrigger trigger)
    {
        // An offer that is no longer found shows nothing and raises no error.
        if (AddressableSpecialOfferHandler.Current?.FindByID(offerID) is { } offer)
        {
            // None, the trigger of the popup after a purchase, is treated like AutoPopup here;
            // other triggers pass true.
            Show<AddressableOfferPopup>(
                trigger is not (SpecialOfferTrigger.AutoPopup or SpecialOfferTrigger.None),
                popup => popup.Initialize(offer, trigger),
                template: offer.Config.GetPopupTemplate()
            );
        }
    }
}
