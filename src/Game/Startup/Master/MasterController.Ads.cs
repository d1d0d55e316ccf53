/*
 * When an interstitial is hidden, the board's state and then the player's ad pacing decide whether
 * the popup with the no-ads bundle may open.
 */
namespace RibbonRoom;

// Interstitials are counted, and after some of them the player is offered to be rid of them.
public sealed partial class MasterController : IEventReceiver<CanvasEvent.InterstitialHidden>
{
    public void OnEvent(CanvasEvent.InterstitialHidden e)
    {
        if (_boardEntity is not { } player || CurrentGame.ShownBoard is not { } board)
            return;
        // An offer blocked here is dropped, not postponed; the next hidden interstitial is checked
        // afresh.
        if (!PopupManager.IsAnyPopupActive() && !board.IsLevelUp && IsTimeForNoAdsOffer(player))
            OfferNoAds();
    }

    private static void OfferNoAds()
    {
        if (IAPController.TakesPayments && IAPController.GetIAPConfig().GetNoAdsBundlePackage() is { } package)
            PopupManager.Open<SpecialOfferBundlePopup>(
                popup => popup.Initialize(package, trigger: ReportEvent.TriggerPrefix.Interstitial.Value),
                byItself: true
            );
    }

    private bool IsTimeForNoAdsOffer(BoardEntity player)
    {
        if (ConfigClient.AnalyticsEntity is not { } pacing)
            return false;
        // From then on, only listed daily counts match: with 3 and 7 listed, 4 brings no offer.
        if (pacing.IsFirstInterstitialTaskDone(player.BoardTask))
            return GameConfig.DailyInterstitialTriggersForSpecialOfferPopup.Contains(player.User.DailyInterstitialCount);
        int early = pacing.GetEarlyInterstitialNoAdsTask();
        // Below 1 disables the early offer; 5 matches exactly 5 completed tasks, not 6.
        return early >= 1 && player.BoardTask.GetTotalCompletedTaskCountForAds() == early;
    }
}
