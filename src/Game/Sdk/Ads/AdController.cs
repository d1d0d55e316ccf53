namespace RibbonRoom;

/// <summary>Decides when ads are shown, and reports their result to the game.</summary>
public abstract partial class AdController : GameComponent
{
    protected AdController() => InterstitialRules = new(this);

    /// <summary>The current ad controller. Null until the remote features are activated, which happens before the first screen.</summary>
    public static AdController? Instance => AdsAndAnalyticsController.Instance?.AdController;

    /// <summary>True if the ad network offers rewarded ads at all. If false, no button may offer a reward for an ad.</summary>
    public static bool SupportsRewardedAds => SupportsAdKind(AdKind.Rewarded);

    public static PlatformPlugin<IAdNetwork> AdNetwork => PlatformServices.Current.AdNetwork;

    /// <summary>True if ads must be loaded before they can be shown. If the network does not specify this, true is assumed.</summary>
    protected static bool MustLoadAdsBeforeShowing => AdNetwork.CallPluginAndLogErrors(ads => (bool?)ads.MustLoadAdsBeforeShowing) ?? true;

    public InterstitialRules InterstitialRules { get; }

    protected abstract string LogPrefix { get; }

    protected abstract string MediationNameForAnalytics { get; }

    /// <summary>True if requests for rewarded ads are currently counted in the session summary.</summary>
    protected virtual bool ShouldCountRewardedAdRequests => true;

    public static bool SupportsAdKind(AdKind kind) => AdNetwork.CallPluginAndLogErrors(ads => ads.SupportsAdKind(kind));

    internal static void SubscribeToNetworkEvents(IAdNetwork ads) => ads.AdEventOccurred += notice => Instance?.ReactToAdEvent(notice);

    public bool IsRewardedAdReady() => FindReadyAdForRewardedAdRequest() is not null;

    public bool IsInterstitialAdReady() => FindReadyAdUnitId(AdKind.Interstitial) is not null;

    /// <summary>Describes the ad controller in use and its loaded ads, for testers.</summary>
    public virtual string GetDebugDescription() =>
        $"{MediationNameForAnalytics}, {(IsSdkInitialized ? "connected" : "not connected")}"
        + string.Concat(Enum.GetValues<AdKind>().Select(kind => $"\n{kind}: {(FindReadyAdUnitId(kind) != null ? "ready" : "none")}"));

    protected override void OnCreate()
    {
        base.OnCreate();
        InterstitialRules.DelayFirstInterstitial();
        ConnectToAdNetwork(MustLoadAdsBeforeShowing ? AdNetworkConnectDelaySeconds : 0).FireAndForget();
    }

    /// <summary>Returns the id of the ad unit whose loaded ad earns the most, or null if no ad is loaded.</summary>
    protected abstract string? FindBestLoadedAdUnitId(AdKind kind);

    protected string? FindReadyAdUnitId(AdKind kind)
    {
        if (!IsSdkInitialized || !SupportsAdKind(kind))
            return null;
        if (MustLoadAdsBeforeShowing)
            return FindBestLoadedAdUnitId(kind);
        bool isReady = AdNetwork.CallPluginAndLogErrors(ads => ads.IsAdReady(kind));
        // Returns an empty id, because an ad network that loads its ads itself has only one ad unit, without a name.
        return isReady ? "" : null;
    }

    /// <summary>Returns the loaded ad that is shown when the player requests a rewarded ad, or null. This can be an interstitial.</summary>
    protected virtual (AdKind Kind, string Unit)? FindReadyAdForRewardedAdRequest() =>
        FindReadyAdUnitId(AdKind.Rewarded) is { } unit ? (AdKind.Rewarded, unit) : null;

    /// <returns>True if the network has accepted the request.</returns>
    protected bool LoadAd(AdKind kind, string unitId, int adCountToKeepLoaded = 0)
    {
        bool isRequestAccepted = AdNetwork.TryCallPlugin(ads => ads.LoadAd(kind, unitId, adCountToKeepLoaded));
        if (!isRequestAccepted)
            ReactToAdEvent(new(AdEventType.LoadFailed, kind, unitId, Failure: new("Unspecified", "")));
        return isRequestAccepted;
    }

    internal void LogAdMessage(string message, bool isWarning = false)
    {
        if (isWarning)
            LogManager.LogWarning($"{LogPrefix} {message}");
        else
            LogManager.Log($"{LogPrefix} {message}");
    }
}
