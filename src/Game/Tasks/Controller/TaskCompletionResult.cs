namespace RibbonRoom;

/// <summary>
/// The result of completing a task in the save. The animations that follow do not change the save, so they may stop at any point.
/// </summary>
/// <param name="DeliveredItemCoordinates">The cells of the items that the customer got.</param>
/// <param name="CompletesLevel">True if the player has reached a new level and can open its chest.</param>
/// <param name="SpecialTaskReward">
/// The rewards of a special task, which are already granted. The player sees them when opening the chest.
/// </param>
public sealed record TaskCompletionResult(List<Coordinate> DeliveredItemCoordinates, bool CompletesLevel, GrantedRewards? SpecialTaskReward)
{
    private const int LastTaskNoOfSecondSpawnerTutorial = 12;

    /// <summary>
    /// Opens the next tasks, grants the rewards, reports the task, removes its items and saves. Works without any screen.
    /// </summary>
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

    // The order matters: the next tasks depend on the level that the player reaches with these rewards.
    private static TaskCompletionResult CompleteRegularTask(BoardTaskItem task, BoardEntity player, BoardData board, EventEntity? boardWeek)
    {
        var state = boardWeek?.BoardTask ?? player.BoardTask;
        bool completesLevel = boardWeek != null ? state.CompletesEventLevel(task, boardWeek) : state.CompletesPlayerLevel(task, player);
        bool isRegularMainBoardTask = boardWeek == null && task.UsesStripPlace;
        if (completesLevel && isRegularMainBoardTask)
            TaskServices.GeneratedTaskHandler?.OnLevelCompleted(player.User.Level);
        // Opens designed tasks. Generated tasks are added later, by OnTaskCompleted.
        state.OpenNextTasks(task, player, boardWeek);
        if (boardWeek == null)
            GrantFeaturePoints(task);
        else if (task.UsesStripPlace)
            EventBus<ReportEvents.BoardWeekPointsReceived>.Raise(new(task, boardWeek));

        state.CompleteActiveTask(task.TaskNo, task.BoardTaskType);
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            RemoveExpiredCopyOfTimedTask(state, player);
        if (isRegularMainBoardTask)
            TaskServices.GeneratedTaskHandler?.OnTaskCompleted(task);
        state.GrantTaskRewards(board, player, boardWeek, task);
        bool endsSecondSpawnerTutorial = task is { UsesStripPlace: true, TaskNo: LastTaskNoOfSecondSpawnerTutorial };
        if (endsSecondSpawnerTutorial && !player.IsTutorialStepCompleted(TutorialStepId.GoalChain))
            player.CompleteTutorialStep(TutorialStepId.GoalChain);

        // The report contains how full the board was, so the items are removed after it.
        TaskAnalytics.ReportTaskDone(task, player, boardWeek);
        var positions = boardWeek?.Positions ?? player.Positions;
        var deliveredPositions = positions.FindPositionsForGoals(task.GetSingleItemGoals());
        deliveredPositions.ForEach(position => position.RemoveItemAndLockedItem());
        EventBus<TaskEvents.TaskServed>.Raise(new(task));
        EventBusRaiser.SaveBoard();
        return new(deliveredPositions.ConvertAll(position => position.Index), completesLevel, SpecialTaskReward: null);
    }

    // Removes the backup of this timed task, which exists if a wrong system clock had ended it. A backup of another timed task stays.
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
        var specialTask = board.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!;
        var deliveredPositions = player.FindUnboxedPositions([specialTask.ItemSet, specialTask.SpawnerSet]);
        var deliveredCoordinates = deliveredPositions.ConvertAll(position => position.Index);
        SpecialTaskProgress.RemoveItemsOfTask(specialTask, player);
        TaskAnalytics.ReportTaskDone(task, player, eventEntity: null);
        var grantedRewards = SpecialTaskProgress.CompleteTask(specialTask, player);
        return new(deliveredCoordinates, CompletesLevel: false, grantedRewards);
    }
}
