/*
 * Turns lists of packages into purchase cards whose clicks go to ShopPagesController.BuyPackage.
 * The sections differ mainly in their lifetime: the starter pack removes itself when its time is
 * up, the daily bundles count down to midnight UTC and refill on their event, and the others show
 * no countdown.
 */
namespace RibbonRoom;

/// <summary>A shop section that sells packages for money.</summary>
public abstract class ShopPackagesSection : ShopSection
{
    public string PackageViewName = "";

    /// <summary>
    /// Can be called again, as the old cards are removed first. OfType drops nulls, so a caller may
    /// pass lookups that found nothing: one package and one null give one card.
    /// </summary>
    public void Initialize(IEnumerable<ShopPackage?> packages)
    {
        RemoveOfferCards();
        foreach (var package in packages.OfType<ShopPackage>())
            ViewFactory.Create<ShopPackageView>(PackageViewName, CardsParent).Initialize(package, ShopPagesController.BuyPackage);
    }
}

public sealed class ShopGemsSection : ShopPackagesSection;

/// <summary>The packages that remove ads, with or without gems.</summary>
public sealed class ShopNoAdsSection : ShopPackagesSection;

public sealed class ShopStarterPackSection : ShopPackagesSection
{
    protected override long RemainingCountdownMs => IAPController.Instance!.ShopOfferManager.UpdateAndGetStarterPackRemainingMs();

    protected override void UpdateEveryFrame()
    {
        // Zero already ends the offer. The pages controller still lists the section afterwards,
        // and skips it by its IsAlive check.
        if (RemainingCountdownMs < 1)
            Node.Destroy();
        else
            base.UpdateEveryFrame();
    }
}

public sealed class ShopDailyBundlesSection : ShopPackagesSection, IEventReceiver<ShopEvents.DailyBundlesChanged>
{
    protected override long RemainingCountdownMs => DateUtils.GetMillisecondsToMidnight(useUTC: true);

    public void Initialize(List<ShopTieredPackage> bundles)
    {
        // Logged on the first fill and on each refill by the event. The call below needs base,
        // because a plain Initialize(bundles) would pick this overload again and recurse without
        // end.
        LogShownBundles(bundles);
        base.Initialize(bundles);
    }

    /// <summary>
    /// TierIndex counts from zero, so index 0 is logged as order 1.
    /// </summary>
    internal static void LogShownBundles(IEnumerable<ShopTieredPackage> bundles) =>
        LogManager.Log(
            "ShopEntity Daily Packages Shown: "
                + string.Concat(
                    bundles.Select(bundle =>
                        $"\ntier: {bundle.Today.TierNo} order: {bundle.Today.TierIndex + 1} version: {bundle.Version} package: {bundle.GetProductId()}"
                    )
                )
        );

    public void OnEvent(ShopEvents.DailyBundlesChanged e) => Initialize(ShopOfferManager.GetTodaysDailyBundles());
}
