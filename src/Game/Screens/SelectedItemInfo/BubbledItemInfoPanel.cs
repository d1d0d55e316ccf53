/*
 * Chooses between ad and gem buttons for a bubbled item and keeps its countdown up to date.
 * ShowForItem remembers the item, and the update methods read its bubble from then on. A free
 * tutorial bubble gets no ad button, and moves the tutorial on instead of starting the countdown.
 */
namespace RibbonRoom;

/// <summary>Offers to free the selected item from its bubble, for gems or an ad, before the bubble's time runs out.</summary>
public class BubbledItemInfoPanel : SelectedItemPanelBase
{
    public WatchAdButton PopWithAdButton = null!;
    public GemPriceButton PopWithGemsButton = null!;
    public SelectedItemCountdown Countdown = null!;

    private ItemController? _bubbledItem;

    public override void ShowForItem(ItemController item)
    {
        _bubbledItem = item;
        var board = item.Board;
        var offer = board.BoardData.FindBubblePopOffer(item.ToItemInfo());
        var isTutorial = board.Tutorial.IsNextBubbleFree;
        ShowBubblePopButtons(board, offer, canOfferAd: !isTutorial);
        // Both buttons are already hidden by now, and without an offer there is no price to show.
        if (offer == null)
            return;
        PopWithGemsButton.ShowGemPrice(board.Purchases.GetBubblePopPrice(offer));
        if (isTutorial)
            ContinueBubbleTutorial();
        else
            UpdateBubbleCountdown();
    }

    private void ShowBubblePopButtons(BoardController board, BubblesConfig.BubbleItemConfig? offer, bool canOfferAd)
    {
        var offersAd = canOfferAd && offer is { Rewarded: true } && CanPopWithAd(board.PlayerSave);
        PopWithAdButton.SetVisible(offersAd);
        var canOfferBoth = board.BoardData.BubblesConfig.AllowGemSkipWithRewarded;
        // Gems are offered if there is no ad, or if the config allows both. An offer with an
        // available ad and AllowGemSkipWithRewarded false shows the ad button alone.
        var offersGems = offer != null && (!offersAd || canOfferBoth);
        PopWithGemsButton.SetVisible(offersGems);
    }

    private static void ContinueBubbleTutorial()
    {
        Tutorials.NotifyOfStepActionDone(TutorialStepId.Bubble);
        // The next step is requested only once the first has really ended, and not if it has been
        // postponed.
        if (!Tutorials.IsStepPending(TutorialStepId.Bubble) && !Tutorials.IsStepPostponed(TutorialStepId.PopBubble))
            Tutorials.RequestStep(TutorialStepId.PopBubble);
    }

    private static bool CanPopWithAd(PlayerSave player)
    {
        var ads = CurrentGame.Balance.RewardedAdsConfig;
        var isCapReached = ads.IsLimitReached(player.User.RewardedAdEntity.BubblePopAdCount, ads.MaxBubblePopAdsPerDay);
        return AdController.SupportsRewardedAds && !isCapReached;
    }

    protected override void UpdateWhilePaused() => UpdateBubbleCountdown();

    // The first free bubble has no countdown, unless the player has closed the tutorial.
    protected override void UpdateWhilePlaying()
    {
        if (_bubbledItem?.Board.Tutorial.HasPlayerClosedBubbleTutorial == true)
            UpdateBubbleCountdown();
    }

    private void UpdateBubbleCountdown()
    {
        // The item may have left its bubble, or no item may have been shown yet; the last text
        // then stays.
        if (_bubbledItem?.ItemRuntimeData is not { ItemEntity: { IsBubbled: true } entity } runtime)
            return;
        // Whole-number division cuts towards zero: 1999 ms left shows 1, and 500 ms past the end
        // still shows 0. From a full second past the end, the text is no longer updated.
        var secondsLeft = (entity.BubbleFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000;
        if (secondsLeft >= 0 && !runtime.BubbleCountdown.IsPaused)
            Countdown.ShowRemainingTimeInSeconds(secondsLeft);
    }
}
