namespace RibbonRoom;

/// <summary>
/// Decides when an ad may be shown, and tells the game how it ended. The ads come from <see cref="IAdNetwork"/>; the back ends derived from
/// this differ in how they keep some loaded.
/// </summary>
public abstract partial class AdController : GameComponent
{
    private static PlatformPlugin<IAdNetwork>? _adNetwork;

    private bool _isConnecting;

    /// <summary>A build for a platform that has an ad network sets this before the game starts.</summary>
    public static Func<IAdNetwork>? PlatformAdsFactory { get; set; }

    /// <summary>None until the remote features are live, which is before the first screen.</summary>
    public static AdController? Instance => SDKController.Instance?.AdController;

    /// <summary>Where this is false, no button may offer a clip: it would never come.</summary>
    public static bool HasRewardedAds => HasAdsOfKind(AdKind.Rewarded);

    public static PlatformPlugin<IAdNetwork> AdNetwork =>
        _adNetwork ??= new(
            () => PlatformAdsFactory?.Invoke() ?? new LocalAdNetwork(),
            ads => ads.AdEventOccurred += notice => Instance?.OnAdEvent(notice)
        );

    /// <summary>Unless the network says that it doesn't.</summary>
    protected static bool NeedsLoading => AdNetwork.CallAndLogErrors(ads => (bool?)ads.NeedsLoading) ?? true;

    protected bool IsSdkInitialized { get; private set; }

    /// <summary>Begins the log lines.</summary>
    protected abstract string LogPrefix { get; }

    /// <summary>The mediation's name in reports.</summary>
    protected abstract string MediationName { get; }

    /// <summary>Seconds before the network is asked at all, so that the start of the game has the machine to itself.</summary>
    protected virtual float ConnectDelaySeconds => 0;

    /// <summary>Whether the session's summary tells now that the player has asked for a clip.</summary>
    protected virtual bool CountsRewardedRequests => true;

    private static AnalyticsEntity? AnalyticsEntity => ConfigClient.AnalyticsEntity;

    public static bool HasAdsOfKind(AdKind kind) => AdNetwork.CallAndLogErrors(ads => ads.HasAdsOfKind(kind));

    public bool IsRewardedAdReady() => FindAdForRewardedRequest() is not null;

    /// <summary>The player wants one, which counts. Answers whether there is one.</summary>
    public bool RequestRewardedAd()
    {
        var isReady = IsRewardedAdReady();
        if (CountsRewardedRequests)
            CurrentGame.Player?.CountAdShowInSession(isInterstitial: false, isReady);
        // No button asks for an ad that isn't ready, so this is the only way back to a network that was away at the start.
        if (!IsSdkInitialized)
            ConnectToNetwork(ReconnectDelaySeconds).FireAndForget();
        return isReady;
    }

    public bool IsInterstitialAdReady() => FindReadyUnit(AdKind.Interstitial) is not null;

    /// <summary>For testers: the mediation, and whether it has ads.</summary>
    public virtual string GetDebugDescription() =>
        $"{MediationName}, {(IsSdkInitialized ? "connected" : "not connected")}"
        + string.Concat(Enum.GetValues<AdKind>().Select(kind => $"\n{kind}: {(FindReadyUnit(kind) != null ? "ready" : "none")}"));

    protected override void OnCreate()
    {
        base.OnCreate();
        DelayFirstInterstitial();
        ConnectToNetwork(NeedsLoading ? ConnectDelaySeconds : 0).FireAndForget();
    }

    /// <summary>The unit whose loaded ad is the best; none while there is no ad.</summary>
    protected abstract string? FindBestLoadedUnit(AdKind kind);

    protected string? FindReadyUnit(AdKind kind)
    {
        if (!IsSdkInitialized || !HasAdsOfKind(kind))
            return null;
        if (NeedsLoading)
            return FindBestLoadedUnit(kind);
        bool isReady = AdNetwork.CallAndLogErrors(ads => ads.IsReady(kind));
        return isReady ? "" : null;
    }

    /// <summary>What a player who asks for a clip would see now.</summary>
    protected virtual (AdKind Kind, string Unit)? FindAdForRewardedRequest() =>
        FindReadyUnit(AdKind.Rewarded) is { } unit ? (AdKind.Rewarded, unit) : null;

    /// <summary>The network works from now on.</summary>
    protected virtual void OnConnected() { }

    /// <returns>Whether the network has taken the request.</returns>
    protected bool LoadAd(AdKind kind, string unit, int bufferSize = 0)
    {
        if (AdNetwork.TryCall(ads => ads.LoadAd(kind, unit, bufferSize)))
            return true;
        OnAdEvent(new(AdEventType.LoadFailed, kind, unit, Failure: new("Unspecified", "")));
        return false;
    }

    protected async Task ConnectToNetwork(float delaySeconds)
    {
        if (_isConnecting || IsSdkInitialized)
            return;
        _isConnecting = true;
        if (delaySeconds > 0)
            await Async.Delay(delaySeconds, DestroyToken);
        PrintLog("MediationSDK init started");
        // One that refuses is asked again with the next clip.
        IsSdkInitialized = await AdNetwork.CallAndLogErrors(ads =>
            ads.ConnectToNetwork(AnalyticsEntity?.IdentifierEntity.DeviceID ?? Device.Id)
        );
        _isConnecting = false;
        if (!IsSdkInitialized)
            return;
        PrintLog("SDK initialized!");
        OnConnected();
    }

    protected void PrintLog(string message, bool isWarning = false)
    {
        if (isWarning)
            LogManager.LogWarning($"{LogPrefix} {message}");
        else
            LogManager.Log($"{LogPrefix} {message}");
    }
}
