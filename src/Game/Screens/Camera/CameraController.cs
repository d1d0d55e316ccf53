namespace RibbonRoom;

/// <summary>The switch between the home screen and the board, each of which has a camera of its own.</summary>
public partial class CameraController : SceneService<CameraController>, IEventReceiver<BoardEvent.InitializeBoard>
{
    public Camera GameplayCamera = null!;
    public Camera? MetaCamera;
    public Node? MetaScreen;

    private BoardEntity? _boardEntity;

    public static Camera GetCurrentCamera() => Camera.Current!;

    public virtual bool IsGameplayCameraActive() => Camera.Current == GameplayCamera;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Starting at home makes the first way to the board a switch that is announced like any other.
        Camera.Current = MetaCamera ?? GameplayCamera;
        RememberMetaDefaults();
    }

    public void OnEvent(BoardEvent.InitializeBoard e) => _boardEntity = e.BoardEntity;

    public void ArrangeMetaScreen(bool enable)
    {
        if (MetaScreen == null)
            return;
        MetaScreen.SetActive(enable);
        EventBus<MetaEvent.MetaEnabled>.Raise(new(enable, _boardEntity!));
    }

    public virtual void ActivateGameplayScreen()
    {
        if (IsGameplayCameraActive())
            return;
        Camera.Current = GameplayCamera;
        MetaScreen?.SetActive(false);
        AnnounceSwitch();
    }

    public void ActivateMetaScreen(bool isAppOpen)
    {
        if (MetaCamera == null || (!isAppOpen && Camera.Current == MetaCamera))
            return;
        Camera.Current = MetaCamera;
        AnnounceSwitch();
    }

    /// <summary>The curtain has opened after a switch.</summary>
    public void AnnounceArrival(bool levelUp = false)
    {
        LogManager.Log("SendCameraChangedEvent isCompleted: True");
        ScreenInput.EndScreenChange();
        EventBus<CameraEvent.CameraChangeCompleted>.Raise(new(this, GetCurrentCamera(), levelUp));
        if (GetScreenName() is { } name)
            EventBus<ReportEvent.ScreenView>.Raise(new(name));
        EventBus<CameraEvent.CameraChangeCompletedPostEvent>.Raise(new(this, GetCurrentCamera()));
    }

    private void AnnounceSwitch()
    {
        LogManager.Log("SendCameraChangedEvent isCompleted: False");
        EventBus<CameraEvent.CameraChangedRequest>.Raise(new(this, GetCurrentCamera()));
    }

    private string? GetScreenName() =>
        MasterController.Instance.SceneData switch
        {
            { SceneIndex: GameScene.EventSceneIndex } scene => $"board_event_{scene.EventIndex}",
            { SceneIndex: GameScene.MainSceneIndex } => IsGameplayCameraActive() ? "board_main" : "meta_main",
            _ => null,
        };
}
