namespace RibbonRoom.Tasks;

public partial class BoardTaskController
{
    private const float RequestDelay = 0.4f;
    private const float RequestDelayBeforeInterstitial = 1.1f;

    // Both lists gather instead of being replaced: a quick player completes the next task before the last card has left.
    private readonly List<BoardTaskItem> _addedTasksAfterTaskCompletion = [];
    private readonly List<BoardTaskItem> _tmpNewTasks = [];

    private static AdController? Ads => AdController.Instance;

    public void SetAddedTasksAfterTaskCompletion(List<BoardTaskItem>? addedTasks) =>
        _addedTasksAfterTaskCompletion.AddRange(addedTasks ?? []);

    public void SendReportsAfterTaskCompletion(BoardTaskItem completedTask) =>
        TaskAnalytics.SendDone(completedTask, _boardEntity!, _eventEntity);

    private static List<BoardTaskItem> TakeAll(List<BoardTaskItem> tasks)
    {
        List<BoardTaskItem> taken = [.. tasks];
        tasks.Clear();
        return taken;
    }

    private async Task ProcessTaskDoneBoardItemDisappearFinish(BoardTaskItem task)
    {
        var type = task.BoardTaskType;
        var card = BoardTaskItemControllers.Find(candidate => candidate.BoardTaskItem == task);
        bool holdsBack = _levelUp && card != null && type is BoardTaskType.Default or BoardTaskType.GemIndex or BoardTaskType.TimeLimited;
        try
        {
            if (_levelUp && type is not (BoardTaskType.Dynamic or BoardTaskType.Sweeper))
                SetCardsClickable(false);
            if (holdsBack)
                _tmpNewTasks.AddRange(TakeAll(_addedTasksAfterTaskCompletion));

            // The strip hears the same event, and needs the card in its row to start the slide.
            await Async.NextFrame(Life);
            if (card.IsAlive())
                _strip.PutAway(card);
            if (holdsBack || card == null || type == BoardTaskType.Special)
            {
                await Async.Until(() => IsSpawnReady, Life);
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
            if (type == BoardTaskType.Dynamic)
                (LastDynamicTaskDoneAt, LockSpawningDynamicTask) = (DateUtils.CurrentMillisecond(), false);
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
        bool canInterstitialBeShown = Ads?.CanInterstitialBeShown(false, type is not (BoardTaskType.Dynamic or BoardTaskType.Sweeper))
            ?? false;
        var newTasks = TakeAll(_addedTasksAfterTaskCompletion);
        bool triggeredTutorial = await SpawnBoardTaskItems(newTasks, false, canInterstitialBeShown);
        await Async.Delay(canInterstitialBeShown && type != BoardTaskType.Sweeper ? RequestDelayBeforeInterstitial : RequestDelay, Life);
        ArrangeRateUsNative(newTasks.Count == 0 || triggeredTutorial || canInterstitialBeShown);
        if (canInterstitialBeShown)
            Ads?.ShowInterstitial(type == BoardTaskType.Dynamic ? ReportEvent.TriggerPrefix.DynamicTask : ReportEvent.TriggerPrefix.Board);
        else
            Ads?.PassOverInterstitial();
    }

    private void ArrangeRateUsNative(bool rateUsPopupWontBeShown)
    {
        if (Ads is not { } ads)
            return;
        var (mayAsk, enqueue) = rateUsPopupWontBeShown ? ads.ShowRateUsPopupPermissions() : (true, false);
        if (mayAsk && GameState != SceneController.State.TUTORIAL && _eventEntity == null)
            NativeRateUsController.Current?.AskIfDue(enqueue: enqueue);
    }

    private async Task ProcessLevelUpDismissAndGenerateBoardTasks()
    {
        _levelUp = false;
        if (_boardEntity == null)
            return;
        try
        {
            var state = GetBoardTaskEntity();
            var newTasks = TakeAll(_tmpNewTasks);
            if (newTasks.Count == 0 && BoardTaskItemControllers.Count == 0)
            {
                if (state.DynamicTaskEnabled)
                {
                    LogManager.Log(
                        "[ProcessLevelUpDismiss] Skipping FillFromUpcomingTasks — "
                            + "dynamic task system handles generation via TriggerLevelUpTaskGeneration"
                    );
                    return;
                }
                newTasks = state.FillFromUpcomingTasks(_boardEntity, _eventEntity?.Step ?? _boardEntity.User.Level, null) ?? [];
            }
            if (newTasks.Count > 0)
                await SpawnTasksAsyncAfterLevelUpDismiss(newTasks);
        }
        finally
        {
            if (!IsDestroyed)
                SetInteractableScrollableItemsStatus(true);
        }
    }

    private async Task SpawnTasksAsyncAfterLevelUpDismiss(List<BoardTaskItem> newTasks)
    {
        RefreshScrollableArea(true);
        await SpawnBoardTaskItems(newTasks, false, false);
        BoardTaskItemControllers.ForEach(card => card.UpdateGoalUI(false, true));
        await Async.NextFrame(Life);
        RefreshScrollableArea(true);
        MarkAllGoalsSeen();
    }
}
