namespace VevazAzovaz.Shop;

// The timed offers that open by themselves, each at most once.
public sealed partial class IAPPackageManager
{
    public void TryQueueSpecialOffers()
    {
        if (!IAPController.TakesPayments || Live.Player is not { Meta: var meta } player)
            return;
        // One that ended while it waited would keep the others out for as long as the game runs.
        PopupManager.RemoveRequest(PopupType.SpecialOffer);
        foreach (var root in Catalogue.GetSpecialPopupOffers())
        {
            if (root.OfferStart < 1 || meta.PreventSpecialOffer(root) || player.User.Level < root.LevelCondition)
                continue;
            if (ChooseVariant(root, meta) is { } offer && !DisableDesignerAndStylist(offer) && SafeToShowAsAutoPopup(offer, meta))
                PopupManager.EnqueueSpecialOffer(offer);
        }
    }

    private static ShopBaseSpecialOffer? ChooseVariant(ShopBaseSpecialOffer root, MetaEntity meta)
    {
        if (!meta.IsPayer())
            return root.IsPurchaserPackage ? null : root;
        var variant = root.PurchaserPackage is ShopBaseSpecialOffer ? root.GetPurchaserPackage(meta) : root;
        if (variant is not ShopBaseSpecialOffer candidate)
            return null;
        return candidate.GetPurchaserPackage(meta) as ShopBaseSpecialOffer
            ?? (candidate.IsPurchaserPackage ? candidate.RootPackage?.GetPurchaserPackage(meta) as ShopBaseSpecialOffer : null)
            ?? candidate;
    }

    private static bool DisableDesignerAndStylist(ShopBaseSpecialOffer offer) =>
        !Balance.DesignerAndStylistActive && (Catalogue.IsStylistOrDesigner(offer) || Catalogue.IsStylistOrDesigner(offer.RootPackage));

    private static bool SafeToShowAsAutoPopup(ShopBaseSpecialOffer offer, MetaEntity meta) =>
        offer is not EnergyPopupOfferPackage
        && !meta.PreventSpecialOffer(offer)
        && !PopupManager.HasPopupRequest(PopupType.SpecialOffer)
        && SDKController.Instance?.AnalyticsEntity?.SafeToShowAsAutoPopup(offer) != false;
}
