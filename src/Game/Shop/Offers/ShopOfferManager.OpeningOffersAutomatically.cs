/*
 * Picks at most one popup request at a time, with the starter pack ahead of special offers.
 * Special offers are searched in catalogue order, and the first root whose variant for this player
 * passes the checks wins. Creating a request records nothing: an offer is marked as shown when its
 * popup is initialized, so a request that never opens does not use up its chance.
 */
namespace RibbonRoom;

// Opens the starter pack and the special offers automatically. Each special offer opens at most once.
public sealed partial class ShopOfferManager : IAutoPopupHandler
{
    public PopupRequest? GetDuePopupRequest()
    {
        if (IsStarterPackPopupDue)
        {
            return PopupRequest.Create<StarterPackPopup>(PopupPriority.Offer, InitializeStarterPackPopup) with { OrderWithinPriority = -1 };
        }
        var offer = FindDueSpecialOffer();
        return offer is null ? null : PopupRequest.Create<PackageOfferPopup>(PopupPriority.Offer, popup => popup.Initialize(offer));
    }

    private bool IsStarterPackPopupDue =>
        GetShopEntity()?.StarterPackEntity is { StarterPackDisabled: false } starterPack
        && !PopupManager.WasOpenedToday<StarterPackPopup>()
        && starterPack.IsAutoPopupDue(StarterPackConfig)
        && IsStarterPackActive();

    private static void InitializeStarterPackPopup(StarterPackPopup popup)
    {
        // Relies on the shop entity that IsStarterPackPopupDue found before the request was made.
        GetShopEntity()!.StarterPackEntity.MarkAutoPopupAsShown();
        popup.Initialize();
    }

    /// <summary>Returns the special offer that should open now. At most one opens per day.</summary>
    private static ShopPackage? FindDueSpecialOffer()
    {
        if (!IAPController.CanTakePayments || CurrentGame.Player is not { } player || PopupManager.WasOpenedToday<PackageOfferPopup>())
            return null;
        foreach (var root in Catalogue.GetStylistAndDesignerPackages())
        {
            // An OfferStart of 0 means no timed period, so such packages are skipped here.
            if (root.OfferStart < 1 || player.Meta.IsPackageOfferUnavailable(root) || player.User.Level < root.LevelCondition)
                continue;
            var offer = player.Meta.FindOfferForPlayer(root);
            if (offer is null || IsOfferDisabledByConfig(offer))
                continue;
            // The root passed the availability check above, but the variant chosen for the player
            // can be a different package and needs its own.
            if (CanOfferOpenAutomatically(offer, player.Meta) && offer.IsOfferActiveNow())
                return offer;
        }
        return null;
    }

    /// <summary>
    /// A variant may be missing from the catalogue's list while its root is in it, so both are
    /// tested.
    /// </summary>
    private static bool IsOfferDisabledByConfig(ShopPackage offer) =>
        !ShopPackagesConfig.DesignerAndStylistActive
        && (Catalogue.IsStylistOrDesignerPackage(offer) || Catalogue.IsStylistOrDesignerPackage(offer.RootPackage));

    /// <summary>
    /// Comparing with false lets the offer open when there is no saved data to consult.
    /// </summary>
    private static bool CanOfferOpenAutomatically(ShopPackage offer, MetaEntity meta) =>
        offer is not EnergyPopupOfferPackage
        && !meta.IsPackageOfferUnavailable(offer)
        && Installation.SavedData?.CanPackagePopupOpenAutomatically(offer) != false;
}
