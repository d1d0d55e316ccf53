/*
 * Chooses between the home camera and the board camera, with Camera.Current as the only record of
 * which screen is shown. A switch sets that camera and raises ScreenChangeStarted. The caller must
 * later call RaiseScreenChangeCompleted, which ends the input block and lets popups appear. Scenes
 * without a home camera start on the board, and SwitchToHome does nothing there.
 */
namespace RibbonRoom;

/// <summary>Switches between the home screen and the board, which have separate cameras.</summary>
public partial class CameraController : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public Camera BoardCamera = null!;
    public Camera? HomeCamera;
    public Node? HomeScreen;
    public ScreenSpaceRoot? HomeCanvas,
        HomeOverlayCanvas;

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

    public void SetHomeScreenActive(bool isActive)
    {
        if (HomeScreen == null)
            return;
        HomeScreen.SetActive(isActive);
        EventBus<HomeScreenEvents.HomeScreenToggled>.Raise(new(isActive, _playerSave!));
    }

    public virtual void SwitchToBoard()
    {
        // A repeated call raises no second start event.
        if (IsBoardCameraActive())
            return;
        Camera.Current = BoardCamera;
        HomeScreen?.SetActive(false);
        RaiseScreenChangeStarted();
    }

    public void SwitchToHome(bool isAppStart)
    {
        // At app start the home camera is already current from OnCreate, so without this exception
        // the first switch would return and raise nothing.
        if (HomeCamera == null || (!isAppStart && Camera.Current == HomeCamera))
            return;
        Camera.Current = HomeCamera;
        RaiseScreenChangeStarted();
    }

    /// <summary>Raises the events that follow a completed change between home screen and board.</summary>
    public void RaiseScreenChangeCompleted(bool isAfterLevelUp = false)
    {
        LogManager.Log("SendCameraChangedEvent isCompleted: True");
        // The block ends before the events, so receivers run without it. ScreenReadyForPopups
        // comes last, after the receivers of ScreenChangeCompleted have been called.
        InputBlocker.EndInputBlockOfScreenChange();
        EventBus<ScreenChangeEvents.ScreenChangeCompleted>.Raise(new(this, GetCurrentCamera(), isAfterLevelUp));
        if (GetScreenNameForAnalytics() is { } name)
            EventBus<AnalyticsEvents.ScreenViewed>.Raise(new(name));
        EventBus<ScreenChangeEvents.ScreenReadyForPopups>.Raise(new(this, GetCurrentCamera()));
    }

    private void RaiseScreenChangeStarted()
    {
        LogManager.Log("SendCameraChangedEvent isCompleted: False");
        EventBus<ScreenChangeEvents.ScreenChangeStarted>.Raise(new(this, GetCurrentCamera()));
    }

    /// <summary>
    /// An event scene with BoardWeekId 12 gives "board_event_12". The main scene depends on the
    /// current camera, so the switch must come first. Other scenes give null, and no screen view is
    /// reported.
    /// </summary>
    private string? GetScreenNameForAnalytics() =>
        GameRoot.Instance.SceneData switch
        {
            { SceneIndex: GameScenes.EventSceneIndex } scene => $"board_event_{scene.BoardWeekId}",
            { SceneIndex: GameScenes.MainSceneIndex } => IsBoardCameraActive() ? "board_main" : "meta_main",
            _ => null,
        };
}
