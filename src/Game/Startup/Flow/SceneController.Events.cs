/*
 * Forwards board events as one status change that asks for the board tasks to be updated, and
 * saves the time from the playing, paused and tutorial ticks. UpdateTick reads the keys and passes
 * most of them through DoInTurn, which runs, keeps or drops them. Escape ends in ProcessBackClick,
 * which waits briefly before it acts.
 */
namespace RibbonRoom;

// Keeps the time for the next start, tells the tasks when the board has changed, and watches the back key.
public sealed partial class SceneController
    : IEventReceiver<BoardEvent.SellItemTrial>,
        IEventReceiver<BoardEvent.RevertMove>,
        IEventReceiver<BoardEvent.RemoveItemViaSellComplete>,
        IEventReceiver<BoardEvent.BoardItemRemoveFinished>,
        IEventReceiver<BoardEvent.BubbleDestroyed>,
        IEventReceiver<BoardEvent.JellyDestroyed>,
        IEventReceiver<BoardEvent.BoardItemPositionUpdateStart>
{
    public void OnEvent(BoardEvent.SellItemTrial e) => EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);

    public void OnEvent(BoardEvent.RevertMove e) => EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);

    public void OnEvent(BoardEvent.RemoveItemViaSellComplete e) => EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);

    public void OnEvent(BoardEvent.BoardItemRemoveFinished e) => EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);

    public void OnEvent(BoardEvent.BubbleDestroyed e) => EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);

    public void OnEvent(BoardEvent.JellyDestroyed e) => EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);

    public void OnEvent(BoardEvent.BoardItemPositionUpdateStart e)
    {
        // The comparison relies on the declared order of PositionUpdateType: values after SWAP
        // refresh the tasks, while SWAP and those before it do not, except SPAWN. A new member's
        // place in the enum therefore decides whether it counts.
        if (e.Type is ItemController.PositionUpdateType.SPAWN or > ItemController.PositionUpdateType.SWAP)
            EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);
    }

    public async Task ProcessBackClick()
    {
        await Async.Delay(0.1f, Life);
        // Tested after the delay, because a loading screen may have appeared in those 0.1 seconds.
        // The pattern also rejects a missing board controller.
        if (MasterController.Instance.IsLoadingScreensActive() || BoardController is not { IsInitialized: true })
            return;
        Node.Get<BackButtonController>()?.GoBack(this);
    }

    protected override void UpdatePlayingTick() => SaveTime();

    protected override void UpdatePausedTick() => SaveTime();

    protected override void UpdateTutorialTick() => SaveTime();

    protected override void UpdateTick()
    {
        if (Keyboard.WentDown(Key.Escape))
            DoInTurn(GoBack);
        if (Keyboard.WentDown(Key.Enter) || Keyboard.WentDown(Key.Space))
            DoInTurn(Button.AnswerKey);
        if (Keyboard.WentDown(Key.F3) && !Pointer.Blocked)
            TaskDebuggerPopup.Open();
    }

    private void GoBack() => ProcessBackClick().Forget();

    /// <summary>A key that comes while the player has to wait is kept like a tap, but none is meant for the next screen.</summary>
    private static void DoInTurn(Action key)
    {
        // With free input the key acts at once. With blocked input it is handed to Pointer, unless
        // a loading screen is active: then it is dropped, so an Escape pressed during loading does
        // not leave the screen that follows.
        if (!Pointer.Blocked)
            key();
        else if (!MasterController.Instance.IsLoadingScreensActive())
            Pointer.Keep(key);
    }

    private void SaveTime()
    {
        // Ticks can arrive before the board has its data; nothing is saved then.
        if (BoardController is { BoardData: not null } board)
            MasterController.Instance.SaveTime(board);
    }
}
