namespace RibbonRoom.Tasks;

public partial class BoardTaskItemController
{
    private const int LastTaskOfSecondSpawnerLesson = 12;

    // Longer than any flight of items into the card. One that got lost must not keep the pay, nor a level's chest, from the player.
    private const float LongestItemFlightSeconds = 4;

    // Longer than any flight of items and rewards: a card that has heard nothing by then leaves by itself.
    private const float LongestCompletionSeconds = 8;

    private InputHold? _chapterHold;
    private Payment? _chapterReward;

    public bool IsTaskReadyToDone =>
        IsShowingTask
        && !IsCompleted
        && (_eventEntity != null ? BoardTaskItem.ReadyToDone(_eventEntity) : BoardTaskItem.ReadyToDone(BoardEntity));

    public void DoneClicked()
    {
        if (IsTaskReadyToDone && Live.ShownBoard.IsAlive())
            TaskDoneAction();
    }

    /// <summary>A chapter's last item has arrived: the reward box flies from the card into the story popup.</summary>
    public void ShowSpecialTaskReward(BoardTaskItem task)
    {
        if (_chapterReward is not { Prizes.Count: > 0 })
        {
            TaskDoneBoardItemsMoveEvent(task, false);
            Live.ShownBoard?.ReleaseAutoSpawners();
            Live.ShownBoard?.BoardScrollableAreaController?.SpecialTaskIconCreator?.ProcessSpecialTaskIconCreation();
            _chapterHold?.Dispose();
            return;
        }
        SpecialTaskPopupPresenter.Open(Chapter, SpecialTaskPopupState.FinishedReward, _chapterReward);
        TaskDoneBoardItemsMoveEvent(task, false);
        if (PopupManager.GetActivePopups().OfType<SpecialTaskPopupView>().FirstOrDefault() is { } popup)
            popup.Presenter.InvokeSpecialTaskPopupRewardAnimation(BoardTaskItemCurrencyPanelView.SpecialTaskImage.Node);
        _chapterHold?.Dispose();
    }

    protected virtual void TaskDoneAction()
    {
        _data.IsCompleted = true;
        _boardTaskController.SetInteractableScrollableItemsStatus(false);
        ArrangeDoneUIActiveNess(false);
        GoalUIList.ForEach(view => AnimationLoop.PopAway(view.TickUI));
        SoundRaiser.Raise(SoundController.Sounds.BoardTaskDone);
        ProcessDoneClickBasedOnType().Forget();
    }

    private async Task ProcessDoneClickBasedOnType()
    {
        var data = _data;
        bool locksDynamicTasks = BoardTaskType is BoardTaskType.Dynamic or BoardTaskType.GemIndex;
        if (locksDynamicTasks)
            _boardTaskController.LockSpawningDynamicTask = true;
        await Async.Until(() => !_boardTaskController.TasksSpawnLocked, Life);
        if (data != _data)
        {
            // The task was withdrawn meanwhile, and its card with it.
            if (locksDynamicTasks)
                _boardTaskController.LockSpawningDynamicTask = false;
            _boardTaskController.SetInteractableScrollableItemsStatus(true);
            return;
        }
        try
        {
            var board = Live.ShownBoard!;
            if (_eventEntity == null)
            {
                TaskServices.Features!.Tell<ITaskProgressHandler>(nameof(ITaskProgressHandler.CompleteTask), feature =>
                    feature.CompleteTask(new() { AddedPoint = 1 })
                );
                BoardEntity.BoardTask.TotalCompletedTaskCount++;
            }
            if (BoardTaskType == BoardTaskType.Special)
                CompleteChapter(board);
            else
                CompleteTask(board, BoardTaskItem);
            board.ArrangeCells();
            // Whoever wanted the same things sees at once that they are gone.
            _boardTaskController.UpdateBoardTasks();
        }
        catch
        {
            // A task that is still open comes back on a fresh card.
            _chapterHold?.Dispose();
            Leave();
            throw;
        }
        if (!await Async.Until(() => NonAnimatedGoalItemCount == 0 || data.IsLeaving, LongestItemFlightSeconds, Life) && data == _data)
            GiveUpWaitingForItems();
        await Async.Until(() => data.IsLeaving, LongestCompletionSeconds, Life);
        if (data == _data)
            Leave();
    }

    private void GiveUpWaitingForItems()
    {
        LogManager.LogWarning($"Task {BoardTaskItem.TaskNo} pays without waiting any longer for {NonAnimatedGoalItemCount} items");
        NonAnimatedGoalItemCount = 0;
        if (BoardTaskType == BoardTaskType.Special)
            ShowSpecialTaskReward(BoardTaskItem);
        else
            TaskDoneBoardItemsMoveEvent(BoardTaskItem, false);
    }

    // The order matters: the follow-up tasks are found for the level that the payment is about to reach.
    private void CompleteTask(BoardController board, BoardTaskItem task)
    {
        var state = _boardTaskController.GetBoardTaskEntity();
        board.IsLevelUp = _eventEntity != null ? state.IsNextStep(task, _eventEntity) : state.IsLevelUp(task, BoardEntity);
        if (board.IsLevelUp && task.TakesCell && _eventEntity == null)
            TaskServices.TaskHandler?.OnLevelComplete(BoardEntity.User.Level);
        if (board.IsLevelUp)
            SceneController.Instance!.ScreenNavigator.HoldUntilLevelUp();
        var addedTasks = state.FindUpcomingTasks(task, BoardEntity, _eventEntity);
        bool phaseUpdate = board.ArrangeSeasonPassPoints(task);
        if (_eventEntity == null && task.FeatureExtraTaskInfo != null)
            TaskServices.Features!.Tell<RecurringEvents.RecurringEventHandlerBase>(
                nameof(RecurringEvents.RecurringEventHandlerBase.OnBoardTaskDoneClicked),
                feature => feature.OnBoardTaskDoneClicked(task)
            );
        if (_eventEntity != null && task.TakesCell)
            EventBus<ReportEvent.BoardEventCurrencyGet>.Raise(new(task, _eventEntity));

        state.AddCompletedTaskAndRemoveFromActiveTasks(task.TaskNo, task.BoardTaskType);
        // The one whom a wrong clock has taken may be another.
        if (
            task.BoardTaskType == BoardTaskType.TimeLimited
            && state.TimeLimitedTaskEntity?.TaskEndTime == BoardEntity.RunOut?.Hurry?.TaskEndTime
        )
            BoardEntity.RunOut?.Customer = null;
        if (_eventEntity == null && task.TakesCell)
            TaskServices.TaskHandler?.OnTaskClaimed(task);
        state.ArrangeXpAndRewardsOfTaskCompletion(BoardData, BoardEntity, _eventEntity, task);
        if (
            task is { TakesCell: true, TaskNo: LastTaskOfSecondSpawnerLesson }
            && !BoardEntity.IsTutorialStepCompleted(TutorialIndex.GoalChain)
        )
            BoardEntity.AddToCompletedTutorials(TutorialIndex.GoalChain, false);
        _boardTaskController.SendReportsAfterTaskCompletion(task);

        board.AnimateDoneBoardTaskItems(this, _ => PopupManager.InvokeDuePopups());
        EventBus<TaskEvent.TaskDoneProcessStarted>.Raise(new(task, this, addedTasks, phaseUpdate));
        EventBusRaiser.SaveBoard();
    }

    private void CompleteChapter(BoardController board)
    {
        ScreenInput.Hold(ref _chapterHold, this);
        var positions = BoardEntity.GetNonBoxedMatchedPositionEntities([Chapter.ItemSet, Chapter.SpawnerSet]);
        NonAnimatedGoalItemCount = positions.Count;
        board.AnimateDoneAllSpecialTaskItems(this, positions);
        _boardTaskController.SendReportsAfterTaskCompletion(BoardTaskItem);
        _chapterReward = SpecialTaskChapter.Finish(Chapter, BoardEntity);
    }
}
