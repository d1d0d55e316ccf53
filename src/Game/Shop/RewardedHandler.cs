using static RibbonRoom.PurchaseResult;

namespace RibbonRoom;

/// <summary>Sees one clip through. It outlives the button that asked: what was watched is paid, even if the shelf is restocked meanwhile.</summary>
public sealed class RewardedHandler
    : BaseSubscriber,
        IEventReceiver<SDKEvents.RewardedAdEarned>,
        IEventReceiver<SDKEvents.RewardedAdDismissed>,
        IEventReceiver<SDKEvents.RewardedAdFailedToShown>
{
    private Action _reward = null!;
    private string _place = "";
    private bool _isRewardEarned;

    public static RewardedResult TryShowAd(string trigger)
    {
        if (MasterController.Instance.IsAdsOpened)
            return RewardedResult.Fail;
        if (AdController.Instance is not { } ads || !ads.AskForRewarded())
            return RewardedResult.FailRewardedNotReady;
        ads.ShowRewarded(trigger);
        // An ad that failed at once has been answered already: who waited for it would be paid for the next one.
        return MasterController.Instance.IsAdsOpened ? RewardedResult.SuccessBeforeRewarded : RewardedResult.Fail;
    }

    /// <summary>Waits for a clip that has started, or says at the button why none has.</summary>
    /// <param name="place">Who asked, as the log names it.</param>
    public static void Follow(Node button, RewardedResult result, Action reward, string place = "Shop")
    {
        if (result == RewardedResult.SuccessBeforeRewarded)
        {
            var clip = MasterController.Instance.Node.Add<RewardedHandler>();
            (clip._reward, clip._place) = (reward, place);
        }
        else if (result == RewardedResult.FailRewardedNotReady)
            ShopHandler.Warn(button, Device.IsOnline ? "key_notready" : "key_no_internet");
    }

    public void OnEvent(SDKEvents.RewardedAdEarned e)
    {
        LogManager.Log($"{_place} RewardedAdEarned: isWaitingReward: True");
        _isRewardEarned = true;
    }

    public void OnEvent(SDKEvents.RewardedAdFailedToShown e)
    {
        LogManager.Log($"{_place} RewardedAdFailedToShown ");
        Remove();
    }

    public void OnEvent(SDKEvents.RewardedAdDismissed e)
    {
        Remove();
        LogManager.Log($"{_place} RewardedAdDismissed: isWaitingReward: True ,isRewardEarned: {_isRewardEarned}");
        if (_isRewardEarned)
            _reward();
        EventBus<ReportEvent.RewardedDismiss>.Raise(new(Live.Player!, e.Trigger, e.AdNetwork, e.Revenue, _isRewardEarned, e.AdId));
    }
}
