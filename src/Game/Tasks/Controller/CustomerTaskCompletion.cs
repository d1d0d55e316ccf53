namespace RibbonRoom;

/// <summary>
/// The result of completing a task in the save. The animations that follow do not change the save, so nothing is lost if they are
/// interrupted.
/// </summary>
/// <param name="DeliveredItemCoordinates">The cells of the items that the customer got.</param>
/// <param name="HasCompletedLevel">True if the player has reached a new level and can open its chest.</param>
/// <param name="SpecialTaskReward">
/// The rewards of a special task, which are already granted. The player sees them when opening the chest.
/// </param>
public sealed record CustomerTaskCompletion(
    List<Coordinate> DeliveredItemCoordinates,
    bool HasCompletedLevel,
    GrantedRewards? SpecialTaskReward
)
{
    private const int LastTaskNumberOfTaskGoalTutorial = 12;

    /// <summary>
    /// Completes a task in the save, or changes nothing if an error occurs. This also works if no board is shown.
    /// </summary>
    public static CustomerTaskCompletion CompleteTask(CustomerTask task, PlayerSave player, BoardData board, BoardWeekEntity? boardWeek) =>
        CurrentGame.ChangeSaveOrRestore(() => ChangeSave(task, player, board, boardWeek));

    private static CustomerTaskCompletion ChangeSave(CustomerTask task, PlayerSave player, BoardData board, BoardWeekEntity? boardWeek)
    {
        if (boardWeek == null)
        {
            CurrentGame.Features?.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnTaskCompleted), feature =>
                feature.OnTaskCompleted(new() { EventPoints = 1 })
            );
            player.BoardTask.TotalCompletedTaskCount++;
        }
        return task.BoardTaskType == BoardTaskType.Special
            ? CompleteSpecialTask(task, player, board)
            : CompleteRegularTask(task, player, board, boardWeek);
    }

    // The order of the steps matters: the next tasks depend on the level that the player reaches with the rewards of this task.
    private static CustomerTaskCompletion CompleteRegularTask(
        CustomerTask task,
        PlayerSave player,
        BoardData board,
        BoardWeekEntity? boardWeek
    )
    {
        var state = boardWeek?.BoardTask ?? player.BoardTask;
        bool completesLevel =
            boardWeek != null ? state.DoesTaskCompleteEventLevel(task, boardWeek) : state.DoesTaskCompletePlayerLevel(task, player);
        bool isRegularMainBoardTask = boardWeek == null && task.CountsTowardsTaskLimit;
        if (completesLevel && boardWeek == null)
            FeaturesUsedByTasks.GeneratedTaskHandler?.OnPlayerLevelCompleted(player.User.Level);
        // Opens designed tasks. Generated tasks are added later, by OnTaskCompleted.
        state.AddNextTasks(task, player, boardWeek);
        GrantEventPointsOrReportBoardWeekPoints(task, boardWeek);

        state.CompleteActiveTask(task.TaskNo, task.BoardTaskType);
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            DeleteRestorableCopyOfTimeLimitedTask(state, player);
        if (isRegularMainBoardTask)
            FeaturesUsedByTasks.GeneratedTaskHandler?.OnTaskCompleted(task);
        state.GrantTaskRewards(board, player, boardWeek, task);
        CompleteTaskGoalTutorialIfItsLastTaskIsDone(task, player);

        // Removes the items only after the report, because the report contains how full the board was when the task was completed.
        Log.RunAndLogErrors(() => TaskAnalytics.ReportTaskCompleted(task, player, boardWeek));
        var deliveredItemCoordinates = RemoveDeliveredItems(task, boardWeek?.Positions ?? player.Positions);
        EventBus<CustomerTaskEvents.CustomerTaskCompleted>.Raise(new(task));
        EventRaiser.RequestPlayerDataSave();
        return new(deliveredItemCoordinates, completesLevel, SpecialTaskReward: null);
    }

    private static void GrantEventPointsOrReportBoardWeekPoints(CustomerTask task, BoardWeekEntity? boardWeek)
    {
        if (boardWeek == null)
            GrantEventPointsOfTask(task);
        else if (task.CountsTowardsTaskLimit)
            EventBus<AnalyticsEvents.BoardWeekPointsReceived>.Raise(new(task, boardWeek));
    }

    private static void CompleteTaskGoalTutorialIfItsLastTaskIsDone(CustomerTask task, PlayerSave player)
    {
        bool isLastTaskOfTutorial = task is { CountsTowardsTaskLimit: true, TaskNo: LastTaskNumberOfTaskGoalTutorial };
        if (isLastTaskOfTutorial && !player.IsTutorialStepCompleted(TutorialStepId.GoalChain))
            player.CompleteTutorialStep(TutorialStepId.GoalChain);
    }

    /// <returns>The coordinates of the removed items.</returns>
    private static List<Coordinate> RemoveDeliveredItems(CustomerTask task, List<BoardPositionEntity> positions)
    {
        var deliveredPositions = positions.FindPositionsOfRequiredItems(task.SplitIntoSingleItemGoals());
        deliveredPositions.ForEach(position => position.RemoveItemAndItemUnderCloud());
        return deliveredPositions.ConvertAll(position => position.Index);
    }

    // Removes the copy of a completed timed task that is kept for restoring it. Such a copy is saved when the task expires, because it may
    // have expired too early due to a wrong system clock.
    private static void DeleteRestorableCopyOfTimeLimitedTask(SavedTasksEntity state, PlayerSave player)
    {
        var expired = player.RunOut;
        if (expired != null && expired.Hurry?.TaskEndTime == state.TimeLimitedTaskEntity?.TaskEndTime)
            expired.Customer = null;
    }

    private static void GrantEventPointsOfTask(CustomerTask task)
    {
        Log.RunAndLogErrors(() => SeasonPassHandler.Current?.AddTaskPointsAndCheckPhaseCompletion(task));
        if (task.FeatureExtraTaskInfo != null)
            CurrentGame.Features!.NotifyFeatures<RecurringEventHandlerBase>(
                nameof(RecurringEventHandlerBase.OnBoardTaskDoneClicked),
                feature => feature.OnBoardTaskDoneClicked(task)
            );
    }

    private static CustomerTaskCompletion CompleteSpecialTask(CustomerTask task, PlayerSave player, BoardData board)
    {
        var specialTask = board.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!;
        var deliveredPositions = player.FindPositionsOfUnboxedItems([specialTask.ItemSet, specialTask.SpawnerSet]);
        var deliveredCoordinates = deliveredPositions.ConvertAll(position => position.Index);
        SpecialTaskSaveUpdater.RemoveItemsOfTask(specialTask, player);
        Log.RunAndLogErrors(() => TaskAnalytics.ReportTaskCompleted(task, player, boardWeekEntity: null));
        var grantedRewards = SpecialTaskSaveUpdater.CompleteTask(specialTask, player);
        return new(deliveredCoordinates, HasCompletedLevel: false, grantedRewards);
    }
}
