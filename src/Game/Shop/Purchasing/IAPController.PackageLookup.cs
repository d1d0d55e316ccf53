namespace RibbonRoom;

public sealed partial class IAPController
{
    public const string ProductIdSuffixFor25PercentDiscount = "_25discount_";
    public const int DailyBundleCount = 3;

    /// <summary>Returns the id of the full-price product that belongs to a discounted product.</summary>
    public static string GetFullPriceProductId(string productId) =>
        Instance?.IAPPackagesConfig.CheapNoadsPackages.GetValueOrDefault(productId)
        ?? productId.Split(ProductIdSuffixFor25PercentDiscount)[0];

    /// <summary>Returns the product ids of the offers whose popup may open automatically only once.</summary>
    public List<string> GetProductIdsWithOneTimePopup() =>
        [IAPPackagesConfig.DesignerRootPackageID, IAPPackagesConfig.StylistRootPackageID];

    /// <summary>Returns today's three daily bundles, or an empty list.</summary>
    public List<ShopTieredPackage> GetTodaysDailyBundles()
    {
        if (ShopOfferManager.GetShopEntity()?.DailyBundlesEntity is not { } record)
            return [];
        var bundles = IAPPackagesConfig
            .GetDailyBundlesOfVersion(record.CurrentTierVersion == 1 ? 1 : 2)
            .FindAll(bundle => bundle.Today.TierNo == record.CurrentActiveTier);
        return bundles.Count < DailyBundleCount ? [] : bundles[..DailyBundleCount];
    }

    public bool WasPackagePurchasedToday(int packageId, bool usesCalendarDays) =>
        CurrentGame.Player?.Meta.GetPurchasesOfTodayOrLast24Hours(usesCalendarDays).Exists(purchase => purchase.ID == packageId) == true;

    public bool IsNoAdsProduct(string productId) =>
        IAPPackagesConfig.NoAdsPackageIDs.Contains(productId)
        || IAPPackagesConfig.NoAdsPackageIDs.Contains(GetFullPriceProductId(productId))
        || FindPackage(productId)?.EndsAds == true;

    public ShopPackage? FindPackage(string productId) => IAPPackagesConfig.FindPackageByProductId(GetFullPriceProductId(productId));
}
