/*
 * Initialize reads today's bundles, logs them as shown and hands them to the views. The popup
 * closes itself when the bundles change, so it does not go on showing old ones.
 */
namespace RibbonRoom;

/// <summary>Shows the three daily bundles until new ones replace them at midnight UTC.</summary>
public sealed class DailyBundlesPopup : BasePopup, IEventReceiver<ShopEvents.DailyBundlesChanged>
{
    public List<ShopPackageView> BundleViews = [];
    public FeatureCountdownView Countdown = null!;

    public override string GetNameForAnalytics() => "segmented_daily_offer";

    public override bool ClosesAfterPurchase() => true;

    public void Initialize()
    {
        var packages = ShopOfferManager.GetTodaysDailyBundles();
        ShopDailyBundlesSection.LogShownBundles(packages);
        // Zip stops at the shorter list, so with three views and two packages the third view is
        // not initialized.
        foreach (var (view, package) in BundleViews.Zip(packages))
            view.Initialize(package);
    }

    public void OnEvent(ShopEvents.DailyBundlesChanged e) => Close();

    protected override void UpdateEveryFrame() => Countdown.UpdateCountdownText(DateUtils.GetMillisecondsToMidnight(useUTC: true));
}
