namespace VevazAzovaz.Sdk;

/// <summary>
/// Owns ads and reports. The desktop has no store of advertising ids and asks nobody for leave to track, so no start waits for either.
/// </summary>
public sealed partial class SDKController
    : BaseSubscriber,
        IEventReceiver<FirebaseEvent.SplashOpened>,
        IEventReceiver<BoardEvent.InitializeBoard>
{
    private const float SaveDelay = 0.45f;

    private bool _isSummarySent;

    /// <summary>Exists from the splash scene on.</summary>
    public static SDKController? Instance { get; private set; }

    public bool IsStarted { get; private set; }

    public long SdkInitStartTime { get; private set; }

    public AnalyticsEntity? AnalyticsEntity => VeskClient.AnalyticsEntity;

    public FirebaseController FirebaseController { get; private set; } = null!;

    public AppsflyerController AppsflyerController { get; private set; } = null!;

    /// <summary>None until the remote features say which it is.</summary>
    public MediationSDKController? MediationSDKController { get; private set; }

    public bool IsTester() => VeskClient.IsTester();

    /// <summary>Players of the desktop see none, and so nobody sells them the end of ads.</summary>
    public bool IsInterstitialDisabled() =>
        !MediationSDKController.Ads.Has(AdKind.Interstitial) || AnalyticsEntity?.IsInterstitialDisabled() == true;

    public long GetLastServerTime() => AnalyticsEntity?.GetLastServerTime() ?? 0;

    public void InitializeThirdPartySdks()
    {
        SdkInitStartTime = DateUtils.CurrentMillisecond();
        // The desktop knows no advertising id. Testers are listed by this one.
        VeskClient.SetIDFA(Device.Id);
        AppsflyerController.Initialize().Forget();
        FirebaseController.Initialize(AnalyticsEntity).Forget();
        NotificationManager.Instance.Initialize();
    }

    /// <summary>The game starts over without leaving the process.</summary>
    public void RestartAppProcess() => MediationSDKController?.SetInitialInterstitialTime();

    public void OnEvent(FirebaseEvent.SplashOpened e)
    {
        if (!_isSummarySent)
            SendSessionSummaryEvent();
    }

    public void OnEvent(BoardEvent.InitializeBoard e) => SaveSoon().Forget();

    /// <summary>Tells what the run before this one was like. The counters begin anew, whether anybody listens or not.</summary>
    public void SendSessionSummaryEvent()
    {
        if (Live.Player is not { } player)
            return;
        _isSummarySent = true;
        if (!player.GetSessionSummary().IsOfOneRun)
        {
            player.ResetSessionSummary();
            player.ResetLevelGainAndSpends();
        }
        var (summary, master) = (player.SessionSummary, MasterController.Instance);
        SessionSummary.FixSessionSummary(summary);
        player.ResetSessionSummary();
        EventBusRaiser.SaveBoard();
        long seconds = master.LastSessionDurationAtStartupMillisecond / 1000;
        LogManager.LogAll($"Last Session Duration: {seconds}");
        EventBus<SDKEvents.SessionSummaryEvent>.Raise(new(player, seconds, summary, master.GetSplashOpenDuration()));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
        Node.Persistent = true;
        AppsflyerController = Node.Add<AppsflyerController>();
        FirebaseController = Node.Add<FirebaseController>();
        Node.Add<PerformanceController>();
    }

    protected override void OnStart()
    {
        IsStarted = true;
        InitializeMediationAfterVesk().Forget();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Instance = null;
    }

    private async Task SaveSoon()
    {
        await Async.Delay(SaveDelay, Life);
        VeskClient.SaveAnalyticsEntity();
    }

    private async Task InitializeMediationAfterVesk()
    {
        await Async.Until(() => VeskClient.FeaturesActivated, Life);
        bool isAdMob = Features.Main.Value.IsAdMobMediation;
        LogManager.LogAll($"[MEDIATION] Active mediation resolved after Vesk: {(isAdMob ? "AdMob" : "AppLovin MAX")}");
        MediationSDKController = isAdMob ? Node.Add<AdMobController>() : Node.Add<ApplovinController>();
    }
}
