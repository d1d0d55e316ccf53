namespace RibbonRoom;

/// <summary>A section that sells packages for money, one tile each.</summary>
public abstract class ShopPackagesSection : ShopBaseUIPartController
{
    public string Tile = "";

    public void Initialize(IEnumerable<ShopBasePackage?> packages)
    {
        ClearShelf();
        foreach (var package in packages.OfType<ShopBasePackage>())
            Views.Create<PackageView>(Tile, Shelf).Initialize(package, ShopUIController.ClickAction);
    }
}

/// <summary>The packs of gems.</summary>
public sealed class ShopGemsController : ShopPackagesSection;

/// <summary>Freedom from ads, alone or with gems.</summary>
public sealed class ShopNoAdsController : ShopPackagesSection;

/// <summary>The starter pack, for as long as it runs.</summary>
public sealed class ShopStarterPackController : ShopPackagesSection
{
    protected override long RemainingTime => IAPController.Instance!.IAPPackageManager.GetStarterPackRemainingTime();

    protected override void UpdateTick()
    {
        if (RemainingTime < 1)
            Node.Destroy();
        else
            base.UpdateTick();
    }
}

/// <summary>The three bundles of the day.</summary>
public sealed class ShopDailyBundlesController : ShopPackagesSection, IEventReceiver<ShopEvents.DailyBundlesChanged>
{
    protected override long RemainingTime => DateUtils.GetRemainingTimeToMidnight(useUTC: true);

    public void Initialize(List<ShopTieredPackage> bundles)
    {
        LogShown(bundles);
        base.Initialize(bundles);
    }

    /// <summary>For testers, who want to know by which tier the player is served.</summary>
    internal static void LogShown(IEnumerable<ShopTieredPackage> bundles) =>
        LogManager.Log(
            "ShopEntity Daily Packages Shown: "
                + string.Concat(
                    bundles.Select(bundle =>
                        $"\ntier: {bundle.Today.TierNo} order: {bundle.Today.TierIndex + 1} version: {bundle.Version} package: {bundle.GetPlatformBasedPackageID()}"
                    )
                )
        );

    public void OnEvent(ShopEvents.DailyBundlesChanged e) => Initialize(IAPController.Instance!.GetActiveSegmentedDailyBundlePackages());
}
