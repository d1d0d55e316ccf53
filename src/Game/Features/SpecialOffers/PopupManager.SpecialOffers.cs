namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>Asks again for the offer as it opens: by then its time may be up.</summary>
    public static void EnqueueSpecialAddressableOfferPopup()
    {
        if (!HasPopupRequest(PopupType.SpecialAddressableOffer))
            EnqueueAuto(PopupType.SpecialAddressableOffer, () => OpenSpecialAddressableOffer(true), IsSpecialOfferOpen);
    }

    /// <summary>After a purchase, to hand over the gift.</summary>
    public static void EnqueueSpecialAddressableOfferPopupTriggered()
    {
        RemoveRequest(PopupType.SpecialAddressableOffer);
        EnqueueForced(PopupType.SpecialAddressableOffer, () => OpenSpecialAddressableOffer(false), IsSpecialOfferOpen);
    }

    public static void ShowSpecialAddressableOfferPopup() =>
        ShowNow(PopupType.SpecialAddressableOffer, () => OpenSpecialAddressableOffer(false), IsSpecialOfferOpen);

    private static bool IsSpecialOfferOpen() =>
        AddressableSpecialOfferHandler.Current is { IsActive: true } && !IsPopupActive<AddressableOfferPopup>();

    private static void OpenSpecialAddressableOffer(bool isAutomatic)
    {
        if (AddressableSpecialOfferHandler.Current?.ActiveOffer is var (offer, record))
        {
            Factory.Show<AddressableOfferPopup>(
                !isAutomatic,
                popup => popup.Initialize(offer, record, isAutomatic),
                template: offer.AddressableLabel + "Popup"
            );
        }
    }
}
