/*
 * Decides, when an interstitial closes, whether the package offer opens. The player and the shown
 * board must exist, no popup may be active, and the task or ad counts must match before the
 * payment and package checks follow.
 */
namespace RibbonRoom;

/// <summary>After certain interstitial ads, offers the player the package that removes ads.</summary>
public sealed class NoAdsOfferAfterInterstitial(GameConfig gameConfig) : IEventReceiver<ScreenEvents.InterstitialAdClosed>
{
    public void OnEvent(ScreenEvents.InterstitialAdClosed e)
    {
        if (CurrentGame.Player is not { } player || CurrentGame.ShownBoard is not { } board)
            return;
        if (!PopupManager.IsAnyPopupActive() && !board.Session.HasLastRewardCompletedLevel && ShouldOfferNoAds(player))
            OpenNoAdsOffer();
    }

    private static void OpenNoAdsOffer()
    {
        if (!IAPController.CanTakePayments)
            return;
        var package = NoAdsHomeIcon.FindNoAdsBundleForPlayer();
        if (package == null)
            return;
        PopupManager.Open<PackageOfferPopup>(
            popup => popup.Initialize(package, purchaseReasonForAnalytics: AnalyticsEvents.AnalyticsReasonPrefix.Interstitial.Text),
            isAutomatic: true
        );
    }

    private bool ShouldOfferNoAds(PlayerSave player)
    {
        if (Installation.SavedData is not { } analytics)
            return false;
        // Once this holds, only the configured daily ad counts decide, and the early offer below
        // no longer applies.
        if (analytics.AreTasksForFirstInterstitialDone(player.BoardTask))
            return gameConfig.DailyInterstitialTriggersForSpecialOfferPopup.Contains(player.User.DailyInterstitialCount);
        var earlyOfferTaskCount = analytics.GetTaskCountBeforeNoAdsOffer();
        // The count must match exactly: with 5, the offer can come at 5 completed tasks but not at
        // 6. Values below 1 turn it off.
        return earlyOfferTaskCount >= 1 && player.BoardTask.GetCompletedTaskCountForAdRules() == earlyOfferTaskCount;
    }
}
