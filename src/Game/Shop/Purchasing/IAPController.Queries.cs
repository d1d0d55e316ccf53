namespace RibbonRoom;

// From store products to packages, and what the history and the catalogue say of them.
public sealed partial class IAPController
{
    public const string DiscountSuffix25 = "_25discount_";
    public const string LastVersionForOldShop = "2.0.5";
    public const int StarterTierForDailyBundles = 3;
    public const int DailyBundleCount = 3;

    /// <summary>The product that a discounted one stands for.</summary>
    public static string GetRealPackage(string packageID) =>
        Instance?.IAPPackagesConfig.CheapNoadsPackages.GetValueOrDefault(packageID) ?? packageID.Split(DiscountSuffix25)[0];

    /// <summary>The packages that may open by themselves only once.</summary>
    public List<string> GetLimitedAutoPopupRootPackages() =>
        [IAPPackagesConfig.DesignerRootPackageID, IAPPackagesConfig.StylistRootPackageID];

    /// <summary>Today's three bundles, or none.</summary>
    public List<ShopTieredPackage> GetActiveSegmentedDailyBundlePackages()
    {
        if (IAPPackageManager.GetShopEntity()?.DailyBundlesEntity is not { } record)
            return [];
        var bundles = IAPPackagesConfig
            .GetSegmentedDailyBundles(record.CurrentTierVersion == 1 ? 1 : 2)
            .FindAll(bundle => bundle.Today.TierNo == record.CurrentActiveTier);
        return bundles.Count < DailyBundleCount ? [] : bundles[..DailyBundleCount];
    }

    public bool IsTodayPurchased(int purchaseID, bool isTimeParallel) =>
        CurrentGame.Player?.Meta.GetTodayPurchaseItemEntities(isTimeParallel).Exists(purchase => purchase.ID == purchaseID) == true;

    public bool IsNoAdsProduct(string productId) =>
        IAPPackagesConfig.NoAdsPackageIDs.Contains(productId)
        || IAPPackagesConfig.NoAdsPackageIDs.Contains(GetRealPackage(productId))
        || FindPackage(productId)?.EndsAds == true;

    public ShopBasePackage? FindPackage(string productId) => IAPPackagesConfig.GetPackageByID(GetRealPackage(productId));
}
