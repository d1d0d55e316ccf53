namespace RibbonRoom;

/// <summary>What the records and definitions need of the running game. Each answer is safe to ask before start-up is over.</summary>
internal static class CurrentGame
{
    private static ItemChainManager? _emptyItemChains;

    public static BoardEntity? Player => MasterController.Instance?.BoardEntity;

    public static Session Session => RestartState.Session;

    public static int PlayerLevel => Player?.User.Level ?? 1;

    public static SoundController? SoundController => MasterController.Instance?.SoundController;

    public static CurrencyCounters? CurrencyCounters => MasterController.Instance?.CurrencyCounters;

    public static BoardData MainBoardData => MasterController.Instance?.MainBoardData ?? BoardDataLoader.LoadMainBoard();

    public static MasterFeatureHandler? Features => MasterController.Instance?.MasterFeatureHandler;

    public static ItemChainManager ItemChains => Features?.ItemChainManager ?? (_emptyItemChains ??= new ItemChainManager());

    /// <summary>The season in force, which <see cref="SeasonPassHandler"/> alone decides.</summary>
    public static Season? Season { get; set; }

    public static BalanceValues Balance => BalanceConfig.GetActiveBalanceValues();

    /// <summary>The board of the loaded scene; none on the splash screens.</summary>
    public static BoardController? ShownBoard => SceneController.Instance?.BoardController;

    public static BoardData ShownBoardData => ShownBoard?.BoardData ?? MainBoardData;

    /// <summary>The board, and not home, is what she sees.</summary>
    public static bool IsBoardShown => SceneController.Instance?.CameraController?.IsBoardCameraActive() == true;

    /// <summary>From the tap that leads home on, with the board still in view.</summary>
    public static bool IsHomeScreenSelected => SceneController.Instance?.ScreenNavigator?.CurrentScreen is null or ScreenType.Meta;

    public static HomeUIController? Home => SceneController.Instance?.HomeScreenService?.HomeUIController;

    public static bool IsEventBoardScreenSelected =>
        SceneController.Instance?.ScreenNavigator?.CurrentScreen == ScreenType.BoardEventGameplay;
}
