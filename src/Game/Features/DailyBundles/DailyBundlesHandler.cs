/*
 * Decides when the daily bundles can be seen, as a home icon and as an automatic popup. Both
 * depend on AreBundlesAvailable, and the popup also on today's session count and on whether it was
 * already opened this UTC day.
 */
namespace RibbonRoom;

/// <summary>Opens the popup of the daily bundles automatically, at most once a day.</summary>
public sealed class DailyBundlesHandler : FeatureHandlerBase, IFeatureWithIcons, IAutoPopupHandler
{
    private const int MaxSessionsWithPopupPerDay = 2;

    public DailyBundlesHandler() => ID = FeatureIDs.DailyBundles;

    public static bool AreBundlesAvailable
    {
        get
        {
            var store = IAPController.Instance;
            if (!IAPController.CanTakePayments || store == null || !store.ShopOfferManager.AreDailyBundlesActive())
                return false;
            // An incomplete set counts as unavailable, which hides the icon and holds back the
            // popup.
            return ShopOfferManager.GetTodaysDailyBundles().Count == ShopOfferManager.DailyBundleCount;
        }
    }

    public override bool IsActive => AreBundlesAvailable;

    /// <summary>
    /// If no record for today exists, the limit itself is returned, so the popup does not open.
    /// </summary>
    private static int SessionCountToday =>
        ShopOfferManager.GetShopEntity()?.DailyBundlesEntity.FindBundlesOfToday()?.SessionCount ?? MaxSessionsWithPopupPerDay;

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && AreBundlesAvailable ? "DailyBundleIcon" : null;

    public PopupRequest? GetDuePopupRequest()
    {
        if (SessionCountToday >= MaxSessionsWithPopupPerDay || !AreBundlesAvailable)
            return null;
        if (PopupManager.WasOpenedToday<DailyBundlesPopup>(useUTC: true))
            return null;
        return PopupRequest.Create<DailyBundlesPopup>(PopupPriority.Offer, popup => popup.Initialize()) with { OrderWithinPriority = 3 };
    }
}
