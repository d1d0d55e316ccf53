namespace RibbonRoom;

/// <summary>Lives as long as the game runs: owns the player's record and the long-lived services, starts the game, and saves it.</summary>
public sealed partial class MasterController : GameComponent
{
    public const string MainBoardLabel = "BoardController";
    public const string LEVEL_ANALYTICS_LABEL = "LevelAnalytics";

    private BoardEntity? _boardEntity;

    /// <summary>Exists from the splash scene on.</summary>
    public static MasterController Instance { get; private set; } = null!;

    /// <summary>The player's record. A new player has none until the first board is built.</summary>
    public BoardEntity BoardEntity => _boardEntity!;

    public BoardController BoardController => SceneController.Instance?.BoardController!;

    public GameConfig GameConfig { get; private set; } = null!;
    public BoardData MainBoardData { get; private set; } = null!;
    public ContentDownloader ContentDownloader { get; } = new();
    public IdleDetector IdleDetector { get; } = new();
    public SessionStartFunnelController SessionFunnelController { get; } = new();
    public SceneData SceneData { get; set; } = new();

    public bool IsStarted { get; private set; }
    public bool IsFirstSession { get; private set; }
    public bool IsMainSceneStarted { get; private set; }
    public bool IsInitializationFinished { get; private set; }

    public long PreviousSessionMilliseconds { get; private set; }
}
