namespace RibbonRoom;

// What comes by itself: the starter pack, and the timed offers, each at most once.
public sealed partial class ShopOfferManager : IPopupHandler
{
    public PopupRequest? GetDuePopup() =>
        IsStarterPackDue
            ? PopupRequest.Create<StarterPackPopup>(PopupPriority.Offer, InitializeStarterPackPopup) with
            {
                OrderWithinPriority = -1,
            }
        : FindDueSpecialOffer() is { } offer ? PopupRequest.Create<PackageOfferPopup>(PopupPriority.Offer, popup => popup.Initialize(offer))
        : null;

    private bool IsStarterPackDue =>
        GetShopEntity()?.StarterPackEntity is { StarterPackDisabled: false } record
        && !PopupManager.WasOpenedToday<StarterPackPopup>()
        && record.IsAutoPopupDue()
        && IsStarterPackActive();

    private static void InitializeStarterPackPopup(StarterPackPopup popup)
    {
        GetShopEntity()!.StarterPackEntity.SaveAutoPopupShown();
        popup.Initialize();
    }

    /// <summary>At most one a day.</summary>
    private static ShopBasePackage? FindDueSpecialOffer()
    {
        if (
            !IAPController.CanTakePayments
            || CurrentGame.Player is not { Meta: var meta } player
            || PopupManager.WasOpenedToday<PackageOfferPopup>()
        )
            return null;
        foreach (var root in Catalogue.GetSpecialPopupOffers())
        {
            if (root.OfferStart < 1 || meta.IsSpecialOfferBlocked(root) || player.User.Level < root.LevelCondition)
                continue;
            if (
                FindVariantForPlayer(root, meta) is { } offer
                && !IsDisabledByBalance(offer)
                && CanOpenAutomatically(offer, meta)
                && offer.IsOfferActiveNow()
            )
                return offer;
        }
        return null;
    }

    private static ShopBasePackage? FindVariantForPlayer(ShopBasePackage root, MetaEntity meta)
    {
        if (!meta.HasAnyPurchase())
            return root.IsPurchaserPackage ? null : root;
        var variant = root.PurchaserPackage != null ? root.FindVariantForPayer(meta) : root;
        return variant?.FindVariantForPayer(meta)
            ?? (variant is { IsPurchaserPackage: true } ? variant.RootPackage?.FindVariantForPayer(meta) : null)
            ?? variant;
    }

    private static bool IsDisabledByBalance(ShopBasePackage offer) =>
        !Balance.DesignerAndStylistActive
        && (Catalogue.IsStylistOrDesignerPackage(offer) || Catalogue.IsStylistOrDesignerPackage(offer.RootPackage));

    private static bool CanOpenAutomatically(ShopBasePackage offer, MetaEntity meta) =>
        offer is not EnergyPopupOfferPackage
        && !meta.IsSpecialOfferBlocked(offer)
        && SDKController.Instance?.AnalyticsEntity?.CanShowAsAutoPopup(offer) != false;
}
