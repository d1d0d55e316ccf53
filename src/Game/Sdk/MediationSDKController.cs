namespace VevazAzovaz.Sdk;

/// <summary>Decides when an ad may be shown, and tells the game how it ended. The ads come from <see cref="IAds"/>.</summary>
public sealed partial class MediationSDKController
{
    private static IAds? _ads;
    private static string _trigger = "";
    private static bool _isRewardEarned;
    private static long _lastAdShownAt;

    /// <summary>A build for a platform that has an ad network sets this before the game starts.</summary>
    public static Func<IAds>? PlatformAds { get; set; }

    public static MediationSDKController Instance { get; } = new();

    /// <summary>Where this is false, no button may offer a clip: it would never come.</summary>
    public static bool HasRewardedAds => Ads.Has(AdKind.Rewarded);

    private static IAds Ads => _ads ??= Open();

    public bool IsRewardedAdReady(bool userClick = false) => Ads.IsReady(AdKind.Rewarded);

    public void ShowRewarded(string trigger)
    {
        var master = MasterController.Instance;
        // Whoever waits for the ad that is open would hear a refusal, too, and lose the prize.
        if (master.IsAdsOpened)
            return;
        if (!IsRewardedAdReady())
        {
            EventBus<SDKEvents.RewardedAdFailedToShown>.Raise(new());
            return;
        }
        master.SetAds(isRewarded: true);
        (_trigger, _isRewardEarned) = (trigger, false);
        HoldUnlimitedEnergy();
        Ads.Show(new(AdKind.Rewarded, trigger));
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

    private static IAds Open()
    {
        var ads = PlatformAds?.Invoke() ?? new LocalAds();
        ads.Noticed += OnNotice;
        return ads;
    }

    private static void OnNotice(AdNotice notice)
    {
        switch (notice)
        {
            case { Kind: AdKind.Rewarded, Moment: AdMoment.RewardReceived }:
                _isRewardEarned = true;
                break;
            case { Kind: AdKind.Rewarded, Moment: AdMoment.DisplayFailed }:
                MasterController.Instance.IsAdsOpened = false;
                ReleaseUnlimitedEnergy();
                EventBus<SDKEvents.RewardedAdFailedToShown>.Raise(new());
                break;
            case { Kind: AdKind.Rewarded, Moment: AdMoment.Hidden }:
                MasterController.Instance.IsAdsOpened = false;
                _lastAdShownAt = DateUtils.CurrentMillisecond();
                ReleaseUnlimitedEnergy();
                if (_isRewardEarned)
                    EventBus<SDKEvents.RewardedAdEarned>.Raise(new());
                EventBus<SDKEvents.RewardedAdDismissed>.Raise(
                    new(notice.Ad?.Network ?? "", notice.Ad?.Revenue ?? 0, _trigger, notice.Ad?.CreativeID ?? "")
                );
                break;
        }
    }
}
