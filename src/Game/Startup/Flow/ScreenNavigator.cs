namespace RibbonRoom.Startup;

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
        OpenMetaScreen(inScreenTransition: !Board.IsEventBoard);
    }

    public void OpenMetaScreen(bool inScreenTransition, bool levelUp = false, bool isAppOpen = false, bool fromMetaTask = false)
    {
        CurrentScreen = ScreenType.Meta;
        if (!isAppOpen)
            ScreenInput.BeginScreenChange();
        if (inScreenTransition)
            GoHome(levelUp, fromMetaTask);
        else if (Board.IsEventBoard)
            LeaveEventBoard();
        else
            StartAtHome(isAppOpen).Forget();
    }

    public void OpenGameplayScreen(bool inScreenTransition = true, bool appOpen = false, bool isEvent = false)
    {
        if (!isEvent)
            CurrentScreen = ScreenType.Gameplay;
        EventBus<ReportEvent.BoardEnter>.Raise(new(Board.IsEventBoard ? "event_" + Board.BoardData.EventData?.EventTag : "gameplay"));
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new());
        SoundRaiser.Raise(SoundController.Sounds.LoadingScreen);
        EventBus<CanvasEvent.OpenGameplayRequest>.Raise(new(isEvent));
        if (inScreenTransition)
        {
            ScreenInput.BeginScreenChange();
            Curtain.ShowLoading(() => RevealBoard(appOpen: false).Forget(), secondAnimation: null, dontOpenAuto: true);
        }
        else
            RevealBoard(appOpen).Forget();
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
            },
            appOpen: false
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

    private void GoHome(bool levelUp, bool fromMetaTask)
    {
        var (record, metaData) = (Board.BoardEntity, Board.BoardData.MetaData);
        SoundRaiser.Raise(SoundController.Sounds.LoadingScreen);
        EventBus<SDKEvents.HomeClick>.Raise(new(record, metaData.GetActiveMetaTaskItems(record.Meta).Count));
        Curtain.ShowLoading(() => ArrangeMetaScreenWithDelay(0.1f, enable: true, isAppOpen: false).Forget(), Arrive, dontOpenAuto: false);

        void Arrive()
        {
            EventBus<MetaEvent.MetaOpened>.Raise(new(fromMetaTask));
            Cameras.SendCameraChangedEvent(isCompleted: true, levelUp);
            PlayScreenMusic();
            if (!fromMetaTask || metaData.GetActiveMetaTaskItem(record.Meta) is not { } task)
                return;
            if (record.Meta.WaitingNewCharacter || record.User.Coin < task.CoinAmount)
                return;
            Live.Home?.EnterTask(task);
        }
    }

    private static void LeaveEventBoard()
    {
        PlayScreenMusic();
        Curtain.StartSceneLoading(
            new SceneData
            {
                PreviousSceneIndex = GameScene.EventSceneIndex,
                SceneIndex = GameScene.MainSceneIndex,
                EventIndex = -1,
                PreviousSceneData = MasterController.Instance.SceneData.EventIndex,
            },
            appOpen: false
        );
    }

    private async Task StartAtHome(bool isAppOpen)
    {
        await OpenWaitingLevelUpPopup(isAppOpen);
        await Async.Delay(0.1f, Life);
        OpenLoadingScreen(isAppOpen);
    }

    // The curtain stays closed until the camera has changed.
    private async Task RevealBoard(bool appOpen)
    {
        await ArrangeMetaScreenWithDelay(appOpen ? 0 : CameraDelay, enable: false, isAppOpen: false);
        OpenLoadingScreen(appOpen);
    }

    private async Task ArrangeMetaScreenWithDelay(float delaySeconds, bool enable, bool isAppOpen)
    {
        await Async.Delay(delaySeconds, Life);
        Cameras.ArrangeMetaScreen(enable);
        if (enable)
            Cameras.ActivateMetaScreen(isAppOpen);
        else
            Cameras.ActivateGameplayScreen();
        await Async.NextFrame(Life);
    }

    private void OpenLoadingScreen(bool appOpen) =>
        Curtain.LoadingScreenOpen(
            () =>
            {
                if (IsDestroyed)
                    return;
                PlayScreenMusic();
                Cameras.SendCameraChangedEvent(isCompleted: true, levelUp: false);
            },
            inSceneTransition: false,
            appOpen
        );

    private static void PlayScreenMusic() => Live.Sound?.PlayMusic(SoundController.Sounds.Meta);
}
