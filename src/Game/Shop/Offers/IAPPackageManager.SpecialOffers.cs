/*
 * Proposes one popup at a time: the starter pack if it is due, otherwise the first special offer
 * that passes all tests, otherwise none. FindSpecialOffer filters the root packages, lets
 * ChooseVariant swap in the version that suits the player, and tests that version again.
 */
namespace RibbonRoom;

// What comes by itself: the starter pack, and the timed offers, each at most once.
public sealed partial class IAPPackageManager : IPopupHandler
{
    public PopupRequest? GetPopup() =>
        IsStarterPackDue ? PopupRequest.For<StarterPackPopup>(PopupPriority.Offer, IntroduceStarterPack) with { Order = -1 }
        : FindSpecialOffer() is { } offer ? PopupRequest.For<SpecialOfferBundlePopup>(PopupPriority.Offer, popup => popup.Initialize(offer))
        : null;

    /// <summary>
    /// StarterPackActive can end the pack for good when its time is up, and it is reached only if
    /// the tests before it pass.
    /// </summary>
    private bool IsStarterPackDue =>
        GetShopEntity()?.StarterPackEntity is { StarterPackDisabled: false } record
        && !PopupManager.IsSeenToday<StarterPackPopup>()
        && record.IsReadyToEnqueue()
        && StarterPackActive();

    private static void IntroduceStarterPack(StarterPackPopup popup)
    {
        // Done in the popup's callback, so that merely building a request does not move the
        // interval on.
        GetShopEntity()!.StarterPackEntity.ProgressStarterPackInterval();
        popup.Initialize();
    }

    /// <summary>At most one a day.</summary>
    private static ShopBasePackage? FindSpecialOffer()
    {
        if (
            !IAPController.TakesPayments
            || CurrentGame.Player is not { Meta: var meta } player
            || PopupManager.IsSeenToday<SpecialOfferBundlePopup>()
        )
            return null;
        foreach (var root in Catalogue.GetSpecialPopupOffers())
        {
            if (root.OfferStart < 1 || meta.PreventSpecialOffer(root) || player.User.Level < root.LevelCondition)
                continue;
            // A root that fails here does not end the search; the next one gets its turn.
            if (
                ChooseVariant(root, meta) is { } offer
                && !DisableDesignerAndStylist(offer)
                && SafeToShowAsAutoPopup(offer, meta)
                && offer.IsSpecialOfferTimeValid()
            )
                return offer;
        }
        return null;
    }

    /// <summary>
    /// Players who have not paid get the root, unless it is meant for purchasers. For payers a null
    /// means that the root has a purchaser version but none was found for them, and the root is
    /// skipped.
    /// </summary>
    private static ShopBasePackage? ChooseVariant(ShopBasePackage root, MetaEntity meta)
    {
        if (!meta.IsPayer())
            return root.IsPurchaserPackage ? null : root;
        var variant = root.PurchaserPackage != null ? root.GetPurchaserPackage(meta) : root;
        // Looks for a further purchaser version of the variant, then for one from the variant's
        // root, and otherwise keeps the variant.
        return variant?.GetPurchaserPackage(meta)
            ?? (variant is { IsPurchaserPackage: true } ? variant.RootPackage?.GetPurchaserPackage(meta) : null)
            ?? variant;
    }

    private static bool DisableDesignerAndStylist(ShopBasePackage offer) =>
        !Balance.DesignerAndStylistActive && (Catalogue.IsStylistOrDesigner(offer) || Catalogue.IsStylistOrDesigner(offer.RootPackage));

    /// <summary>
    /// If the SDK controller or its analytics record is missing, the last test counts as passed.
    /// </summary>
    private static bool SafeToShowAsAutoPopup(ShopBasePackage offer, MetaEntity meta) =>
        offer is not EnergyPopupOfferPackage
        && !meta.PreventSpecialOffer(offer)
        && SDKController.Instance?.AnalyticsEntity?.SafeToShowAsAutoPopup(offer) != false;
}
