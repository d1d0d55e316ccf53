namespace RibbonRoom;

/// <summary>Switches between the home screen, the board and event boards, behind the curtain.</summary>
public sealed partial class ScreenNavigator : BaseSubscriberService, IEventReceiver<CanvasEvent.OpenEventScreen>
{
    private const float CameraDelay = 0.25f;

    /// <summary>Changes when a switch begins. Only popups that belong on this screen open by themselves.</summary>
    public ScreenType CurrentScreen { get; private set; }

    private static BoardController Board => SceneController.Instance!.BoardController;
    private static CameraController Cameras => SceneController.Instance!.CameraController;
    private static LoadingScreenController Curtain => MasterController.Instance.LoadingScreenController;

    /// <summary>What the home button does.</summary>
    public void OpenMetaScreen()
    {
        if (Board.IsEventBoard && Board.GetBoardTaskController()?.IsScrollable() == false)
            return;
        SoundRaiser.RaiseButtonPress();
        if (Board.IsEventBoard)
            LeaveEventBoard();
        else
            GoHome();
    }

    /// <param name="forTask">The next step of the makeover begins there.</param>
    public void GoHome(bool levelUp = false, bool forTask = false)
    {
        BeginWayHome();
        var (record, metaData) = (Board.BoardEntity, Board.BoardData.MetaData);
        SoundRaiser.Raise(SoundController.Sounds.LoadingScreen);
        EventBus<SDKEvents.HomeClick>.Raise(new(record, metaData.GetActiveMetaTaskItems(record.Meta).Count));
        Curtain.CloseAndOpen(() => ShowHome(0.1f).Forget(), Arrive).Forget();

        void Arrive()
        {
            Cameras.AnnounceArrival(levelUp);
            PlayScreenMusic();
            if (!forTask || metaData.GetActiveMetaTaskItem(record.Meta) is not { } task)
                return;
            if (record.Meta.WaitingNewCharacter || record.User.Coin < task.CoinAmount)
                return;
            CurrentGame.Home?.EnterTask(task);
        }
    }

    public void LeaveEventBoard()
    {
        BeginWayHome();
        PlayScreenMusic();
        Curtain.StartSceneLoading(
            new SceneData
            {
                PreviousSceneIndex = GameScene.EventSceneIndex,
                SceneIndex = GameScene.MainSceneIndex,
                EventIndex = -1,
                PreviousSceneData = MasterController.Instance.SceneData.EventIndex,
            }
        );
    }

    /// <summary>The main board's scene has loaded, and the player finds herself at home.</summary>
    public async Task StartAtHome(bool isAppOpen)
    {
        if (isAppOpen)
            CurrentScreen = ScreenType.Meta;
        else
            BeginWayHome();
        await OpenWaitingLevelUpPopup(isAppOpen);
        await Async.Delay(isAppOpen ? 0 : 0.1f, Life);
        OpenLoadingScreen(isAppOpen);
    }

    public void OpenGameplayScreen()
    {
        CurrentScreen = ScreenType.Gameplay;
        AnnounceBoard();
        ScreenInput.BeginScreenChange();
        Curtain.Close(() => ShowBoard(isAppOpen: false).Forget()).Forget();
    }

    /// <summary>A board's scene has loaded, and the player finds herself on it.</summary>
    public void StartOnBoard(bool isAppOpen)
    {
        if (!Board.IsEventBoard)
            CurrentScreen = ScreenType.Gameplay;
        AnnounceBoard();
        ShowBoard(isAppOpen).Forget();
    }

    public void OpenEventScreen(int index)
    {
        SoundRaiser.Raise(SoundController.Sounds.LoadingScreen);
        CurrentScreen = ScreenType.BoardEventGameplay;
        Curtain.StartSceneLoading(
            new SceneData
            {
                PreviousSceneIndex = GameScene.MainSceneIndex,
                SceneIndex = GameScene.EventSceneIndex,
                EventIndex = index,
            }
        );
    }

    public void OnEvent(CanvasEvent.OpenEventScreen e) => OpenEventScreen(e.Index);

    protected override void OnCreate()
    {
        base.OnCreate();
        ServiceLocator.Instance.Register(this);
        if (MasterController.Instance.IsEventScene())
            CurrentScreen = ScreenType.BoardEventGameplay;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ServiceLocator.Instance.Unregister<ScreenNavigator>();
    }

    private void BeginWayHome()
    {
        CurrentScreen = ScreenType.Meta;
        ScreenInput.BeginScreenChange(nameof(OpenMetaScreen));
    }

    private static void AnnounceBoard()
    {
        EventBus<ReportEvent.BoardEnter>.Raise(new(Board.IsEventBoard ? "event_" + Board.BoardData.EventData?.EventTag : "gameplay"));
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new());
        SoundRaiser.Raise(SoundController.Sounds.LoadingScreen);
        EventBus<CanvasEvent.OpenGameplayRequest>.Raise(new());
    }

    private async Task ShowHome(float delaySeconds, bool isAppOpen = false)
    {
        await Async.Delay(delaySeconds, Life);
        Cameras.ArrangeMetaScreen(enable: true);
        Cameras.ActivateMetaScreen(isAppOpen);
        await Async.NextFrame(Life);
    }

    // The curtain stays closed until the camera has changed.
    private async Task ShowBoard(bool isAppOpen)
    {
        await Async.Delay(isAppOpen ? 0 : CameraDelay, Life);
        Cameras.ArrangeMetaScreen(enable: false);
        Cameras.ActivateGameplayScreen();
        await Async.NextFrame(Life);
        OpenLoadingScreen(isAppOpen);
    }

    private void OpenLoadingScreen(bool isAppOpen)
    {
        (isAppOpen ? LoadingScreenController.FinishSplash(Arrive) : Curtain.Open(Arrive)).Forget();

        void Arrive()
        {
            if (IsDestroyed)
                return;
            PlayScreenMusic();
            Cameras.AnnounceArrival();
        }
    }

    private static void PlayScreenMusic() => CurrentGame.Sound?.PlayMusic(SoundController.Sounds.Meta);
}
