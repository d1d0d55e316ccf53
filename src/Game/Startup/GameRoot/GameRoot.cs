/*
 * OnCreate makes one instance the current one and builds the object graph in CreateServices, whose
 * steps depend on each other's results. Services without dependencies are created by property
 * initializers, so they exist before that. UpdateEveryFrame then drives the time-based services,
 * and CloseSplashScreen marks the moment when the player can start. OnDestroy unregisters the
 * event receivers and clears the current instance.
 */
namespace RibbonRoom;

/// <summary>Creates the services that exist until the game ends or restarts.</summary>
public sealed class GameRoot : GameComponent
{
    /// <summary>
    /// The factory returns null, so reading Instance before OnCreate has set it gives null despite
    /// the non-nullable type.
    /// </summary>
    private static readonly PerGame<GameRoot> CurrentInstance = new(static () => null!);

    public LoadingScreenController LoadingScreenController = null!;
    public SplashScreenController SplashScreen = null!;

    /// <summary>
    /// CloudSaves receives this same object, which UpdateEveryFrame keeps up to date.
    /// </summary>
    private readonly NewDayNotifier _newDayNotifier = new();
    /// <summary>
    /// Keeps what was registered with the event bus, so that OnDestroy can unregister exactly these
    /// objects. Stays empty in a duplicate that OnCreate rejects.
    /// </summary>
    private readonly List<IEventReceiverBase> _eventReceivers = [];
    private NewDayStarter _newDayStarter = null!;
    /// <summary>
    /// Assigned near the end of CreateServices, because it needs the cloud saves, the energy refill
    /// and the restart service.
    /// </summary>
    private GamePause _pause = null!;

    /// <summary>Null until the splash scene starts.</summary>
    public static GameRoot Instance
    {
        get => CurrentInstance.Value;
        private set => CurrentInstance.Value = value;
    }

    /// <summary>The player's save. Null until it is loaded, and for a new player until the game is initialized.</summary>
    public PlayerSave PlayerSave => SaveStore.PlayerSave!;

    public StartupProgress Progress { get; } = new();
    public SceneData SceneData { get; set; } = new();
    public bool IsAdOpen { get; set; }
    public long PreviousSessionDurationMs { get; private set; }

    /// <summary>False if an error has interrupted the creation of this object. The game then can't start.</summary>
    public bool AreServicesCreated { get; private set; }

    public bool IsStarted { get; private set; }

    public GameConfig GameConfig { get; private set; } = null!;

    // Services that need no others
    public SaveStore SaveStore { get; } = new();
    public ContentDownloader ContentDownloader { get; } = new();
    public UnusedContentRemover UnusedContentRemover { get; } = new();
    public PointerPressTracker PointerPressTracker { get; } = new();
    public StartupStepReporter StartupStepReporter { get; } = new();
    public BackendClient BackendClient { get; } = new();
    public AccountLinkController AccountLinkController { get; } = new();
    public BackendAccountController BackendAccountController { get; } = new();
    public BotNameList BotNameList { get; } = new();
    public ConfigErrorAnalyticsReporter ConfigErrorAnalyticsReporter { get; } = new();
    public CurrencyCounters CurrencyCounters { get; } = new();
    public FeatureManager FeatureManager { get; } = new();
    public PendingLevelUpRewards PendingLevelUpRewards { get; } = new();

    // Services that OnCreate creates
    public CharacterContent CharacterContent { get; private set; } = null!;
    public GameRestart GameRestart { get; private set; } = null!;
    public GameInitialization Initialization { get; private set; } = null!;
    public CloudSaves CloudSaves { get; private set; } = null!;
    public BalanceGroupChange BalanceGroupChange { get; private set; } = null!;
    public NewsPopups NewsPopups { get; private set; } = null!;
    public PlayerLevelTracker PlayerLevelTracker { get; private set; } = null!;
    public EnergyRefill EnergyRefill { get; private set; } = null!;
    public IAPController IAPController { get; private set; } = null!;
    public CrossSceneViewPool CrossSceneViewPool { get; private set; } = null!;
    public AvatarPortraitController AvatarPortraitController { get; private set; } = null!;
    public RewardFlights RewardFlights { get; private set; } = null!;
    public SoundController SoundController { get; private set; } = null!;

    /// <summary>
    /// Covers both the splash screen at the start and the loading screen shown later. Either one is
    /// enough.
    /// </summary>
    public bool IsLoadingScreenActive() => SplashScreen.Node.IsActiveInTree || LoadingScreenController.LoadingScreenParent.Active;

    public void CloseSplashScreen()
    {
        StartupStepReporter.SetStepState(StartupStep.CloseSplash, StartupStepState.Finish);
        ContentPacks.MustKeepActiveFiles = true;
        // Set before the features are notified, so that their handlers already see the main scene
        // as started.
        Progress.IsMainSceneStarted = true;
        SplashScreen.Node.SetActive(false);
        SplashScreen.Close();
        FeatureManager.NotifyFeatures<ISplashScreenClosedHandler>(nameof(ISplashScreenClosedHandler.OnSplashScreenClosed), feature =>
            feature.OnSplashScreenClosed()
        );
        // Not awaited, because the warning may wait a long time for an idle screen. DestroyToken
        // is passed so that the wait can end with this object.
        SaveWarnings.ShowWarningAboutLoadedSaveWhenIdle(Progress.IsFirstSession, DestroyToken).FireAndForget();
        CurrencyCounters.RefreshAllCounters();
        StartupStepReporter.StopReportingSteps();
        // Subtracts the time spent watching the cinematic: 30 s since the start with 12 s of
        // cinematic is logged as 18.0 s.
        LogManager.LogAlways($"Ready to play after {Time.RealSeconds - SplashScreen.WatchedCinematicSeconds:0.0} s");
    }

    protected override void OnCreate()
    {
        // If another instance is alive, this one destroys its node and returns before it creates
        // or registers anything, so the running game keeps its services.
        if (Instance.IsAlive())
        {
            Node.Destroy();
            return;
        }

        base.OnCreate();
        // Set before CreateServices, so that code running during the creation can already reach
        // this object through Instance.
        Instance = this;
        CurrentGame.View = new PlayerView();
        CurrentGame.SavePlayer = SaveStore.SavePlayerData;
        Node.SurvivesSceneChange = true;
        // Taken before the configuration is loaded, so the time that Initialization receives
        // includes neither that loading nor the creation of services as a delay.
        var createdAtMs = DateUtils.GetCurrentUnixMilliseconds();
        // Must precede CreateServices, which passes the configuration to one of the event
        // receivers.
        GameConfig = GameConfig.Load();
        CreateServices(createdAtMs);
        PreviousSessionDurationMs = LastSessionTimes.GetPreviousSessionDurationMs();
        // Stays the last step. An exception in any step above leaves the flag false.
        AreServicesCreated = true;
    }

    protected override void OnStart()
    {
        IsStarted = true;
        SplashScreen.SetBackground(GameConfig.SplashSceneData);
    }

    protected override void UpdateEveryFrame()
    {
        // The clock is checked before the services below work with the time.
        _pause.CheckClock();
        EnergyRefill.Update();
        PlayerLevelTracker.AddPlayTime(Time.RealDeltaSeconds);
        _newDayStarter.StartNewDayIfMidnightPassed();
        PointerPressTracker.UpdatePressTimes();
        _newDayNotifier.UpdateDayAndServerTime();
        // The delta is in seconds and the total in milliseconds, so a frame of 0.016 s adds 16.
        CurrentGame.ProgramSession.DurationMilliseconds += Time.RealDeltaSeconds * 1000;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Without this, the event bus would keep calling receivers of a game that has ended.
        _eventReceivers.ForEach(EventBus.Unregister);
        FeatureManager?.RemoveAllHandlers();
        // A destroyed duplicate must not clear the reference to the instance that is still
        // running.
        if (Instance != this)
            return;
        Instance = null!;
    }

    /// <summary>
    /// The order follows the constructor arguments: the restart service goes into the cloud saves,
    /// these go into the level tracker, and the pause component needs both the cloud saves and the
    /// energy refill. Moving a step up would pass null, because the properties are declared with
    /// null! and the compiler does not warn.
    /// </summary>
    private void CreateServices(long gameCreatedAtMs)
    {
        // The save loader and the pause component share this one object, so both work with the
        // same clock state.
        ClockCorrection clockCorrection = new(SaveStore);
        SaveLoader saveLoader = new(SaveStore, clockCorrection, ContentDownloader);
        CharacterContent = new(ContentDownloader);
        GameRestart = new(SaveStore, SplashScreen, Progress, DestroyToken);
        CreateCloudSaves(saveLoader);
        // The event receivers are created before the components, because receivers are called in the order in which they were registered.
        CreateEventReceivers();
        CreateComponents();
        _pause = Node.AddComponent<GamePause>();
        _pause.Initialize(SaveStore, CloudSaves, clockCorrection, EnergyRefill, GameRestart, Progress);
        // Created last, because it takes IAPController, which CreateComponents assigns, and the
        // restart service.
        Initialization = new(
            SaveStore,
            saveLoader,
            AccountLinkController,
            new(SaveStore, CloudSaves, ContentDownloader, SplashScreen, StartupStepReporter, Progress),
            new(SaveStore, new(SaveStore), StartupStepReporter),
            new(SaveStore, FeatureManager, IAPController, ContentDownloader),
            StartupStepReporter,
            Progress,
            GameRestart,
            gameCreatedAtMs
        );
    }

    private void CreateCloudSaves(SaveLoader saveLoader)
    {
        CloudSaves = new(
            SaveStore,
            saveLoader,
            new(SaveStore, AccountLinkController, Progress),
            AccountLinkController,
            BackendClient,
            BackendAccountController,
            _newDayNotifier,
            GameRestart,
            Progress,
            DestroyToken
        );
        // Needs the cloud saves from above, and is itself needed by the news popups below.
        BalanceGroupChange = new(SaveStore, CloudSaves, Progress, DestroyToken);
        NewsPopups = new(SaveStore, BalanceGroupChange, AccountLinkController);
    }

    /// <summary>
    /// Must run after CreateCloudSaves, because the level tracker takes CloudSaves.
    /// </summary>
    private void CreateEventReceivers()
    {
        EnergyRefill = new(CurrentGame.MainBoardData);
        _newDayStarter = new(FeatureManager);
        PlayerLevelTracker = new(CurrencyCounters, CloudSaves, FeatureManager);
        // The position in this list decides who is called first: the currency counters come before
        // the energy refill, and the new day starter before the level tracker. A new receiver
        // belongs after those whose results it needs.
        _eventReceivers.AddRange([
            CurrencyCounters,
            EnergyRefill,
            _newDayStarter,
            PlayerLevelTracker,
            new NoAdsOfferAfterInterstitial(GameConfig),
            ContentDownloader,
        ]);
        _eventReceivers.ForEach(EventBus.Register);
    }

    /// <summary>
    /// Most components share this object's node, while the view pool and the IAP controller get
    /// child nodes of their own. The node survives scene changes, so these objects do too.
    /// </summary>
    private void CreateComponents()
    {
        Node.AddComponent<QueuedSaveWriter>();
        Node.AddComponent<InputBlockMonitor>();
        Node.AddComponent<PopupStack>();
        SoundController = Node.AddComponent<SoundController>();
        AvatarPortraitController = Node.AddComponent<AvatarPortraitController>();
        CurrentGame.RunningFeatures = FeatureManager;
        RewardFlights = RewardFlights.Create(Node);
        CrossSceneViewPool = new Node(nameof(CrossSceneViewPool), Node).AddComponent<CrossSceneViewPool>();
        // Called right after the creation, before the pool is used by other code.
        CrossSceneViewPool.Initialize();
        IAPController = new Node(nameof(IAPController), Node).AddComponent<IAPController>();
    }
}
