namespace RibbonRoom;

// Provides the services of a board scene. All of them exist as soon as the scene is built, except that event boards have no home screen.
public sealed partial class BoardSceneController
{
    public BoardController BoardController => field ??= FindService<BoardController>();
    public CameraController CameraController => field ??= FindService<CameraController>();
    public ScreenNavigator ScreenNavigator => field ??= FindService<ScreenNavigator>();
    public BoardScreenService BoardScreenService => field ??= FindService<BoardScreenService>();
    public BoardScreenView BoardScreenView => field ??= FindService<BoardScreenView>();
    public SelectedItemButtons SelectedItemButtons => field ??= FindService<SelectedItemButtons>();

    public HomeScreenService? HomeScreenService =>
        BoardController is { IsEventBoard: false } ? field ??= FindService<HomeScreenService>() : null;

    public bool IsSeasonPassAvailableOnBoard() => BoardController.BoardData.EventData == null;

    public bool ShouldTaskCardShowSeasonPassBadge(BoardData boardData, CustomerTask? task) =>
        !boardData.IsEventBoard()
        && task?.BoardTaskType != BoardTaskType.Special
        && IsSeasonPassAvailableOnBoard()
        && SeasonPassHandler.Current?.ShouldTasksShowPoints == true;

    private static T FindService<T>()
        where T : class, IGameService => ServiceLocator.Instance.Find<T>()!;
}
