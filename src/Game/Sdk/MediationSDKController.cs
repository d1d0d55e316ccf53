namespace VevazAzovaz.Sdk;

/// <summary>The ad back end. The desktop has no ad network, so no ad is ever ready.</summary>
public sealed partial class MediationSDKController
{
    public static MediationSDKController Instance { get; } = new();

    public bool IsRewardedAdReady(bool userClick = false) => false;

    public long InterstitialMinimumCanBeShownTimeMs => 0;

    public long LastAdShownAt() => 0;

    public bool CanInterstitialBeShown(bool isMeta, bool printLogs) => false;

    /// <summary>No ad ever competes with the rating prompt; during a lesson it has to wait its turn.</summary>
    public (bool MayAsk, bool Enqueue) ShowRateUsPopupPermissions() => BaseSubscriber.GameState switch
    {
        SceneController.State.GAMEPLAY_ACTIVE => (true, false),
        SceneController.State.TUTORIAL => (true, true),
        _ => (false, false),
    };
}
