namespace VevazAzovaz.Sdk;

/// <summary>The ad back end. The desktop has no ad network: players see no ads, and developers a <see cref="MockClip"/>.</summary>
public sealed partial class MediationSDKController
{
    private static long _lastAdShownAt;

    public static MediationSDKController Instance { get; } = new();

    /// <summary>Where this is false, no button may offer a clip: it would never come.</summary>
    public static bool HasRewardedAds => App.IsDeveloper;

    public bool IsRewardedAdReady(bool userClick = false) => HasRewardedAds && Device.IsOnline;

    public void ShowRewarded(string trigger)
    {
        var master = MasterController.Instance;
        if (!IsRewardedAdReady() || master.IsAdsOpened)
        {
            EventBus<SDKEvents.RewardedAdFailedToShown>.Raise(new());
            return;
        }
        master.SetAds(isRewarded: true);
        MockClip.Play(trigger, isWatched =>
        {
            master.IsAdsOpened = false;
            _lastAdShownAt = DateUtils.CurrentMillisecond();
            if (isWatched)
                EventBus<SDKEvents.RewardedAdEarned>.Raise(new());
            EventBus<SDKEvents.RewardedAdDismissed>.Raise(new("mock", 0, trigger, nameof(MockClip)));
        });
    }

    /// <summary>Without interstitials there is no pause to keep after an ad.</summary>
    public long InterstitialMinimumCanBeShownTimeMs => _lastAdShownAt;

    /// <summary>0 until an ad has been shown in this run.</summary>
    public long LastAdShownAt() => _lastAdShownAt;

    public bool CanInterstitialBeShown(bool isMeta, bool printLogs) => false;

    /// <summary>No ad ever competes with the rating prompt; during a lesson it has to wait its turn.</summary>
    public (bool MayAsk, bool Enqueue) ShowRateUsPopupPermissions() =>
        BaseSubscriber.GameState switch
        {
            SceneController.State.GAMEPLAY_ACTIVE => (true, false),
            SceneController.State.TUTORIAL => (true, true),
            _ => (false, false),
        };
}
