namespace RibbonRoom;

// Each service is looked up once. They all exist as soon as the scene is built, except the home screen's on an event board.
public sealed partial class SceneController
{
    public BoardController BoardController => field ??= Find<BoardController>();
    public CameraController CameraController => field ??= Find<CameraController>();
    public ScreenNavigator ScreenNavigator => field ??= Find<ScreenNavigator>();
    public BoardScreenService GameplayContextService => field ??= Find<BoardScreenService>();
    public GameplayScaledCanvasView GameplayScaledCanvasView => field ??= Find<GameplayScaledCanvasView>();
    public GameplayNonScaledCanvasView GameplayNonScaledCanvasView => field ??= Find<GameplayNonScaledCanvasView>();

    public HomeScreenService? MetaContextService =>
        BoardController is { IsEventBoard: false } ? field ??= Find<HomeScreenService>() : null;

    public bool SeasonPassAvailableForBoard() => BoardController.BoardData.EventData == null;

    /// <summary>Whether a task's card shows the season pass badge.</summary>
    public bool GetSeasonPassBadgeStatus(BoardData boardData, BoardTaskItem? boardTaskItem) =>
        !boardData.IsEvent()
        && boardTaskItem?.BoardTaskType != BoardTaskType.Special
        && SeasonPassAvailableForBoard()
        && SeasonPassHandler.Current?.CollectsPoints == true;

    private static T Find<T>()
        where T : class, IGameService => ServiceLocator.Instance.Find<T>()!;
}
