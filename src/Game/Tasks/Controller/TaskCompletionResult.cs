namespace RibbonRoom;

/// <summary>A customer who has been served, as far as the record goes: all that follows is show, and may end anywhere.</summary>
/// <param name="DeliveredItemCoordinates">Where the things lay that she has got.</param>
/// <param name="CompletesLevel">Whether the player waits for its chest now.</param>
/// <param name="SpecialTaskReward">What her story has paid, for the chest that the player opens later.</param>
public sealed record TaskCompletionResult(List<Coordinate> DeliveredItemCoordinates, bool CompletesLevel, GrantedRewards? SpecialTaskReward)
{
    private const int LastTaskNoOfSecondSpawnerTutorial = 12;

    /// <summary>Finds who comes next, pays, reports, takes the things and saves. It needs no screen.</summary>
    public static TaskCompletionResult CompleteTask(BoardTaskItem task, BoardEntity player, BoardData board, EventEntity? boardWeek)
    {
        if (boardWeek == null)
        {
            TaskServices.Features?.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnTaskCompleted), feature =>
                feature.OnTaskCompleted(new() { AddedPoints = 1 })
            );
            player.BoardTask.TotalCompletedTaskCount++;
        }
        return task.BoardTaskType == BoardTaskType.Special
            ? CompleteSpecialTask(task, player, board)
            : CompleteRegularTask(task, player, board, boardWeek);
    }

    // The order matters: the follow-up tasks are found for the level that the payment is about to reach.
    private static TaskCompletionResult CompleteRegularTask(BoardTaskItem task, BoardEntity player, BoardData board, EventEntity? boardWeek)
    {
        var state = boardWeek?.BoardTask ?? player.BoardTask;
        bool completesLevel = boardWeek != null ? state.CompletesEventLevel(task, boardWeek) : state.CompletesPlayerLevel(task, player);
        if (completesLevel && task.UsesStripPlace && boardWeek == null)
            TaskServices.GeneratedTaskHandler?.OnLevelCompleted(player.User.Level);
        // Written tasks follow here, generated ones as the handler hears of this one.
        state.OpenNextTasks(task, player, boardWeek);
        if (boardWeek == null)
            GrantFeaturePoints(task);
        else if (task.UsesStripPlace)
            EventBus<ReportEvents.BoardWeekPointsReceived>.Raise(new(task, boardWeek));

        state.CompleteActiveTask(task.TaskNo, task.BoardTaskType);
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            RemoveExpiredCopyOfTimedTask(state, player);
        if (boardWeek == null && task.UsesStripPlace)
            TaskServices.GeneratedTaskHandler?.OnTaskCompleted(task);
        state.GrantTaskRewards(board, player, boardWeek, task);
        bool endsSecondSpawnerTutorial = task is { UsesStripPlace: true, TaskNo: LastTaskNoOfSecondSpawnerTutorial };
        if (endsSecondSpawnerTutorial && !player.IsTutorialStepCompleted(TutorialStepId.GoalChain))
            player.CompleteTutorialStep(TutorialStepId.GoalChain);

        // The report tells how full the board was.
        TaskAnalytics.ReportTaskDone(task, player, boardWeek);
        var positions = boardWeek?.Positions ?? player.Positions;
        var deliveredPositions = positions.FindPositionsForGoals(task.GetSingleItemGoals());
        deliveredPositions.ForEach(position => position.Clear());
        EventBus<TaskEvents.TaskServed>.Raise(new(task));
        EventBusRaiser.SaveBoard();
        return new(deliveredPositions.ConvertAll(position => position.Index), completesLevel, SpecialTaskReward: null);
    }

    // The one whom a wrong clock has taken may be another.
    private static void RemoveExpiredCopyOfTimedTask(BoardTaskEntity state, BoardEntity player)
    {
        var expired = player.RunOut;
        if (expired != null && expired.Hurry?.TaskEndTime == state.TimeLimitedTaskEntity?.TaskEndTime)
            expired.Customer = null;
    }

    private static void GrantFeaturePoints(BoardTaskItem task)
    {
        SeasonPassHandler.Current?.AddTaskPoints(task);
        if (task.FeatureExtraTaskInfo != null)
            TaskServices.Features!.NotifyFeatures<RecurringEventHandlerBase>(
                nameof(RecurringEventHandlerBase.OnBoardTaskDoneClicked),
                feature => feature.OnBoardTaskDoneClicked(task)
            );
    }

    private static TaskCompletionResult CompleteSpecialTask(BoardTaskItem task, BoardEntity player, BoardData board)
    {
        var chapter = board.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!;
        var deliveredPositions = player.FindUnboxedPositions([chapter.ItemSet, chapter.SpawnerSet]);
        var deliveredCoordinates = deliveredPositions.ConvertAll(position => position.Index);
        SpecialTaskProgress.RemoveItemsOfTask(chapter, player);
        TaskAnalytics.ReportTaskDone(task, player, eventEntity: null);
        var grantedRewards = SpecialTaskProgress.CompleteTask(chapter, player);
        return new(deliveredCoordinates, CompletesLevel: false, grantedRewards);
    }
}
