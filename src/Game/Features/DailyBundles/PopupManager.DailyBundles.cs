namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void EnqueueSegmentedDailyBundlePopup() =>
        EnqueueAuto(PopupType.SegmentedDailyBundle, () => OpenDailyBundles(false), () => DailyBundlesHandler.AreOnOffer);

    public static void ShowSegmentedDailyBundlePopup(bool isUserClick) =>
        ShowNow(PopupType.SegmentedDailyBundle, () => OpenDailyBundles(isUserClick), () => DailyBundlesHandler.AreOnOffer);

    private static void OpenDailyBundles(bool isUserClick) =>
        Factory.Show<SegmentedDailyOfferPopup>(isUserClick, popup =>
            popup.Initialize(IAPController.Instance!.GetActiveSegmentedDailyBundlePackages())
        );
}
