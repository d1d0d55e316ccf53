/*
 * Carries a served task from the click to the moment new tasks appear. Serve settles the task
 * first and plays the item flight afterwards, then raises an event that the items have arrived.
 * The follow-up puts the card away and brings in new tasks, an ad or a rating request. If the task
 * completed a level, new tasks may be held back until ProcessLevelUpDismiss. Cards are locked at
 * the start of Serve and unlocked at the end of either path.
 */
namespace RibbonRoom.Tasks;

public partial class BoardTaskController
{
    private const float RequestDelay = 0.4f;
    private const float RequestDelayBeforeInterstitial = 1.1f;

    private static AdController? Ads => AdController.Instance;

    public async Task Serve(BoardTaskItemController card)
    {
        var (board, task) = (GetBoard()!, card.BoardTaskItem);
        var served = ServedTask.Settle(task, _boardEntity!, _boardData, _eventEntity);
        // Keeps a lock that is already set. For a dynamic task, the follow-up releases it again.
        LockSpawningDynamicTask |= task.BoardTaskType is BoardTaskType.Dynamic or BoardTaskType.GemIndex;
        board.IsLevelUp = served.CompletesLevel;
        if (served.CompletesLevel)
            SceneController.Instance!.ScreenNavigator.HoldUntilLevelUp();
        SetInteractableScrollableItemsStatus(false);
        card.ShowServed();
        // Whoever wanted the same things sees at once that they are gone.
        UpdateBoardTasks();
        board.ArrangeCells();
        // A using statement accepts null, so input is held during the flight for special tasks
        // only.
        using (task.BoardTaskType == BoardTaskType.Special ? ScreenInput.Hold(this) : null)
        {
            await board.FlyToCard(served.Places, card);
            card.Thank(served.ChapterReward);
        }
        PopupManager.InvokeDuePopups();
        EventBus<TaskEvent.TaskDoneBoardItemsMoveCompleted>.Raise(new(task, card.CoinAppearParent));
    }

    private async Task ProcessTaskDoneBoardItemDisappearFinish(BoardTaskItem task)
    {
        var type = task.BoardTaskType;
        var card = BoardTaskItemControllers.Find(candidate => candidate.BoardTaskItem == task);
        // True if a level-up is pending and the card of a default, gem index or time-limited task
        // was found. New tasks and unlocking are then left to ProcessLevelUpDismiss.
        bool holdsBack = _levelUp && card != null && type is BoardTaskType.Default or BoardTaskType.GemIndex or BoardTaskType.TimeLimited;
        try
        {
            if (_levelUp && type is not (BoardTaskType.Dynamic or BoardTaskType.Sweeper))
                SetCardsClickable(false);

            // The strip hears the same event, and needs the card in its row to start the slide.
            await Async.NextFrame(Life);
            // The card may be missing, or may have been destroyed during the awaited frame.
            if (card.IsAlive())
                _strip.PutAway(card);
            await Async.Until(() => IsSpawnReady, Life);
            if (holdsBack || card == null || type == BoardTaskType.Special)
            {
                RefreshScrollableArea(true);
            }
            else
            {
                await ProcessTaskAddition(task);
            }
            if (!holdsBack)
                EventBus<TaskEvent.TaskDoneNewTasksAppeared>.Raise(new(task));
        }
        finally
        {
            // Stands in the finally block so that the lock is released and the waiting time begins
            // even if a wait above is cancelled or fails.
            if (type == BoardTaskType.Dynamic)
                (LastDynamicTaskDoneAt, LockSpawningDynamicTask) = (DateUtils.CurrentMillisecond(), false);
            // While another card is completed, the cards stay locked, and the follow-up of that
            // task can unlock them.
            if (!holdsBack && !IsDestroyed && !BoardTaskItemControllers.Exists(other => other.IsCompleted))
            {
                LogManager.Log($"[TaskButton] ProcessTaskDone safety net: Re-enabling interactable for {type} task {task.TaskNo}");
                SetInteractableScrollableItemsStatus(true);
            }
        }
    }

    private async Task ProcessTaskAddition(BoardTaskItem completed)
    {
        var type = completed.BoardTaskType;
        // Decided before the new cards appear, because the delay, the rating request and the ad
        // all depend on the same answer. Without an ad controller it is false.
        bool canInterstitialBeShown = Ads?.CanInterstitialBeShown(false, type is not (BoardTaskType.Dynamic or BoardTaskType.Sweeper))
            ?? false;
        bool isQuiet = await ShowOpenTasks();
        await Async.Delay(canInterstitialBeShown && type != BoardTaskType.Sweeper ? RequestDelayBeforeInterstitial : RequestDelay, Life);
        ArrangeRateUsNative(!isQuiet || canInterstitialBeShown);
        if (canInterstitialBeShown)
            Ads?.ShowInterstitial(type == BoardTaskType.Dynamic ? ReportEvent.TriggerPrefix.DynamicTask : ReportEvent.TriggerPrefix.Board);
        else
            Ads?.PassOverInterstitial();
    }

    private void ArrangeRateUsNative(bool rateUsPopupWontBeShown)
    {
        if (Ads is not { } ads)
            return;
        // If the popup is ruled out, the ad controller decides whether to ask and whether to
        // queue. Otherwise asking is allowed, but without queueing.
        var (mayAsk, enqueue) = rateUsPopupWontBeShown ? ads.ShowRateUsPopupPermissions() : (true, false);
        if (mayAsk && GameState != SceneController.State.TUTORIAL && _eventEntity == null)
            NativeRateUsController.Current?.AskIfDue(enqueue: enqueue);
    }

    private void ProcessLevelUpDismiss()
    {
        // Cleared even if no board is open, so that the next served task is not held back by an
        // old level-up.
        _levelUp = false;
        if (_boardEntity == null)
            return;
        SetInteractableScrollableItemsStatus(true);
        // Where the level has left nobody, the written tasks go on.
        var state = GetBoardTaskEntity();
        // Event boards count by their step, others by the player's level.
        if (state is { ActiveTasks: [], DynamicTaskEnabled: false })
            state.FillFromUpcomingTasks(_boardEntity, _eventEntity?.Step ?? _boardEntity.User.Level, null);
        UpdateBoardTasks();
        ShowNewcomers();
    }
}
