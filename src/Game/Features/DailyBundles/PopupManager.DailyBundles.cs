/*
 * Offers two ways to the daily bundle popup, one queued and one immediate, both with the same
 * AreOnOffer condition. They meet in the factory, which reads the active packages inside the
 * popup's setup callback. The queued way reports no user click.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void EnqueueSegmentedDailyBundlePopup() =>
        EnqueueAuto(
            PopupType.SegmentedDailyBundle,
            () => Factory.ShowSegmentedDailyBundlePopup(false),
            () => DailyBundlesHandler.AreOnOffer
        );

    public static void ShowSegmentedDailyBundlePopup(bool isUserClick) =>
        ShowNow(
            PopupType.SegmentedDailyBundle,
            () => Factory.ShowSegmentedDailyBundlePopup(isUserClick),
            () => DailyBundlesHandler.AreOnOffer
        );
}

public sealed partial class PopupFactory
{
    public void ShowSegmentedDailyBundlePopup(bool isUserClick) =>
        Show<SegmentedDailyOfferPopup>(isUserClick, popup =>
            popup.Initialize(IAPController.Instance!.GetActiveSegmentedDailyBundlePackages())
        );
}
