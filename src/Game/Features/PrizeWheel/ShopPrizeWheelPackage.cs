namespace RibbonRoom;

/// <summary>The shop package that contains the golden spin.</summary>
public sealed class ShopPrizeWheelPackage : ShopPackage
{
    public override string GetPurchaseReasonForAnalytics(PurchaseClick click, string boardPrefix) =>
        PrizeWheelHandler.RewardReasonForAnalytics;

    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        PrizeWheelHandler.AddPurchasedGoldenSpin(pendingPurchase.Time);
}

public sealed partial class IAPController
{
    private const string PrizeWheelProductId = "daily_spin3_1.99";

    public static bool IsPrizeWheelPackage(string packageID) => packageID.Contains(PrizeWheelProductId);

    public bool WasPrizeWheelSpinPurchasedToday() =>
        IAPPackagesConfig.GetPrizeWheelPackage() is { } package && WasPackagePurchasedToday(package.ID, usesCalendarDays: true);
}

public sealed partial class IAPPackagesConfig
{
    public ShopPrizeWheelPackage? GetPrizeWheelPackage() => Packages.OfType<ShopPrizeWheelPackage>().FirstOrDefault();
}
