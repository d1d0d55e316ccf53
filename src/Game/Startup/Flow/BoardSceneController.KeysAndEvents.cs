/*
 * Forwards changes of the board's items as one notification, polls the keyboard, and saves when
 * the board was last played. UpdateEveryFrame hands the key actions to RunOrQueueKeyAction, which
 * runs, queues or drops them. Escape leads through StartBackNavigation to OnBackPressed, which
 * waits briefly, checks the scene again and lets BackKeyController decide what to close. The
 * update methods for playing, paused and tutorial all end in the same save.
 */
namespace RibbonRoom;

public sealed partial class BoardSceneController
    : IEventReceiver<BoardEvents.SellItem>,
        IEventReceiver<BoardEvents.ItemReturnToCellStarted>,
        IEventReceiver<BoardEvents.ItemSold>,
        IEventReceiver<BoardEvents.ItemRemovalFinished>,
        IEventReceiver<BoardEvents.BubbleDestroyed>,
        IEventReceiver<BoardEvents.JellyDestroyed>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>
{
    public void OnEvent(BoardEvents.SellItem e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemReturnToCellStarted e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemSold e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemRemovalFinished e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.BubbleDestroyed e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.JellyDestroyed e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        // SPAWN is named on its own, and the other types pass by numeric value, so the order of
        // the enum members matters here. A SWAP placement raises nothing.
        if (e.PlacementType is ItemController.PlacementType.SPAWN or > ItemController.PlacementType.SWAP)
            EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
    }

    public async Task OnBackPressed()
    {
        await Async.Delay(0.1f, DestroyToken);
        // Checked after the delay and not before it, so a loading screen that appears within the
        // 0.1 seconds still stops the back step.
        if (GameRoot.Instance.IsLoadingScreenActive() || BoardController is not { IsInitialized: true })
            return;
        Node.GetComponent<BackKeyController>()?.GoBack(this);
    }

    protected override void UpdateWhilePlaying() => SaveLastPlayedTimeOfBoard();

    protected override void UpdateWhilePaused() => SaveLastPlayedTimeOfBoard();

    protected override void UpdateDuringTutorial() => SaveLastPlayedTimeOfBoard();

    protected override void UpdateEveryFrame()
    {
        if (Keyboard.WasPressed(Key.Escape))
            RunOrQueueKeyAction(StartBackNavigation);
        // Joined in one condition, so pressing both keys in the same frame clicks only once.
        if (Keyboard.WasPressed(Key.Enter) || Keyboard.WasPressed(Key.Space))
            RunOrQueueKeyAction(Button.ClickTopmostButtonForAnyKey);
        // Unlike the other keys, F3 is not queued: a press during an input block is lost.
        if (Keyboard.WasPressed(Key.F3) && !Pointer.IsBlocked)
            TaskDebugPopup.Open();
    }

    private void StartBackNavigation() => OnBackPressed().FireAndForget();

    /// <summary>
    /// Runs the action of a pressed key. While the input is blocked, the action is queued like a tap. While the game switches between
    /// screens, the key press is ignored, because it was meant for the previous screen.
    /// </summary>
    private static void RunOrQueueKeyAction(Action keyAction)
    {
        if (!Pointer.IsBlocked)
            keyAction();
        else if (!GameRoot.Instance.IsLoadingScreenActive())
            Pointer.QueueTapOrKeyPress(keyAction);
    }

    private void SaveLastPlayedTimeOfBoard()
    {
        // The pattern also fails if BoardController itself is null, so nothing is saved until the
        // board has its data.
        if (BoardController is { BoardData: not null } board)
            GameRoot.Instance.SaveLastPlayedTimeOfBoard(board);
    }
}
