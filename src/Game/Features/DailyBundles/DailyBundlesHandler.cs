namespace RibbonRoom;

/// <summary>Shows the day's bundles at the first visit of a day.</summary>
public sealed class DailyBundlesHandler : FeatureHandlerBase, IFeatureIconHandler, IPopupHandler
{
    private const int SessionLimitForPopup = 2;

    public DailyBundlesHandler() => ID = FeatureIDs.DailyBundles;

    public static bool AreBundlesAvailable =>
        IAPController.CanTakePayments
        && IAPController.Instance is { } store
        && store.ShopOfferManager.AreDailyBundlesActive()
        && store.GetActiveSegmentedDailyBundlePackages().Count == IAPController.DailyBundleCount;

    public override bool IsActive => AreBundlesAvailable;

    private static int SessionCountToday =>
        ShopOfferManager.GetShopEntity()?.DailyBundlesEntity.FindTodaysRecord()?.SessionCount ?? SessionLimitForPopup;

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && AreBundlesAvailable ? "DailyBundleIcon" : null;

    public PopupRequest? GetDuePopup() =>
        SessionCountToday < SessionLimitForPopup && AreBundlesAvailable && !PopupManager.WasOpenedToday<DailyBundlesPopup>(useUTC: true)
            ? PopupRequest.Create<DailyBundlesPopup>(PopupPriority.Offer, popup => popup.Initialize()) with
            {
                OrderWithinPriority = 1,
            }
            : null;
}
