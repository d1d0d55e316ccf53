namespace RibbonRoom;

/// <summary>
/// Decides when an ad may be shown, and tells the game how it ended. The ads come from <see cref="IAds"/>; the back ends derived from
/// this differ in how they keep some loaded.
/// </summary>
public abstract partial class AdController : BaseSubscriber
{
    private static PlatformPlugin<IAds>? _ads;

    private bool _isConnecting;

    /// <summary>A build for a platform that has an ad network sets this before the game starts.</summary>
    public static Func<IAds>? PlatformAds { get; set; }

    /// <summary>None until the remote features are live, which is before the first screen.</summary>
    public static AdController? Instance => SDKController.Instance?.AdController;

    /// <summary>Where this is false, no button may offer a clip: it would never come.</summary>
    public static bool HasRewardedAds => Has(AdKind.Rewarded);

    public static PlatformPlugin<IAds> Ads =>
        _ads ??= new(() => PlatformAds?.Invoke() ?? new LocalAds(), ads => ads.Noticed += notice => Instance?.OnNotice(notice));

    /// <summary>Unless the network says that it doesn't.</summary>
    protected static bool NeedsLoading => Ads.Ask(ads => (bool?)ads.NeedsLoading) ?? true;

    protected bool IsSdkInitialized { get; private set; }

    /// <summary>Begins the log lines.</summary>
    protected abstract string Label { get; }

    /// <summary>The mediation's name in reports.</summary>
    protected abstract string MediationName { get; }

    /// <summary>Seconds before the network is asked at all, so that the start of the game has the machine to itself.</summary>
    protected virtual float ConnectDelay => 0;

    /// <summary>Whether the session's summary tells now that the player has asked for a clip.</summary>
    protected virtual bool CountsAttempts => true;

    private static AnalyticsEntity? Pacing => ConfigClient.AnalyticsEntity;

    public static bool Has(AdKind kind) => Ads.Ask(ads => ads.Has(kind));

    public bool IsRewardedAdReady() => ChooseRewarded() is not null;

    /// <summary>The player wants one, which counts. Answers whether there is one.</summary>
    public bool AskForRewarded()
    {
        var isReady = IsRewardedAdReady();
        if (CountsAttempts)
            CurrentGame.Player?.UpdateSessionAdShowAnalyticsData(isInterstitial: false, isReady);
        // No button asks for an ad that isn't ready, so this is the only way back to a network that was away at the start.
        if (!IsSdkInitialized)
            Connect(RetrySeconds).Forget();
        return isReady;
    }

    public bool IsInterstitialAdReady() => FindUnit(AdKind.Interstitial) is not null;

    /// <summary>For testers: the mediation, and whether it has ads.</summary>
    public virtual string Describe() =>
        $"{MediationName}, {(IsSdkInitialized ? "connected" : "not connected")}"
        + string.Concat(Enum.GetValues<AdKind>().Select(kind => $"\n{kind}: {(FindUnit(kind) != null ? "ready" : "none")}"));

    protected override void OnCreate()
    {
        base.OnCreate();
        SetInitialInterstitialTime();
        Connect(NeedsLoading ? ConnectDelay : 0).Forget();
    }

    /// <summary>The unit whose loaded ad is the best; none while there is no ad.</summary>
    protected abstract string? FindLoadedUnit(AdKind kind);

    protected string? FindUnit(AdKind kind) =>
        !IsSdkInitialized || !Has(kind) ? null
        : NeedsLoading ? FindLoadedUnit(kind)
        : Ads.Ask(ads => ads.IsReady(kind)) ? ""
        : null;

    /// <summary>What a player who asks for a clip would see now.</summary>
    protected virtual (AdKind Kind, string Unit)? ChooseRewarded() =>
        FindUnit(AdKind.Rewarded) is { } unit ? (AdKind.Rewarded, unit) : null;

    /// <summary>The network works from now on.</summary>
    protected virtual void OnConnected() { }

    /// <returns>Whether the network has taken the request.</returns>
    protected bool Load(AdKind kind, string unit, int keep = 0)
    {
        if (Ads.Tell(ads => ads.Load(kind, unit, keep)))
            return true;
        OnNotice(new(AdEventType.LoadFailed, kind, unit, Failure: new("Unspecified", "")));
        return false;
    }

    protected async Task Connect(float delay)
    {
        if (_isConnecting || IsSdkInitialized)
            return;
        _isConnecting = true;
        if (delay > 0)
            await Async.Delay(delay, Life);
        PrintLog("MediationSDK init started");
        // One that refuses is asked again with the next clip.
        IsSdkInitialized = await Ads.Ask(ads => ads.Connect(Pacing?.IdentifierEntity.DeviceID ?? Device.Id));
        _isConnecting = false;
        if (!IsSdkInitialized)
            return;
        PrintLog("SDK initialized!");
        OnConnected();
    }

    protected void PrintLog(string message, bool isWarning = false)
    {
        if (isWarning)
            LogManager.LogWarning($"{Label} {message}");
        else
            LogManager.Log($"{Label} {message}");
    }
}
