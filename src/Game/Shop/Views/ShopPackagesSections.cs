namespace RibbonRoom;

/// <summary>A section that sells packages for money, one tile each.</summary>
public abstract class ShopPackagesSection : ShopSection
{
    public string PackageViewName = "";

    public void Initialize(IEnumerable<ShopBasePackage?> packages)
    {
        RemoveCards();
        foreach (var package in packages.OfType<ShopBasePackage>())
            Views.Create<PackageView>(PackageViewName, Shelf).Initialize(package, ShopUIController.BuyPackage);
    }
}

/// <summary>The packs of gems.</summary>
public sealed class ShopGemsSection : ShopPackagesSection;

/// <summary>Freedom from ads, alone or with gems.</summary>
public sealed class ShopNoAdsSection : ShopPackagesSection;

/// <summary>The starter pack, for as long as it runs.</summary>
public sealed class ShopStarterPackSection : ShopPackagesSection
{
    protected override long RemainingMs => IAPController.Instance!.ShopOfferManager.UpdateStarterPackRemainingMs();

    protected override void UpdateTick()
    {
        if (RemainingMs < 1)
            Node.Destroy();
        else
            base.UpdateTick();
    }
}

/// <summary>The three bundles of the day.</summary>
public sealed class ShopDailyBundlesSection : ShopPackagesSection, IEventReceiver<ShopEvents.DailyBundlesChanged>
{
    protected override long RemainingMs => DateUtils.GetMillisecondsToMidnight(useUTC: true);

    public void Initialize(List<ShopTieredPackage> bundles)
    {
        LogShownBundles(bundles);
        base.Initialize(bundles);
    }

    /// <summary>For testers, who want to know by which tier the player is served.</summary>
    internal static void LogShownBundles(IEnumerable<ShopTieredPackage> bundles) =>
        LogManager.Log(
            "ShopEntity Daily Packages Shown: "
                + string.Concat(
                    bundles.Select(bundle =>
                        $"\ntier: {bundle.Today.TierNo} order: {bundle.Today.TierIndex + 1} version: {bundle.Version} package: {bundle.GetProductId()}"
                    )
                )
        );

    public void OnEvent(ShopEvents.DailyBundlesChanged e) => Initialize(IAPController.Instance!.GetActiveSegmentedDailyBundlePackages());
}
