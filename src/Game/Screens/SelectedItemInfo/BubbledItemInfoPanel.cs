namespace RibbonRoom;

/// <summary>Offers to free the selected item from its bubble, for gems or an ad, before the bubble's time runs out.</summary>
public class BubbledItemInfoPanel : SelectedItemPanelBase
{
    public WatchAdButton PopWithAdButton = null!;
    public GemPriceButton PopWithGemsButton = null!;

    private ItemController? _bubbledItem;

    /// <summary>True until the player has popped a bubble in the tutorial. Always false on event boards, which have no tutorial.</summary>
    private static bool IsPopFree => Tutorials.IsStepPending(TutorialStepId.PopBubble);

    /// <summary>Returns the price in gems for freeing the item from its bubble, or null if the item is not for sale.</summary>
    public int? FindBubblePopPrice(ItemEntity entity) => FindBubblePopOffer(entity) is { } offer ? GetPrice(offer) : null;

    private static int GetPrice(BubblesConfig.BubbleItemConfig offer) => IsPopFree ? 0 : offer.ReqGemToSkip;

    private BubblesConfig.BubbleItemConfig? FindBubblePopOffer(ItemEntity entity)
    {
        var (minMergedLevel, minGoalLevel) = BoardData.GetMinItemLevelsForBubbleAfterMerge(entity.ToItemInfo(), out var offer);
        bool isForSale = minMergedLevel != -1 && minGoalLevel != -1;
        return isForSale ? offer : null;
    }

    public override void ShowForItem(ItemController item)
    {
        _bubbledItem = item;
        var offer = FindBubblePopOffer(item.ItemRuntimeData.ItemEntity);
        ShowBubblePopButtons(offer, canOfferAd: !IsPopFree);
        if (offer == null)
            return;
        if (IsPopFree)
        {
            ContinueBubbleTutorial();
            PopWithGemsButton.ShowFreeInsteadOfPrice();
            return;
        }

        PopWithGemsButton.ShowGemPrice(GetPrice(offer));
        UpdateBubbleCountdown();
    }

    private void ShowBubblePopButtons(BubblesConfig.BubbleItemConfig? offer, bool canOfferAd)
    {
        var offersAd = canOfferAd && offer is { Rewarded: true } && CanPopWithAd();
        PopWithAdButton.SetVisible(offersAd);
        var canOfferBoth = BoardData.BubblesConfig.AllowGemSkipWithRewarded;
        var offersGems = offer != null && (!offersAd || canOfferBoth);
        PopWithGemsButton.SetVisible(offersGems);
    }

    private static void ContinueBubbleTutorial()
    {
        Tutorials.NotifyOfStepActionDone(TutorialStepId.Bubble);
        if (!Tutorials.IsStepPending(TutorialStepId.Bubble))
            Tutorials.RequestStep(TutorialStepId.PopBubble);
    }

    private static bool CanPopWithAd()
    {
        var ads = BalanceValues.RewardedAdsConfig;
        var isCapReached = ads.IsLimitReached(PlayerSave.User.RewardedAdEntity.BubblePopAdCount, ads.MaxBubblePopAdsPerDay);
        return AdController.SupportsRewardedAds && !isCapReached;
    }

    protected override void UpdateWhilePaused() => UpdateBubbleCountdown();

    private void UpdateBubbleCountdown()
    {
        if (_bubbledItem?.ItemRuntimeData is not { ItemEntity: { IsBubbled: true } entity } runtime)
            return;
        var secondsLeft = (entity.BubbleFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000;
        if (secondsLeft >= 0 && !runtime.BubbleCountdown.IsPaused)
            SelectedItemInfoController.Countdown.ShowRemainingTimeInSeconds(secondsLeft);
    }
}
