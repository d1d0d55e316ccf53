/*
 * Initialize loads the active bundles, logs them as shown and fills the views in list order. A
 * DailyBundlesChanged event closes the popup instead of refilling it.
 */
namespace RibbonRoom;

/// <summary>The day's three bundles. At midnight, UTC, it makes room for the next.</summary>
public sealed class SegmentedDailyOfferPopup : BasePopup, IEventReceiver<ShopEvents.DailyBundlesChanged>
{
    public List<PackageView> BundleViews = [];
    public CountdownBackgroundController Clock = null!;

    public override string GetName() => "segmented_daily_offer";

    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    public void Initialize()
    {
        var packages = IAPController.Instance!.GetActiveSegmentedDailyBundlePackages();
        ShopDailyBundlesController.LogShown(packages);
        // Packages and views are paired by position, and whichever list is longer has its surplus
        // left out.
        foreach (var (view, package) in BundleViews.Zip(packages))
            view.Initialize(package);
    }

    public void OnEvent(ShopEvents.DailyBundlesChanged e) => Close();

    protected override void UpdateTick() => Clock.SetCountdown(DateUtils.GetRemainingTimeToMidnight(useUTC: true));
}
