namespace RibbonRoom;

// The services of a board scene. The scene's view fills these fields.
public sealed partial class BoardSceneController
{
    public BoardController BoardController = null!;
    public CameraController CameraController = null!;
    public LevelUpController LevelUpController = null!;
    public ScreenNavigator ScreenNavigator = null!;
    public BoardScreenService BoardScreenService = null!;

    /// <summary>Null on event boards, because their scene has no home screen.</summary>
    public HomeScreenService? HomeScreenService;

    public BoardScreenView BoardScreenView => BoardScreenService.BoardScreenView;
    public SelectedItemButtons SelectedItemButtons => BoardScreenService.SelectedItemButtons;
}
