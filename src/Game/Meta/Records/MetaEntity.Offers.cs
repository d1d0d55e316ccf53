/*
 * Derives from the purchase history which special offers are closed to the player and at which
 * tier the daily bundles begin.
 */
namespace RibbonRoom;

// What the purchase history means for the shop's offers.
public partial class MetaEntity
{
    public bool HasBought(ShopBasePackage? package) => PurchasedItemEntities?.Exists(purchase => purchase.ID == package?.ID) == true;

    /// <summary>Customers of the old shop begin the daily bundles at a tier that fits their last purchase there.</summary>
    public int GetStarterTierForShop()
    {
        bool isOldInstall =
            SDKController.Instance?.AnalyticsEntity != null
            && GeneralUtils.CompareAppVersions(ConfigClient.GetInstallVersionOfBoardEntity(), IAPController.LastVersionForOldShop) <= 0;
        int price = isOldInstall ? GetLatestPurchasedItemBeforeVersion_2_0_6()?.PriceCent ?? 0 : 0;
        // The limits are exclusive: 799 cents adds 0, 800 adds 1, 1300 adds 2 and 2500 adds 3.
        // Without an old purchase the price counts as 0.
        return IAPController.StarterTierForDailyBundles
            + price switch
            {
                < 800 => 0,
                < 1300 => 1,
                < 2500 => 2,
                _ => 3,
            };
    }

    public bool PreventSpecialOffer(ShopBasePackage package)
    {
        if (!package.IsSpecialOfferTimeValid())
            return true;
        // Such packages depend on their time window alone, which is why it is checked first.
        if (package.ExcludeFromPurchaserLogic)
            return false;
        var root = package.RootPackage ?? package;
        // With tiers, a purchase blocks the offer only for the current cycle. Without them, any
        // earlier purchase of the package or its relatives blocks it.
        return root.PurchaserTierPackages.Count > 0
            ? root.GetPurchaserPackage(this) is null || IsTieredPackagePurchasedThisCycle(root)
            : HasBought(root) || HasBought(root.PurchaserPackage) || HasBought(root.RootPackage);
    }

    /// <summary>
    /// Buying the root or any of its tiers counts. A purchase exactly at the start or end does not,
    /// and a root without a start time or tiers gives false.
    /// </summary>
    public bool IsTieredPackagePurchasedThisCycle(ShopBasePackage rootPackage)
    {
        var (start, end) = rootPackage.GetStartEndTime(DateUtils.CurrentMillisecond());
        return rootPackage is { OfferStart: > 0, PurchaserTierPackages.Count: > 0 }
            && PurchasedItemEntities?.Exists(purchase =>
                purchase.PurchaseTime > start
                && purchase.PurchaseTime < end
                && (purchase.ID == rootPackage.ID || rootPackage.PurchaserTierPackages.Exists(tier => tier?.ID == purchase.ID))
            ) == true;
    }
}
