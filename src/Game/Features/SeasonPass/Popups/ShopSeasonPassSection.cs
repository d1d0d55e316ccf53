/*
 * Presents the season pass as a section of the shop, with pictures and texts that OnCreate takes
 * from the current season. A click swaps the shop for the pass offer and hands over a callback
 * that opens the shop anew.
 */
namespace RibbonRoom;

/// <summary>The section for the season pass at the top of the shop.</summary>
public sealed class ShopSeasonPassSection : ShopSection
{
    public Picture PassImage = null!;
    public Picture Background = null!;
    public Label TitleText = null!;

    /// <summary>
    /// Without a season the countdown stands at 0, and a click does nothing.
    /// </summary>
    protected override long RemainingCountdownMs => CurrentGame.Season?.RemainingMs ?? 0;

    public void OnPassOfferClicked()
    {
        var season = CurrentGame.Season;
        var shop = Node.GetComponentInParents<ShopPopup>();
        // A click counts only once the shop has finished opening; before that, or outside a shop,
        // it is dropped without a word.
        if (season == null || shop is not { IsOpeningAnimationFinished: true })
            return;
        if (!IAPController.IsStoreReachable)
        {
            ShopHelper.ShowWarningAtNode(PassImage.Node, "key_no_internet");
            return;
        }
        SoundEffects.PlaySoundOfButtonPress();
        PopupManager.RemovePopupsWaitingToReopen();
        // The reason for which the shop was opened is passed on to the offer, so that a purchase
        // there keeps it.
        var openReason = string.IsNullOrEmpty(shop.PurchaseReasonForAnalytics)
            ? AnalyticsEvents.AnalyticsReasonPrefix.Shop.Text
            : shop.PurchaseReasonForAnalytics;
        shop.Close();
        SeasonPassOfferPopup.OpenOffer(season, openReason, () => ShopPopup.Open(new(IsOpenedByPlayer: false, IsReopened: true)));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (CurrentGame.Season is not { } season)
            return;
        PassImage.Sprite = season.Theme.ShopBigImage;
        Background.Sprite = season.Theme.PaidPhaseBackground;
        season.ShowSeasonTexts(Node);
        TitleText.Text = season.GetSeasonText("season_pass_season_title");
    }
}
