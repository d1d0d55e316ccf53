namespace RibbonRoom;

public sealed partial class GameRoot : GameComponent
{
    private static readonly PerGame<GameRoot> CurrentInstance = new(static () => null!);

    /// <summary>Null until the splash scene starts.</summary>
    public static GameRoot Instance
    {
        get => CurrentInstance.Value;
        private set => CurrentInstance.Value = value;
    }

    /// <summary>The player's save. Null until it is loaded, and for a new player until the game is initialized.</summary>
    public PlayerSave PlayerSave => SaveStore.PlayerSave!;

    public SaveStore SaveStore { get; } = new();

    public BoardController BoardController => BoardSceneController.Instance?.BoardController!;

    public GameConfig GameConfig { get; private set; } = null!;
    public BoardData MainBoardData { get; private set; } = null!;
    public ContentDownloader ContentDownloader { get; } = new();
    public PointerPressTracker PointerPressTracker { get; } = new();
    public StartupStepReporter StartupStepReporter { get; } = new();
    public SceneData SceneData { get; set; } = new();

    /// <summary>False if an error has interrupted the creation of this object. The game then can't start.</summary>
    public bool AreServicesCreated { get; private set; }

    public bool IsStarted { get; private set; }
    public bool IsFirstSession { get; private set; }
    public bool IsMainSceneStarted { get; private set; }
    public bool IsInitializationFinished { get; private set; }

    public long PreviousSessionDurationMs { get; private set; }

    protected override void UpdateEveryFrame()
    {
        CheckClock();
        EnergyRefill.Update();
        PlayerLevelTracker.AddPlayTime(Time.RealDeltaSeconds);
        _newDayStarter.StartNewDayIfMidnightPassed();
        PointerPressTracker.UpdatePressTimes();
        _newDayNotifier.UpdateDayAndServerTime();
        CurrentGame.ProgramSession.DurationMilliseconds += Time.RealDeltaSeconds * 1000;
    }
}
