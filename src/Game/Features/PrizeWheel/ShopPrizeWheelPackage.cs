namespace RibbonRoom;

/// <summary>The golden spin. It is owed until the wheel is stopped.</summary>
public sealed class ShopPrizeWheelPackage : ShopBasePackage
{
    public override string DescribeTrigger(PurchaseClick click, string board) => PrizeWheelHandler.Trigger;

    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid) => PrizeWheelHandler.OweGolden(slip.Time);
}

public sealed partial class IAPController
{
    private const string PrizeWheelProduct = "daily_spin3_1.99";

    public static bool IsPrizeWheelPackage(string packageID) => packageID.Contains(PrizeWheelProduct);

    public bool IsPrizeWheelPurchasedToday() =>
        IAPPackagesConfig.GetPrizeWheelPackage() is { } package && IsTodayPurchased(package.ID, isTimeParallel: true);
}

public sealed partial class IAPPackagesConfig
{
    public ShopPrizeWheelPackage? GetPrizeWheelPackage() => Packages.OfType<ShopPrizeWheelPackage>().FirstOrDefault();
}
