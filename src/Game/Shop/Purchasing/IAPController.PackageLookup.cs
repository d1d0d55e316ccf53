namespace RibbonRoom;

// From store products to packages, and what the history and the catalogue say of them.
public sealed partial class IAPController
{
    public const string Discount25Suffix = "_25discount_";
    public const string LastVersionForOldShop = "2.0.5";
    public const int DefaultDailyBundleTier = 3;
    public const int DailyBundleCount = 3;

    /// <summary>The product that a discounted one stands for.</summary>
    public static string GetFullPriceProductId(string productId) =>
        Instance?.IAPPackagesConfig.CheapNoadsPackages.GetValueOrDefault(productId) ?? productId.Split(Discount25Suffix)[0];

    /// <summary>The packages that may open by themselves only once.</summary>
    public List<string> GetOneTimePopupProductIds() => [IAPPackagesConfig.DesignerRootPackageID, IAPPackagesConfig.StylistRootPackageID];

    /// <summary>Today's three bundles, or none.</summary>
    public List<ShopTieredPackage> GetActiveSegmentedDailyBundlePackages()
    {
        if (ShopOfferManager.GetShopEntity()?.DailyBundlesEntity is not { } record)
            return [];
        var bundles = IAPPackagesConfig
            .GetSegmentedDailyBundles(record.CurrentTierVersion == 1 ? 1 : 2)
            .FindAll(bundle => bundle.Today.TierNo == record.CurrentActiveTier);
        return bundles.Count < DailyBundleCount ? [] : bundles[..DailyBundleCount];
    }

    public bool IsPurchasedToday(int packageId, bool usesParallelTime) =>
        CurrentGame.Player?.Meta.GetTodaysPurchases(usesParallelTime).Exists(purchase => purchase.ID == packageId) == true;

    public bool IsNoAdsProduct(string productId) =>
        IAPPackagesConfig.NoAdsPackageIDs.Contains(productId)
        || IAPPackagesConfig.NoAdsPackageIDs.Contains(GetFullPriceProductId(productId))
        || FindPackage(productId)?.EndsAds == true;

    public ShopBasePackage? FindPackage(string productId) => IAPPackagesConfig.FindPackageByProductId(GetFullPriceProductId(productId));
}
