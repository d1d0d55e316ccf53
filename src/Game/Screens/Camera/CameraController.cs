namespace RibbonRoom;

/// <summary>Switches between the home screen and the board, which have separate cameras.</summary>
public partial class CameraController : SelfRegisteringSceneService<CameraController>, IEventReceiver<BoardEvents.BoardInitialized>
{
    public Camera BoardCamera = null!;
    public Camera? HomeCamera;
    public Node? HomeScreen;

    private PlayerSave? _playerSave;

    public static Camera GetCurrentCamera() => Camera.Current!;

    public virtual bool IsBoardCameraActive() => Camera.Current == BoardCamera;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Starts with the home camera, so that the first switch to the board screen raises the same events as later switches.
        Camera.Current = HomeCamera ?? BoardCamera;
        InitializeHomeCameraDefaults();
    }

    public void OnEvent(BoardEvents.BoardInitialized e) => _playerSave = e.PlayerSave;
}
