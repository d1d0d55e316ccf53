namespace RibbonRoom;

/// <summary>Shows the day's bundles at the first visit of a day.</summary>
public sealed class DailyBundlesHandler : FeatureHandlerBase, IFeatureIconHandler, IPopupHandler
{
    private const int VisitsWithoutPopup = 2;

    public DailyBundlesHandler() => ID = FeatureIDs.DailyBundles;

    public static bool AreOnOffer =>
        IAPController.TakesPayments
        && IAPController.Instance is { } store
        && store.IAPPackageManager.DailyBundlesActive()
        && store.GetActiveSegmentedDailyBundlePackages().Count == IAPController.DailyBundleCount;

    public override bool IsActive => AreOnOffer;

    private static int VisitsToday => IAPPackageManager.GetShopEntity()?.DailyBundlesEntity.FindToday()?.SessionCount ?? VisitsWithoutPopup;

    public string? GetIconView(FeatureIconPosition place) => place == FeatureIconPosition.HomeRight && AreOnOffer ? "DailyBundleIcon" : null;

    public PopupRequest? GetPopup() =>
        VisitsToday < VisitsWithoutPopup && AreOnOffer && !PopupManager.IsSeenToday<SegmentedDailyOfferPopup>(useUTC: true)
            ? PopupRequest.For<SegmentedDailyOfferPopup>(PopupPriority.Offer, popup => popup.Initialize()) with
            {
                Order = 1,
            }
            : null;
}
