using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>Opens the first screen of a board scene as soon as everything that the screen needs is ready.</summary>
public sealed class FirstScreenOpener
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<ScreenEvents.HomeCharacterInitialized>,
        IEventReceiver<CustomerTaskEvents.TaskCardsInitialized>,
        IEventReceiver<HomeScreenEvents.MainSceneOpened>
{
    private const float SecondsForBoardItemsToSettle = 0.2f;

    private bool _isOpeningStarted,
        _isBoardReady,
        _isHomeCharacterInitialized,
        _isHomeScreenReady,
        _areTaskCardsInitialized;

    private static ScreenNavigator Navigator => BoardSceneController.Instance!.ScreenNavigator;

    private static bool WasPreviousSceneSplash => GameRoot.Instance.SceneData.PreviousSceneIndex == GameScenes.SplashSceneIndex;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (_isOpeningStarted)
            return;
        _isOpeningStarted = true;
        var boardReady = WaitUntilBoardReady();
        if (e.EventEntity != null)
            OpenEventBoard(boardReady).FireAndForget();
        else
            OpenMainBoard(e.PlayerSave, boardReady).FireAndForget();
    }

    public void OnEvent(ScreenEvents.HomeCharacterInitialized e) => _isHomeCharacterInitialized = true;

    public void OnEvent(CustomerTaskEvents.TaskCardsInitialized e) => _areTaskCardsInitialized = true;

    public void OnEvent(HomeScreenEvents.MainSceneOpened e)
    {
        _isHomeScreenReady = true;
        PreloadHomeScreen();
        if (_isBoardReady)
            SetPlayButtonEnabled(isEnabled: true);
    }

    private static void PreloadHomeScreen()
    {
        // Renders the pictures of the home screen on other CPU cores while the board is built, so that the home screen opens faster. This
        // is not needed if the game opens on the board.
        if (ShouldStartOnBoard(CurrentGame.Player!))
            return;
        var homeScreen = BoardSceneController.Instance!.CameraController.HomeScreen;
        if (homeScreen != null)
            _ = PixelPreloader.PreloadNode(homeScreen);
    }

    private async Task WaitUntilBoardReady()
    {
        // The items on the board need some time to settle. If the splash screen still hides them, one frame is enough.
        if (WasPreviousSceneSplash)
            await Async.WaitForNextFrame(DestroyToken);
        else
            await Async.Delay(SecondsForBoardItemsToSettle, DestroyToken);
        _isBoardReady = true;
        if (_isHomeScreenReady)
            SetPlayButtonEnabled(isEnabled: true);
    }

    private static async Task OpenEventBoard(Task boardReady)
    {
        await boardReady;
        BoardSceneController.Instance!.BoardScreenView.CoinButton.Interactable = false;
        Navigator.OpenBoardAfterSceneLoad(WasPreviousSceneSplash);
    }

    private async Task OpenMainBoard(PlayerSave playerSave, Task boardReady)
    {
        // Waits one frame, until all other listeners have handled the BoardInitialized event.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => _isHomeCharacterInitialized, DestroyToken);
        LogManager.LogAlways("Initialized with Initialize Board");

        if (ShouldStartOnBoard(playerSave))
        {
            await boardReady;
            await Async.WaitUntil(() => _isHomeScreenReady && _areTaskCardsInitialized, DestroyToken);
            Navigator.OpenBoardAfterSceneLoad(WasPreviousSceneSplash);
            return;
        }

        if (!_isHomeScreenReady || !_isBoardReady)
            SetPlayButtonEnabled(isEnabled: false);
        SavedTutorialRepair.CompleteInterruptedBubbleTutorial(playerSave);
        Navigator.OpenHomeAfterSceneLoad(WasPreviousSceneSplash).FireAndForget();
    }

    /// <summary>
    /// True if the game must open on the board instead of the home screen. False if a level-up was being shown when the game was closed,
    /// because only the home screen can show it again.
    /// </summary>
    private static bool ShouldStartOnBoard(PlayerSave playerSave) =>
        (playerSave.ShouldOpenBoardAtGameStart() || RestartTransition.Current.WasBoardShownBeforeRestart)
        && GameRoot.Instance.SceneData.PreviousSceneIndex != GameScenes.EventSceneIndex
        && !playerSave.User.IsLevelUpPending();

    private static void SetPlayButtonEnabled(bool isEnabled, [CallerMemberName] string caller = "") =>
        BoardSceneController.Instance!.HomeScreenService?.SetPlayButtonEnabled(isEnabled, $"{nameof(FirstScreenOpener)}.{caller}");
}
