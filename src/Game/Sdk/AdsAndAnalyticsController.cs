namespace RibbonRoom;

/// <summary>Owns the services for ads, reports and attribution (which tracks the ad that led the player to the game).</summary>
public sealed partial class AdsAndAnalyticsController
    : GameComponent,
        IEventReceiver<AnalyticsEvents.SplashScreenOpened>,
        IEventReceiver<BoardEvents.BoardInitialized>
{
    private const float AnalyticsSaveDelaySeconds = 0.45f;

    private static readonly PerGame<AdsAndAnalyticsController?> CurrentInstance = new(static () => null);

    /// <summary>The current controller. Null until the splash screen is created.</summary>
    public static AdsAndAnalyticsController? Instance
    {
        get => CurrentInstance.Value;
        private set => CurrentInstance.Value = value;
    }

    public bool AreServicesStarted { get; private set; }

    public long AnalyticsStartTimeMs { get; private set; }

    public AnalyticsController AnalyticsController { get; private set; } = null!;

    public AdAttributionController AttributionController { get; private set; } = null!;

    /// <summary>
    /// The ad controller. Null until the remote features are activated, because they determine which ad controller is used.
    /// </summary>
    public AdController? AdController { get; private set; }

    /// <summary>
    /// True if the player sees no interstitials. Offers to remove ads are hidden then. Always true in the desktop build, except in
    /// developer mode.
    /// </summary>
    public bool AreInterstitialsDisabled() =>
        !AdController.SupportsAdKind(AdKind.Interstitial) || Installation.SavedData?.IsInterstitialDisabled() == true;

    public void InitializeAnalyticsAndNotifications()
    {
        AnalyticsStartTimeMs = DateUtils.GetCurrentUnixMilliseconds();
        // Uses the device id instead of an advertising id, which the desktop build does not have. Testers are recognized by this id.
        ConfigClient.SetAdvertisingId(Device.Id);
        AttributionController.Initialize().FireAndForget();
        AnalyticsController.Initialize(Installation.SavedData).FireAndForget();
        PlatformServices.Current.NotificationManager.Initialize();
    }

    public void OnEvent(AnalyticsEvents.SplashScreenOpened e)
    {
        if (!CurrentGame.ProgramSession.IsPreviousSessionReported)
            ReportPreviousSession();
    }

    public void OnEvent(BoardEvents.BoardInitialized e) => SaveAnalyticsAfterDelay().FireAndForget();

    /// <summary>Reports the previous session and resets its counters.</summary>
    public void ReportPreviousSession()
    {
        if (CurrentGame.Player is not { } player)
            return;
        CurrentGame.ProgramSession.IsPreviousSessionReported = true;
        var previousSession = GetAndResetSessionSummary(player);
        EventRaiser.RequestPlayerDataSave();

        var gameRoot = GameRoot.Instance;
        long seconds = gameRoot.PreviousSessionDurationMs / 1000;
        LogManager.LogAlways($"Last Session Duration: {seconds}");
        EventBus<SessionAndAdEvents.PreviousSessionSummarized>.Raise(
            new(player, seconds, previousSession, (int)(DateUtils.GetCurrentUnixMilliseconds() - AnalyticsStartTimeMs))
        );
    }

    private static SessionSummary GetAndResetSessionSummary(PlayerSave player)
    {
        var summary = player.GetSessionSummary();
        player.ResetSessionSummary();
        // Older versions never reset the counters of the session and of the player level, so their values are discarded.
        bool wereCountersNeverReset = !summary.IsOfOneRun;
        if (wereCountersNeverReset)
        {
            player.ResetCurrencyTotalsOfPlayerLevel();
            var emptySummary = SessionSummary.CreateSessionSummary();
            return emptySummary;
        }
        SessionSummary.AddMissingFullBoardAndInventoryCounters(summary);
        return summary;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
        LogManager.IsPlayerTester = Installation.IsTester;
        Node.SurvivesSceneChange = true;
        AttributionController = Node.AddComponent<AdAttributionController>();
        AnalyticsController = Node.AddComponent<AnalyticsController>();
        Node.AddComponent<FrameRateMonitor>();
    }

    protected override void OnStart()
    {
        AreServicesStarted = true;
        InitializeAdsAfterRemoteConfig().FireAndForget();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Instance = null;
        LogManager.IsPlayerTester = null;
    }

    private async Task SaveAnalyticsAfterDelay()
    {
        await Async.Delay(AnalyticsSaveDelaySeconds, DestroyToken);
        ConfigClient.WriteInstallationSave();
    }

    private async Task InitializeAdsAfterRemoteConfig()
    {
        await Async.WaitUntil(() => CurrentGame.IsRemoteConfigActivated, DestroyToken);
        bool usesAdMob = RemoteFeatures.MainSwitches.Value.UsesAdMobMediation;
        LogManager.LogAlways($"[MEDIATION] Active mediation resolved after Vesk: {(usesAdMob ? "AdMob" : "AppLovin MAX")}");
        AdController = usesAdMob ? Node.AddComponent<AutoPreloadAdController>() : Node.AddComponent<HighestRevenueAdController>();
    }
}
