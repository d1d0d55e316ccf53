/*
 * Connects the shop to the prize wheel: a granted purchase becomes a paid golden spin in the
 * player's save, and the popup uses the product check to know when to start the wheel.
 */
namespace RibbonRoom;

/// <summary>The shop package that contains the golden spin.</summary>
public sealed class ShopPrizeWheelPackage : ShopPackage
{
    private const string GoldenSpinProductId = "daily_spin3_1.99";

    /// <summary>
    /// An ID with other text around the product name also matches.
    /// </summary>
    public static bool IsGoldenSpinProduct(string productId) => productId.Contains(GoldenSpinProductId);

    public override string GetPurchaseReasonForAnalytics(PurchaseClick click, string boardPrefix) =>
        PrizeWheelHandler.RewardReasonForAnalytics;

    /// <summary>
    /// The payment time is kept so that a spin used on a later day does not count against that day.
    /// </summary>
    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        PrizeWheelHandler.AddPurchasedGoldenSpin(pendingPurchase.Time);
}

public sealed partial class IAPPackagesConfig
{
    public ShopPrizeWheelPackage? GetPrizeWheelPackage() => Packages.OfType<ShopPrizeWheelPackage>().FirstOrDefault();
}
