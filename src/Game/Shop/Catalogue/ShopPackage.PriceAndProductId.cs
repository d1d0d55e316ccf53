/*
 * Reads price and product IDs through Today, so overrides from the balance values apply. A blank
 * platform name stands for the platform on which the game runs.
 */
namespace RibbonRoom;

public abstract partial class ShopPackage
{
    public int GetPriceInCents() => Today.PriceCent ?? 0;

    public string GetProductId() => GetProductIdForPlatform("");

    public virtual string GetProductIdForPlatform(string platform) =>
        IsApplePlatform(platform) ? Today.IOSProductId : Today.AndroidProductId;

    /// <summary>Returns all product ids that the store may report for this package.</summary>
    public IEnumerable<string> GetAllProductIds()
    {
        if (!IsNonConsumable)
            return [GetProductId()];
        // The own ID comes from the catalogue without overrides, so a non-consumable is still
        // recognized after an override changes its ID. Without such a change both are equal, and
        // Distinct drops one.
        var (own, others) = IsApplePlatform("")
            ? (IOSProductId, Today.NonConsumableAppleIDList)
            : (AndroidProductId, Today.NonConsumableAndroidIDList);
        return new[] { GetProductId(), own }.Concat(others ?? []).Distinct();
    }

    private static bool IsApplePlatform(string platformOverride)
    {
        string platform = string.IsNullOrWhiteSpace(platformOverride) ? GeneralUtils.GetPlatformName() : platformOverride;
        return platform == GeneralUtils.IosPlatformName;
    }
}
