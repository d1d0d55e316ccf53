/*
 * Builds the services that the rest of the game reaches through Instance. The constructor creates
 * those that need no node and no loaded content. OnCreate then fills CurrentGame, loads the
 * built-in content, registers the event receivers and adds the components; the content comes
 * before the receivers because they are built from the config and the main board. OnDestroy
 * unregisters the receivers and clears Instance, so that a later GameRoot can take its place.
 */
namespace RibbonRoom;

// Creates the services that exist until the game ends or restarts.
public sealed partial class GameRoot
{
    public LoadingScreenController LoadingScreenController = null!;
    public SplashScreenController SplashScreen = null!;

    private readonly NewDayNotifier _newDayNotifier = new();
    private readonly ClockCorrection _clockCorrection;
    private readonly NewDayStarter _newDayStarter;
    private readonly SaveWarnings _saveWarnings;
    private readonly PlayerAttributesForExperiments _playerAttributes;
    /// <summary>
    /// Holds the instances that OnCreate registered, so that OnDestroy can unregister exactly
    /// these. It stays empty in a GameRoot that gave way to an existing one.
    /// </summary>
    private readonly List<IEventReceiverBase> _eventReceivers = [];
    private long _createdAtMs;

    public BackendClient BackendClient { get; } = new();
    public AccountLinkController AccountLinkController { get; } = new();
    public BotNameList BotNameList { get; } = new();
    public ConfigErrorAnalyticsReporter ConfigErrorAnalyticsReporter { get; } = new();
    /// <summary>
    /// Properties with a private setter are filled during OnCreate, because they need the node or
    /// the loaded board. Until then they are null in spite of their non-nullable types.
    /// </summary>
    public IAPController IAPController { get; private set; } = null!;
    public CurrencyCounters CurrencyCounters { get; } = new();
    public CloudSaves CloudSaves { get; }
    public BalanceGroupChange BalanceGroupChange { get; }
    public NewsPopups NewsPopups { get; }
    public PlayerLevelTracker PlayerLevelTracker { get; }
    public SpecialOfferSchedule SpecialOfferSchedule { get; } = new();
    public EnergyRefill EnergyRefill { get; private set; } = null!;
    public FeatureManager FeatureManager { get; } = new();
    public CrossSceneViewPool CrossSceneViewPool { get; private set; } = null!;
    public AvatarPortraitController AvatarPortraitController { get; private set; } = null!;
    public BackendAccountController BackendAccountController { get; } = new();
    public RewardFlights RewardFlights { get; private set; } = null!;
    public SoundController SoundController { get; private set; } = null!;

    public GameRoot()
    {
        // The order of these assignments matters, because a get-only property without an
        // initializer is null until its line has run. CloudSaves must come before
        // BalanceGroupChange and PlayerLevelTracker, and BalanceGroupChange before NewsPopups.
        // FeatureManager and AccountLinkController have initializers, so they already exist here.
        _clockCorrection = new(SaveStore);
        _newDayStarter = new(FeatureManager);
        SaveSwitcher saveSwitcher = new(SaveStore, AccountLinkController, game: this);
        CloudSaves = new(
            SaveStore,
            saveSwitcher,
            AccountLinkController,
            BackendClient,
            BackendAccountController,
            _newDayNotifier,
            game: this,
            DestroyToken
        );
        BalanceGroupChange = new(SaveStore, CloudSaves, startup: this, DestroyToken);
        NewsPopups = new(SaveStore, BalanceGroupChange, AccountLinkController);
        _saveWarnings = new(SaveStore);
        PlayerLevelTracker = new(CurrencyCounters, CloudSaves, FeatureManager);
        _playerAttributes = new(SaveStore);
    }

    protected override void OnCreate()
    {
        // If another GameRoot is alive, this one destroys its own node and returns before it
        // changes CurrentGame or registers a receiver, so the first one stays in charge.
        if (Instance.IsAlive())
        {
            Node.Destroy();
            return;
        }

        base.OnCreate();
        Instance = this;
        PrepareCurrentGame();
        Node.SurvivesSceneChange = true;
        _createdAtMs = DateUtils.GetCurrentUnixMilliseconds();
        LoadBuiltInContent();
        CreateEventReceivers();
        CreateServices();
        PreviousSessionDurationMs = LastSessionTimes.GetPreviousSessionDurationMs();
        // Set last, so that true means that the content, the receivers and the components above
        // are all in place.
        AreServicesCreated = true;
    }

    protected override void OnStart()
    {
        IsStarted = true;
        SplashScreen.SetBackground(GameConfig.SplashSceneData);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Also runs for a duplicate that OnCreate rejected. Its list is empty, so the receivers of
        // the living GameRoot stay registered.
        _eventReceivers.ForEach(EventBus.Unregister);
        FeatureManager?.RemoveAllHandlers();
        // A rejected duplicate must not clear the reference to the GameRoot that is still in use.
        if (Instance != this)
            return;
        Instance = null!;
    }

    private void PrepareCurrentGame()
    {
        CurrentGame.View = new PlayerView();
        CurrentGame.CurrencyCounters = CurrencyCounters;
        CurrentGame.SavePlayer = SaveStore.SavePlayerData;
    }

    // Creates the receivers before the other services, because receivers are called in the order in which they were registered.
    private void CreateEventReceivers()
    {
        EnergyRefill = new(MainBoardData);
        // The order of this list is the order of registration. When several of these receive the
        // same event, EnergyRefill is called first and ContentDownloader last, so a new entry
        // belongs at the place where it should react.
        _eventReceivers.AddRange([
            EnergyRefill,
            _newDayStarter,
            PlayerLevelTracker,
            new PlayerActionNotifier(FeatureManager),
            new NoAdsOfferAfterInterstitial(GameConfig),
            ContentDownloader,
        ]);
        _eventReceivers.ForEach(EventBus.Register);
    }

    private void LoadBuiltInContent()
    {
        GameConfig = GameConfig.Load();
        MainBoardData = CurrentGame.LoadedMainBoardData = BoardDataLoader.LoadMainBoard();
        CurrentGame.RewardSpriteOverrides = RewardSpriteOverrides.Load();
    }

    private void CreateServices()
    {
        Node.AddComponent<QueuedSaveWriter>();
        Node.AddComponent<InputBlockMonitor>();
        Node.AddComponent<PopupStack>();
        SoundController = Node.AddComponent<SoundController>();
        AvatarPortraitController = Node.AddComponent<AvatarPortraitController>();
        CurrentGame.RunningFeatures = FeatureManager;
        RewardFlights = RewardFlights.Create(Node);
        CrossSceneViewPool = new Node(nameof(CrossSceneViewPool), Node).AddComponent<CrossSceneViewPool>();
        CrossSceneViewPool.Initialize();
        IAPController = new Node(nameof(IAPController), Node).AddComponent<IAPController>();
    }
}
