/*
 * Shows how the selected bubble can be popped, by an ad, by gems or free during the lesson, and
 * counts down to its bursting. InitializeItem picks the buttons from the item's offer and the
 * state of the lessons, and each paused tick then refreshes only the clock.
 */
namespace RibbonRoom;

/// <summary>Offers to pop the selected bubble before it bursts by itself.</summary>
public class BubbledItemInfo : InfoArea
{
    public RewardedButtonView BubbleRewardedButtonView = null!;
    public GemSkipButtonView BubbleGemSkipButtonView = null!;

    private ItemController? _item;

    /// <summary>What popping the item's bubble costs, or null when it isn't for sale.</summary>
    public BalanceBubbleConfigModel.BalanceBubbleItemModel? GetOffer(ItemEntity entity) =>
        BoardData.GetItemBubbleData(entity, out var offer) is (not -1, not -1) ? offer : null;

    public override void InitializeItem(ItemController item)
    {
        _item = item;
        var offer = GetOffer(item.ItemRuntimeData.ItemEntity);
        var isLearned = !Lessons.IsPending(TutorialIndex.PopBubble);
        // The lesson belongs to the main board. On an event board an unlearned player still sees
        // no ad button.
        var isLesson = !isLearned && !BoardData.IsEvent();
        var ads = Balance.BalanceRewardedAdConfig;
        // The daily-style count is compared with the cap only while the ad config is active;
        // otherwise the other conditions alone decide.
        var offersAd =
            offer is { Rewarded: true }
            && isLearned
            && AdController.HasRewardedAds
            && (!ads.Active || Player.User.RewardedAdEntity.BubblePopAdCount < ads.BubblePopAdCap);

        BubbleRewardedButtonView.Set(offersAd);
        // Gems remain the way to pay whenever no ad is offered; the config can hide them only
        // beside an ad.
        BubbleGemSkipButtonView.Set(offer != null && (!offersAd || Balance.BalanceBubbleConfig.AllowGemSkipWithRewarded));
        if (offer == null)
            return;
        if (isLesson)
        {
            Lessons.Finish(TutorialIndex.Bubble);
            // Popping is taught only once the first bubble lesson is really done, since Finish may
            // leave it pending.
            if (!Lessons.IsPending(TutorialIndex.Bubble))
                Lessons.Start(TutorialIndex.PopBubble);
            BubbleGemSkipButtonView.SetFree();
            return;
        }

        BubbleGemSkipButtonView.SetPrice(offer.ReqGemToSkip);
        UpdateBubbleTime();
    }

    protected override void UpdatePausedTick() => UpdateBubbleTime();

    private void UpdateBubbleTime()
    {
        if (_item?.ItemRuntimeData is not { ItemEntity: { IsBubbled: true } entity } runtime)
            return;
        var left = entity.BubbleFinishAtTick - DateUtils.CurrentMillisecond();
        // Division drops the fraction, so -999 milliseconds still shows 0. The clock can rest on 0
        // for a moment but shows no negative number.
        if (left > -1000 && !runtime.BubbleLock)
            Controller.Clock.ShowSeconds(left / 1000);
    }
}
