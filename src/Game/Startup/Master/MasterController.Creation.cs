/*
 * Builds the single MasterController and the services that hang on it. OnCreate claims the static
 * Instance, loads the authored data, adds the companion components and child nodes, and then reads
 * the values that depend on the loaded board. OnStart later hands the splash scene's data to the
 * splash screen. OnDestroy takes back the event registration and frees Instance.
 */
namespace RibbonRoom;

// The services that live as long as the game, and their creation.
public sealed partial class MasterController
{
    public LoadingScreenController LoadingScreenController = null!;
    public SplashScreenController SplashScreen = null!;

    private readonly DateAndTimeHandler _dateAndTimeHandler = new();
    private long _createMillisecond;

    public MasterApiController MasterApiController { get; } = new();
    public AccountController AccountController { get; } = new();
    public PlayerNameListManager PlayerNameListManager { get; } = new();
    public ConfigFailureReporter ConfigFailureReporter { get; } = new();
    public IAPController IAPController { get; private set; } = null!;
    public TopCollectableController TopCollectableController { get; } = new();
    public SpecialTaskOverrider SpecialTaskOverrider { get; private set; } = null!;
    public MasterFeatureHandler MasterFeatureHandler { get; private set; } = null!;
    public CommonFactoryService CommonFactoryService { get; private set; } = null!;
    public AvatarPortraitController AvatarPortraitController { get; private set; } = null!;
    public LeaderboardController LeaderboardController => field ??= new();
    public RewardFlights Flights { get; private set; } = null!;
    public SoundController SoundController { get; private set; } = null!;
    public NewRewardSprites NewRewardSprites { get; private set; } = null!;

    /// <summary>
    /// Asks the service locator at each read and keeps no copy here.
    /// </summary>
    public UserXPController UserXPController => ServiceLocator.Instance.Find<UserXPController>()!;

    protected override void OnCreate()
    {
        // A second controller destroys its own node and leaves before it registers or loads
        // anything, so the first one keeps its state.
        if (Instance.IsAlive())
        {
            Node.Destroy();
            return;
        }

        base.OnCreate();
        // Set before the services below are created, so code that runs during their creation can
        // already reach the controller.
        Instance = this;
        Node.Persistent = true;
        _createMillisecond = DateUtils.CurrentMillisecond();
        ItemMovableInputManager.ResetStatus();
        ItemRewardConvertHandler.Initialize();
        EventBus.Register(ContentDownloader);
        LoadAuthoredData();
        CreateCompanions();
        LastSessionDurationAtStartupMillisecond = AbsenceTimes.GetLastSessionDuration();
        // Reads MainBoardData, which LoadAuthoredData sets, so this must stay below that call.
        CurrentBoardUpdateStepMs = MainBoardData.GetEnergyUpdateNextMs();
    }

    protected override void OnStart()
    {
        IsStarted = true;
        SplashScreen.Init(GameConfig.SplashSceneData);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        EventBus.UnRegister(ContentDownloader);
        // The handler is null on a duplicate that left OnCreate early.
        MasterFeatureHandler?.RemoveHandlers();
        // A duplicate that is destroyed must not clear the reference to the controller still in
        // use.
        if (Instance == this)
            Instance = null!;
    }

    private void LoadAuthoredData()
    {
        GameConfig = GameConfig.Load();
        MainBoardData = BoardDataLoader.LoadMainBoard();
        NewRewardSprites = NewRewardSprites.Load();
    }

    /// <summary>
    /// The properties assigned here are null until this runs, in spite of their null! initializers.
    /// </summary>
    private void CreateCompanions()
    {
        Node.Add<SaveWorker>();
        Node.Add<InputBlockMonitor>();
        Node.Add<MasterPopupService>();
        SoundController = Node.Add<SoundController>();
        AvatarPortraitController = Node.Add<AvatarPortraitController>();
        SpecialTaskOverrider = new SpecialTaskOverrider();
        MasterFeatureHandler = new MasterFeatureHandler();
        Flights = RewardFlights.Create(Node);
        CommonFactoryService = new Node(nameof(CommonFactoryService), Node).Add<CommonFactoryService>();
        CommonFactoryService.Initialize();
        IAPController = new Node(nameof(IAPController), Node).Add<IAPController>();
    }
}
