/*
 * Collects readiness signals from events and opens the first screen once. InitializeBoard starts
 * the settling wait and, beside it, the path for an event board or the main board. The main path
 * then chooses between board and home, and each path awaits only the signals its screen needs. The
 * play button of home is enabled when both the board has settled and the home pages exist,
 * whichever comes last.
 */
using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>Opens a board scene's first screen, as soon as what that screen needs is ready.</summary>
public sealed class ScreenBuilder
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<CanvasEvent.CharacterInitialized>,
        IEventReceiver<TaskEvent.BoardTasksSpawned>,
        IEventReceiver<MetaEvent.MainSceneOpened>
{
    private const float SettleSeconds = 0.2f;

    /// <summary>
    /// These flags only go from false to true, so an event that arrives before its waiter is not
    /// lost.
    /// </summary>
    private bool _initStarted,
        _boardInitialized,
        _isCharacterInitialized,
        _metaPagesInitialized,
        _tasksInitialized;

    private static ScreenNavigator Navigator => SceneController.Instance!.ScreenNavigator;

    private static bool IsFromSplash => MasterController.Instance.SceneData.PreviousSceneIndex == GameScene.SplashSceneIndex;

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        // A repeated event must not open a second screen.
        if (_initStarted)
            return;
        _initStarted = true;
        // Started before the path is chosen, so settling runs alongside the other waits instead of
        // adding to them.
        var settled = Settle();
        (e.EventEntity != null ? OpenEventBoard(settled) : OpenMainBoard(e.BoardEntity, settled)).Forget();
    }

    public void OnEvent(CanvasEvent.CharacterInitialized e) => _isCharacterInitialized = true;

    public void OnEvent(TaskEvent.BoardTasksSpawned e) => _tasksInitialized = true;

    public void OnEvent(MetaEvent.MainSceneOpened e)
    {
        _metaPagesInitialized = true;
        // While the board is built, other cores make the pixels of home. A new player, who has no record yet, sees the board first.
        if (CurrentGame.Player is { } record && !StartsOnBoard(record) && SceneController.Instance!.CameraController.MetaScreen is { } home)
            _ = PixelPreloader.Prepare(home);
        // Settle makes the mirrored check. If the pages open after 0.1 seconds of a 0.2 second
        // wait, Settle enables the button; if they open after 0.5 seconds, this line does.
        if (_boardInitialized)
            TogglePlayButton(enable: true);
    }

    private async Task Settle()
    {
        // Behind the splash nobody sees it settle.
        await (IsFromSplash ? Async.NextFrame(Life) : Async.Delay(SettleSeconds, Life));
        _boardInitialized = true;
        if (_metaPagesInitialized)
            TogglePlayButton(enable: true);
    }

    private static async Task OpenEventBoard(Task settled)
    {
        // An event board waits for nothing else: neither the character nor the tasks nor the home
        // pages.
        await settled;
        SceneController.Instance!.GameplayScaledCanvasView.CoinBackground.Interactable = false;
        Navigator.StartOnBoard(IsFromSplash);
    }

    private async Task OpenMainBoard(BoardEntity record, Task settled)
    {
        // Everybody else hears of the board first.
        await Async.NextFrame(Life);
        await Async.Until(() => _isCharacterInitialized, Life);
        LogManager.LogToAll("Initialized with Initialize Board");

        if (StartsOnBoard(record))
        {
            await settled;
            // The home path does not wait for these two; it opens with the play button disabled if
            // the pages are missing.
            await Async.Until(() => _metaPagesInitialized && _tasksInitialized, Life);
            Navigator.StartOnBoard(IsFromSplash);
            return;
        }

        // Skipped when both flags are set, because nothing would enable the button again
        // afterwards.
        if (!_metaPagesInitialized || !_boardInitialized)
            TogglePlayButton(enable: false);
        // A record that has finished Bubble but not PopBubble gets PopBubble marked as completed
        // before home opens.
        if (record.IsTutorialStepCompleted(TutorialIndex.Bubble) && !record.IsTutorialStepCompleted(TutorialIndex.PopBubble))
            record.AddToCompletedTutorials(TutorialIndex.PopBubble);
        Navigator.StartAtHome(IsFromSplash).Forget();
    }

    /// <summary>Only the home screen shows a level-up that was open when the game closed.</summary>
    private static bool StartsOnBoard(BoardEntity record) =>
        (record.StartWithGameplay() || RestartState.WasBoard)
        && MasterController.Instance.SceneData.PreviousSceneIndex != GameScene.EventSceneIndex
        && !record.User.TempLevelUpPopupInfo.Set;

    /// <summary>
    /// Does nothing on an event board, where MetaContextService is null.
    /// </summary>
    private static void TogglePlayButton(bool enable, [CallerMemberName] string caller = "") =>
        SceneController.Instance!.MetaContextService?.TogglePlayButton(enable, $"{nameof(ScreenBuilder)}.{caller}");
}
