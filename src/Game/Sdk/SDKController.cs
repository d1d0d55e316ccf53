namespace RibbonRoom;

/// <summary>
/// Owns ads and reports. The desktop has no store of advertising ids and asks nobody for leave to track, so no start waits for either.
/// </summary>
public sealed partial class SDKController
    : BaseSubscriber,
        IEventReceiver<ReportEvent.SplashOpened>,
        IEventReceiver<BoardEvent.InitializeBoard>
{
    private const float SaveDelay = 0.45f;

    /// <summary>Exists from the splash scene on.</summary>
    public static SDKController? Instance { get; private set; }

    public bool IsStarted { get; private set; }

    public long SdkInitStartTime { get; private set; }

    public AnalyticsEntity? AnalyticsEntity => ConfigClient.AnalyticsEntity;

    public ReportController ReportController { get; private set; } = null!;

    public AttributionController AttributionController { get; private set; } = null!;

    /// <summary>None until the remote features say which it is.</summary>
    public AdController? AdController { get; private set; }

    public bool IsTester() => ConfigClient.IsTester();

    /// <summary>Players of the desktop see none, and so nobody sells them the end of ads.</summary>
    public bool IsInterstitialDisabled() => !AdController.Has(AdKind.Interstitial) || AnalyticsEntity?.IsInterstitialDisabled() == true;

    public long GetLastServerTime() => AnalyticsEntity?.GetLastServerTime() ?? 0;

    public void InitializeThirdPartySdks()
    {
        SdkInitStartTime = DateUtils.CurrentMillisecond();
        // The desktop knows no advertising id. Testers are listed by this one.
        ConfigClient.SetIDFA(Device.Id);
        AttributionController.Initialize().Forget();
        ReportController.Initialize(AnalyticsEntity).Forget();
        NotificationManager.Instance.Initialize();
    }

    public void OnEvent(ReportEvent.SplashOpened e)
    {
        if (!CurrentGame.Session.IsLastSessionReported)
            SendSessionSummaryEvent();
    }

    public void OnEvent(BoardEvent.InitializeBoard e) => SaveSoon().Forget();

    /// <summary>Tells what the run before this one was like. The counters begin anew, whether anybody listens or not.</summary>
    public void SendSessionSummaryEvent()
    {
        if (CurrentGame.Player is not { } player)
            return;
        CurrentGame.Session.IsLastSessionReported = true;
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
        LogManager.LogToAll($"Last Session Duration: {seconds}");
        EventBus<SDKEvents.SessionSummaryEvent>.Raise(new(player, seconds, summary, master.GetSplashOpenDuration()));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
        LogManager.IsTester = IsTester;
        Node.Persistent = true;
        AttributionController = Node.Add<AttributionController>();
        ReportController = Node.Add<ReportController>();
        Node.Add<PerformanceController>();
    }

    protected override void OnStart()
    {
        IsStarted = true;
        InitializeAdsAfterConfig().Forget();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Instance = null;
        LogManager.IsTester = null;
    }

    private async Task SaveSoon()
    {
        await Async.Delay(SaveDelay, Life);
        ConfigClient.SaveAnalyticsEntity();
    }

    private async Task InitializeAdsAfterConfig()
    {
        await Async.Until(() => ConfigClient.FeaturesActivated, Life);
        bool isBuffered = RemoteFeatures.Main.Value.IsBufferedMediation;
        LogManager.LogToAll($"[MEDIATION] Active mediation resolved after Vesk: {(isBuffered ? "AdMob" : "AppLovin MAX")}");
        AdController = isBuffered ? Node.Add<BufferedAdController>() : Node.Add<WaterfallAdController>();
    }
}
