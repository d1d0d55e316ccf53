namespace RibbonRoom;

/// <summary>A customer who has been served, as far as the record goes: all that follows is show, and may end anywhere.</summary>
/// <param name="Places">Where the things lay that she has got.</param>
/// <param name="CompletesLevel">Whether the player waits for its chest now.</param>
/// <param name="ChapterReward">What her story has paid, for the chest that the player opens later.</param>
public sealed record ServedTask(List<Coordinate> Places, bool CompletesLevel, GrantedRewards? ChapterReward)
{
    private const int LastTaskOfSecondSpawnerLesson = 12;

    /// <summary>Finds who comes next, pays, reports, takes the things and saves. It needs no screen.</summary>
    public static ServedTask Settle(BoardTaskItem task, BoardEntity player, BoardData board, EventEntity? boardWeek)
    {
        if (boardWeek == null)
        {
            TaskServices.Features?.Tell<ITaskProgressHandler>(nameof(ITaskProgressHandler.CompleteTask), feature =>
                feature.CompleteTask(new() { AddedPoint = 1 })
            );
            player.BoardTask.TotalCompletedTaskCount++;
        }
        return task.BoardTaskType == BoardTaskType.Special
            ? SettleChapter(task, player, board)
            : SettleTask(task, player, board, boardWeek);
    }

    // The order matters: the follow-up tasks are found for the level that the payment is about to reach.
    private static ServedTask SettleTask(BoardTaskItem task, BoardEntity player, BoardData board, EventEntity? boardWeek)
    {
        var state = boardWeek?.BoardTask ?? player.BoardTask;
        bool completesLevel = boardWeek != null ? state.IsNextStep(task, boardWeek) : state.IsLevelUp(task, player);
        if (completesLevel && task.TakesCell && boardWeek == null)
            TaskServices.TaskHandler?.OnLevelComplete(player.User.Level);
        // Written tasks follow here, generated ones as the handler hears of this one.
        state.FindUpcomingTasks(task, player, boardWeek);
        if (boardWeek == null)
            PayFeaturePoints(task);
        else if (task.TakesCell)
            EventBus<ReportEvent.BoardEventCurrencyGet>.Raise(new(task, boardWeek));

        state.AddCompletedTaskAndRemoveFromActiveTasks(task.TaskNo, task.BoardTaskType);
        // The one whom a wrong clock has taken may be another.
        if (
            task.BoardTaskType == BoardTaskType.TimeLimited
            && state.TimeLimitedTaskEntity?.TaskEndTime == player.RunOut?.Hurry?.TaskEndTime
        )
            player.RunOut?.Customer = null;
        if (boardWeek == null && task.TakesCell)
            TaskServices.TaskHandler?.OnTaskClaimed(task);
        state.ArrangeXpAndRewardsOfTaskCompletion(board, player, boardWeek, task);
        if (task is { TakesCell: true, TaskNo: LastTaskOfSecondSpawnerLesson } && !player.IsTutorialStepCompleted(TutorialIndex.GoalChain))
            player.AddToCompletedTutorials(TutorialIndex.GoalChain);

        // The report tells how full the board was.
        TaskAnalytics.SendDone(task, player, boardWeek);
        var things = (boardWeek?.Positions ?? player.Positions).MatchGoals(task.GetGoals());
        things.ForEach(place => place.Clear());
        EventBus<TaskEvent.TaskServed>.Raise(new(task));
        EventBusRaiser.SaveBoard();
        return new(things.ConvertAll(place => place.Index), completesLevel, ChapterReward: null);
    }

    private static void PayFeaturePoints(BoardTaskItem task)
    {
        SeasonPassHandler.Current?.AddTaskPoints(task);
        if (task.FeatureExtraTaskInfo != null)
            TaskServices.Features!.Tell<RecurringEventHandlerBase>(nameof(RecurringEventHandlerBase.OnBoardTaskDoneClicked), feature =>
                feature.OnBoardTaskDoneClicked(task)
            );
    }

    private static ServedTask SettleChapter(BoardTaskItem task, BoardEntity player, BoardData board)
    {
        var chapter = board.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!;
        var things = player.GetNonBoxedMatchedPositionEntities([chapter.ItemSet, chapter.SpawnerSet]).ConvertAll(place => place.Index);
        SpecialTaskChapter.ClearItems(chapter, player);
        TaskAnalytics.SendDone(task, player, eventEntity: null);
        return new(things, CompletesLevel: false, SpecialTaskChapter.Finish(chapter, player));
    }
}
