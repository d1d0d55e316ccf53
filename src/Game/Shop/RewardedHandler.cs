using static VevazAzovaz.Shop.PurchaseResult;

namespace VevazAzovaz.Shop;

/// <summary>Sees one ad through for the button beside it. Every handler hears every ad; only the one that waits acts.</summary>
public sealed class RewardedHandler
    : BaseSubscriber,
        IEventReceiver<SDKEvents.RewardedAdEarned>,
        IEventReceiver<SDKEvents.RewardedAdDismissed>,
        IEventReceiver<SDKEvents.RewardedAdFailedToShown>
{
    private Action? _reward;
    private bool _isRewardEarned;

    public static RewardedResult TryShowAd(string trigger)
    {
        if (MasterController.Instance.IsAdsOpened)
            return RewardedResult.Fail;
        if (!MediationSDKController.Instance.IsRewardedAdReady(true))
            return RewardedResult.FailRewardedNotReady;
        EventBus<SDKEvents.ShowRewarded>.Raise(new(trigger));
        return RewardedResult.SuccessBeforeRewarded;
    }

    /// <summary>Waits for an ad that has started, or says why none has.</summary>
    public void Follow(RewardedResult result, Action reward)
    {
        if (result == RewardedResult.SuccessBeforeRewarded)
            (_reward, _isRewardEarned) = (reward, false);
        else if (result == RewardedResult.FailRewardedNotReady)
            ShopHandler.Warn(Node, Device.IsOnline ? "key_notready" : "key_no_internet");
    }

    public void OnEvent(SDKEvents.RewardedAdEarned e) => _isRewardEarned = _reward != null;

    public void OnEvent(SDKEvents.RewardedAdFailedToShown e) => _reward = null;

    public void OnEvent(SDKEvents.RewardedAdDismissed e)
    {
        if (_reward is not { } reward)
            return;
        _reward = null;
        if (_isRewardEarned)
            reward();
        EventBus<FirebaseEvent.RewardedDismiss>.Raise(new(Live.Player!, e.Trigger, e.AdNetwork, e.Revenue, _isRewardEarned, e.AdId));
    }
}
