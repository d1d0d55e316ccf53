namespace RibbonRoom;

// Opens offers automatically: the starter pack, and the special offers that are available for a limited time. Each special offer opens at
// most once.
public sealed partial class ShopOfferManager : IPopupHandler
{
    public PopupRequest? GetDuePopupRequest()
    {
        if (IsStarterPackDue)
        {
            return PopupRequest.Create<StarterPackPopup>(PopupPriority.Offer, InitializeStarterPackPopup) with { OrderWithinPriority = -1 };
        }
        var offer = FindDueSpecialOffer();
        return offer is null ? null : PopupRequest.Create<PackageOfferPopup>(PopupPriority.Offer, popup => popup.Initialize(offer));
    }

    private bool IsStarterPackDue =>
        GetShopEntity()?.StarterPackEntity is { StarterPackDisabled: false } starterPack
        && !PopupManager.WasOpenedToday<StarterPackPopup>()
        && starterPack.IsAutoPopupDue()
        && IsStarterPackActive();

    private static void InitializeStarterPackPopup(StarterPackPopup popup)
    {
        GetShopEntity()!.StarterPackEntity.MarkAutoPopupAsShown();
        popup.Initialize();
    }

    /// <summary>Returns the special offer that should open now. At most one opens per day.</summary>
    private static ShopBasePackage? FindDueSpecialOffer()
    {
        if (!IAPController.CanTakePayments || CurrentGame.Player is not { } player || PopupManager.WasOpenedToday<PackageOfferPopup>())
            return null;
        foreach (var root in Catalogue.GetStylistAndDesignerPackages())
        {
            if (root.OfferStart < 1 || player.Meta.IsPackageOfferBlocked(root) || player.User.Level < root.LevelCondition)
                continue;
            var offer = FindVariantForPlayer(root, player.Meta);
            if (offer is null || IsDisabledByBalanceConfig(offer))
                continue;
            if (CanOpenAutomatically(offer, player.Meta) && offer.IsOfferActiveNow())
                return offer;
        }
        return null;
    }

    /// <summary>
    /// Returns the variant of an offer that matches the player's earlier purchases, or null if the offer has no variant for this player.
    /// </summary>
    private static ShopBasePackage? FindVariantForPlayer(ShopBasePackage root, MetaEntity meta)
    {
        if (!meta.HasAnyPurchase())
            return root.IsPurchaserPackage ? null : root;
        var variant = root.PurchaserPackage != null ? root.FindNextVariantForPayer(meta) : root;
        if (variant is null)
            return null;
        var nextVariant = variant.FindNextVariantForPayer(meta);
        if (nextVariant is null && variant.IsPurchaserPackage)
            nextVariant = variant.RootPackage?.FindNextVariantForPayer(meta);
        return nextVariant ?? variant;
    }

    private static bool IsDisabledByBalanceConfig(ShopBasePackage offer) =>
        !ShopBalanceConfig.DesignerAndStylistActive
        && (Catalogue.IsStylistOrDesignerPackage(offer) || Catalogue.IsStylistOrDesignerPackage(offer.RootPackage));

    private static bool CanOpenAutomatically(ShopBasePackage offer, MetaEntity meta) =>
        offer is not EnergyPopupOfferPackage
        && !meta.IsPackageOfferBlocked(offer)
        && SDKController.Instance?.AnalyticsSaveData?.CanPackagePopupOpenAutomatically(offer) != false;
}
