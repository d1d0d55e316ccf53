/*
 * Checks the saved purchases to decide which offers are closed to the player and where the price
 * tiers of daily bundles begin. A variant is judged through its root package, so buying one
 * variant can block the others. Offers with price tiers are blocked by a purchase within the
 * current offer period, the rest by a purchase made at any time. A missing history counts as no
 * purchases.
 */
namespace RibbonRoom;

// Determines the player's shop offers from the purchase history.
public partial class MetaEntity
{
    public bool HasPurchasedPackage(ShopPackage? package) => PurchasedItemEntities?.Exists(purchase => purchase.ID == package?.ID) == true;

    /// <summary>
    /// Returns the lowest price tier of the daily bundles for this player. It may depend on the last purchase in the old shop.
    /// </summary>
    public int GetLowestPriceTierOfDailyBundles()
    {
        bool isOldInstall =
            AdsAndAnalyticsController.Instance?.AnalyticsSaveData != null
            && GeneralUtils.CompareAppVersions(Installation.GetInstallVersion(), IAPController.LastVersionWithOldShop) <= 0;
        int lastOldShopPurchaseCents = isOldInstall ? FindLatestPurchaseWithoutAppVersion()?.PriceCent ?? 0 : 0;
        // Each limit belongs to the higher step: 799 cents adds 0 tiers, 800 adds 1, 1300 adds 2
        // and 2500 adds 3. Without a matching old purchase the amount is 0, which adds nothing.
        int extraTiers = lastOldShopPurchaseCents switch
        {
            < 800 => 0,
            < 1300 => 1,
            < 2500 => 2,
            _ => 3,
        };
        return IAPController.DefaultDailyBundlePriceTier + extraTiers;
    }

    public bool IsPackageOfferUnavailable(ShopPackage package)
    {
        if (!package.IsOfferActiveNow())
            return true;
        // Comes after the activity check, so an excluded package ignores earlier purchases but
        // must still be active.
        if (package.ExcludeFromPurchaserLogic)
            return false;
        var root = package.RootPackage ?? package;
        if (root.PurchaserTierPackages.Count > 0)
            return root.FindNextOfferVariantForPayingPlayer(this) is null || WasAnyPriceTierPurchasedInOfferPeriod(root);
        return HasPurchasedPackage(root) || HasPurchasedPackage(root.PurchaserPackage) || HasPurchasedPackage(root.RootPackage);
    }

    public bool WasAnyPriceTierPurchasedInOfferPeriod(ShopPackage rootPackage)
    {
        if (rootPackage is not { OfferStart: > 0, PurchaserTierPackages.Count: > 0 })
            return false;
        var (start, end) = rootPackage.GetOfferPeriod(DateUtils.GetCurrentUnixMilliseconds());
        // Both limits are exclusive: a purchase at exactly start or end does not count.
        var purchasesInPeriod = PurchasedItemEntities?.FindAll(purchase => purchase.PurchaseTime > start && purchase.PurchaseTime < end)
            ?? [];
        return purchasesInPeriod.Exists(purchase =>
            purchase.ID == rootPackage.ID || rootPackage.PurchaserTierPackages.Exists(tier => tier?.ID == purchase.ID)
        );
    }
}
