namespace VevazAzovaz.Sdk;

/// <summary>Stands for ads, analytics and attribution. The desktop has none of them, so none keeps a start waiting.</summary>
public sealed partial class SDKController
    : BaseSubscriber,
        IEventReceiver<SDKEvents.ShowRewarded>,
        IEventReceiver<FirebaseEvent.SplashOpened>,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<SDKEvents.SaveAnalyticsEntity>
{
    private const float SaveDelay = 0.45f;

    private bool _isSummarySent;

    /// <summary>Exists from the splash scene on.</summary>
    public static SDKController? Instance { get; private set; }

    public bool IsStarted { get; private set; }

    public long SdkInitStartTime { get; private set; }

    public AnalyticsEntity? AnalyticsEntity => VeskClient.AnalyticsEntity;

    public FirebaseController FirebaseController { get; private set; } = null!;

    public MediationSDKController MediationSDKController => MediationSDKController.Instance;

    public bool IsTester() => VeskClient.IsTester();

    public bool IsInterstitialDisabled() => true;

    public long GetLastServerTime() => AnalyticsEntity?.GetLastServerTime() ?? 0;

    public void InitializeThirdPartySdks()
    {
        SdkInitStartTime = DateUtils.CurrentMillisecond();
        // The desktop knows no advertising id. Testers are listed by this one.
        VeskClient.SetIDFA(Device.Id);
        FirebaseController.Initialize(AnalyticsEntity).Forget();
        NotificationManager.Instance.Initialize();
    }

    public void OnEvent(SDKEvents.ShowRewarded e) => MediationSDKController.ShowRewarded(e.Trigger);

    public void OnEvent(SDKEvents.SaveAnalyticsEntity e) => VeskClient.SaveAnalyticsEntity();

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
        FirebaseController = Node.Add<FirebaseController>();
        Node.Add<PerformanceController>();
    }

    protected override void OnStart() => IsStarted = true;

    private async Task SaveSoon()
    {
        await Async.Delay(SaveDelay, Life);
        VeskClient.SaveAnalyticsEntity();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Instance = null;
    }
}
