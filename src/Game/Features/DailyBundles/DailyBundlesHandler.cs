namespace VevazAzovaz.TimedFeatures;

/// <summary>Shows the day's bundles at the first visit of a day.</summary>
public sealed class DailyBundlesHandler : FeatureHandlerBase, IFeatureIconHandler
{
    private const int VisitsWithoutPopup = 2;
    private const float LookSeconds = 0.5f;

    private float _secondsSinceLook = LookSeconds;

    public DailyBundlesHandler() => ID = FeatureIDs.DailyBundles;

    public static bool AreOnOffer =>
        IAPController.TakesPayments
        && IAPController.Instance is { } store
        && store.IAPPackageManager.DailyBundlesActive()
        && store.GetActiveSegmentedDailyBundlePackages().Count == IAPController.DailyBundleCount;

    public override bool IsActive => AreOnOffer;

    private static int VisitsToday => IAPPackageManager.GetShopEntity()?.DailyBundlesEntity.FindToday()?.SessionCount ?? VisitsWithoutPopup;

    public override void Initialize()
    {
        IsInitialized = true;
        ActivateProcessing();
    }

    public override void Process()
    {
        if ((_secondsSinceLook += Time.Delta) < LookSeconds)
            return;
        _secondsSinceLook = 0;
        if (
            !PopupManager.IsSeenToday<SegmentedDailyOfferPopup>(useUTC: true)
            && !PopupManager.HasPopupRequest(PopupType.SegmentedDailyBundle)
            && VisitsToday < VisitsWithoutPopup
            && AreOnOffer
        )
        {
            PopupManager.EnqueueSegmentedDailyBundlePopup();
        }
    }

    public string? GetIconView(IconPlace place) => place == IconPlace.HomeRight && AreOnOffer ? "DailyBundleIcon" : null;
}
