/*
 * Moves the player between screens in two ways. Home and main board share a scene, so GoHome and
 * OpenGameplayScreen switch the camera behind the closed curtain. An event board has its own
 * scene, so ExitEventBoard and OpenEventScreen start a scene load, and the methods ending in
 * AfterSceneLoad finish the switch once it is loaded. A switch sets CurrentScreen early, blocks
 * input, and ends with RaiseScreenChangeCompleted after the screen is uncovered.
 */
namespace RibbonRoom;

/// <summary>Switches between the home screen, the board and event boards.</summary>
public sealed partial class ScreenNavigator : GameComponent
{
    private const float ScreenChangeDelaySeconds = 0.25f;

    /// <summary>
    /// The current screen. As soon as a switch starts, this is the new screen. Only popups that belong to this screen open automatically.
    /// </summary>
    public ScreenType CurrentScreen { get; private set; }

    /// <summary>
    /// Looked up on each use; these two need a board scene to exist.
    /// </summary>
    private static BoardController BoardController => BoardSceneController.Instance!.BoardController;
    private static CameraController CameraController => BoardSceneController.Instance!.CameraController;
    private static LoadingScreenController LoadingScreen => GameRoot.Instance.LoadingScreenController;

    /// <summary>Handles a click on the home button.</summary>
    public void OpenMetaScreen()
    {
        // Only a strip whose scrolling is disabled stops the click. Without a strip the comparison
        // is null == false, which is false, so the click goes on.
        if (BoardController.IsEventBoard && CurrentGame.TaskStrip?.Scrolling.IsEnabled == false)
            return;
        SoundEffects.PlaySoundOfButtonPress();
        if (BoardController.IsEventBoard)
            ExitEventBoard();
        else
            GoHome();
    }

    /// <param name="onHomeShown">Called when the change of the screen is complete.</param>
    public void GoHome(bool isLevelingUp = false, Action? onHomeShown = null)
    {
        PrepareSwitchToHome();
        var save = BoardController.PlayerSave;
        var activeTaskCount = BoardController.BoardData.MakeoverData.GetActiveTasks(save.Meta).Count;
        SoundEffects.Play(SoundController.Sounds.LoadingScreen);
        EventBus<SessionAndAdEvents.HomeButtonClicked>.Raise(new(save, activeTaskCount));
        // The curtain does not wait for ShowHome. It stays closed for 0.3 seconds after the
        // callback, and the camera switches after 0.1, so a delay of 0.3 or more here would reveal
        // the old screen.
        LoadingScreen.CoverAndUncoverScreen(() => ShowHome(delaySeconds: 0.1f).FireAndForget(), OnHomeUncovered).FireAndForget();

        void OnHomeUncovered()
        {
            CameraController.RaiseScreenChangeCompleted(isLevelingUp);
            PlayScreenMusic();
            onHomeShown?.Invoke();
        }
    }

    public void ExitEventBoard()
    {
        const int noEvent = -1;
        PrepareSwitchToHome();
        PlayScreenMusic();
        // The event's id is read before StartSceneLoading replaces GameRoot's SceneData. The
        // curtain takes its theme from the larger of the two ids: leaving week 7 gives max(-1, 7)
        // = 7, so the event's theme stays on the way back.
        LoadingScreen.StartSceneLoading(
            new SceneData
            {
                PreviousSceneIndex = GameScenes.EventSceneIndex,
                SceneIndex = GameScenes.MainSceneIndex,
                BoardWeekId = noEvent,
                PreviousBoardWeekId = GameRoot.Instance.SceneData.BoardWeekId,
            }
        );
    }

    /// <summary>Shows the home screen after the main board's scene has loaded.</summary>
    public async Task OpenHomeAfterSceneLoad(bool isGameStart)
    {
        // At game start the splash screen still covers everything, so only the screen is set and
        // no input block is started.
        if (isGameStart)
            CurrentScreen = ScreenType.Meta;
        else
            PrepareSwitchToHome();
        await ShowHomeWithPendingLevelUp(isGameStart);
        await Async.Delay(isGameStart ? 0 : 0.1f, DestroyToken);
        UncoverScreen(isGameStart);
    }

    /// <summary>
    /// Opens the board. If the discovery box of the player's level is due, the box opens instead, because customers ask for its items.
    /// </summary>
    public void OpenGameplayScreen()
    {
        var isBoxShown = false;
        // If opening the box throws, isBoxShown stays false and the player still gets to the
        // board.
        if (new DiscoveryBoxGranter(BoardController.PlayerSave).IsBoxOfPlayerLevelDue)
            Log.RunAndLogErrors(() => isBoxShown = DiscoveryBoxPopup.TryOpenIfDue());
        if (isBoxShown)
            return;
        // Set only after the box check, so CurrentScreen is unchanged when the box opens instead.
        CurrentScreen = ScreenType.Gameplay;
        NotifyBoardOpening();
        InputBlocker.BlockInputForScreenChange();
        // CoverScreen leaves the curtain closed; ShowBoard opens it at its end.
        LoadingScreen.CoverScreen(() => ShowBoard(isGameStart: false).FireAndForget()).FireAndForget();
    }

    /// <summary>Shows the board after its scene has loaded.</summary>
    public void OpenBoardAfterSceneLoad(bool isGameStart)
    {
        // For an event board OnCreate has already set the screen from the scene data.
        if (!BoardController.IsEventBoard)
            CurrentScreen = ScreenType.Gameplay;
        NotifyBoardOpening();
        ShowBoard(isGameStart).FireAndForget();
    }

    /// <summary>
    /// Needs no input block of its own, because StartSceneLoading sets one.
    /// </summary>
    public void OpenEventScreen(int boardWeekId)
    {
        SoundEffects.Play(SoundController.Sounds.LoadingScreen);
        CurrentScreen = ScreenType.BoardEventGameplay;
        LoadingScreen.StartSceneLoading(
            new SceneData
            {
                PreviousSceneIndex = GameScenes.MainSceneIndex,
                SceneIndex = GameScenes.EventSceneIndex,
                BoardWeekId = boardWeekId,
            }
        );
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (GameRoot.Instance.SceneData.IsEventBoardLoaded)
            CurrentScreen = ScreenType.BoardEventGameplay;
    }

    private void PrepareSwitchToHome()
    {
        CurrentScreen = ScreenType.Meta;
        // Passes a fixed caller name, so the block carries OpenMetaScreen whichever method started
        // the switch.
        InputBlocker.BlockInputForScreenChange(nameof(OpenMetaScreen));
    }

    private static void NotifyBoardOpening()
    {
        // An event board is reported with its tag, so a tag "abc" gives "event_abc"; the main
        // board gives "gameplay".
        EventBus<AnalyticsEvents.BoardEntered>.Raise(
            new(BoardController.IsEventBoard ? "event_" + BoardController.BoardData.EventData?.EventTag : "gameplay")
        );
        CurrentGame.TaskStrip?.ScrollToEntry();
        SoundEffects.Play(SoundController.Sounds.LoadingScreen);
        EventBus<ScreenEvents.BoardScreenOpening>.Raise(new());
    }

    /// <summary>
    /// Completes one frame after the camera switch, so a caller that awaits it uncovers the screen
    /// no earlier than that.
    /// </summary>
    private async Task ShowHome(float delaySeconds, bool isGameStart = false)
    {
        await Async.Delay(delaySeconds, DestroyToken);
        CameraController.SetHomeScreenActive(isActive: true);
        CameraController.SwitchToHome(isGameStart);
        await Async.WaitForNextFrame(DestroyToken);
    }

    // The curtain opens only after the camera has switched.
    private async Task ShowBoard(bool isGameStart)
    {
        await Async.Delay(isGameStart ? 0 : ScreenChangeDelaySeconds, DestroyToken);
        // The curtain must open even if the switch fails.
        Log.RunAndLogErrors(() => CameraController.SetHomeScreenActive(isActive: false));
        // Wrapped separately, so an error while hiding home does not keep the camera from
        // switching.
        Log.RunAndLogErrors(() => CameraController.SwitchToBoard());
        await Async.WaitForNextFrame(DestroyToken);
        UncoverScreen(isGameStart);
    }

    /// <summary>
    /// Removes whatever covers the screen, the splash at game start and otherwise the curtain, and
    /// runs the same ending for both.
    /// </summary>
    private void UncoverScreen(bool isGameStart)
    {
        if (isGameStart)
            LoadingScreenController.FadeOutSplashScreen(OnUncovered).FireAndForget();
        else
            LoadingScreen.UncoverScreen(OnUncovered).FireAndForget();

        void OnUncovered()
        {
            // This navigator may be destroyed while the cover is still moving away; its music and
            // completion signal are then skipped.
            if (IsDestroyed)
                return;
            // A failure in the music must not hold back the signal that the screen change is
            // complete.
            Log.RunAndLogErrors(PlayScreenMusic);
            CameraController.RaiseScreenChangeCompleted();
        }
    }

    private static void PlayScreenMusic() => CurrentGame.SoundController?.PlayMusic(SoundController.Sounds.Meta);
}
