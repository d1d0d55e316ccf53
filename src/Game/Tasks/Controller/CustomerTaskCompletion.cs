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
    public static CustomerTaskCompletion CompleteTask(CustomerTask task, BoardSession board)
    {
        var completion = CurrentGame.ChangeSaveOrRestore(() => ChangeSave(task, board));
        EventBus<CustomerTaskEvents.CustomerTaskCompleted>.Raise(new(task));
        return completion;
    }

    private static CustomerTaskCompletion ChangeSave(CustomerTask task, BoardSession board)
    {
        if (!board.IsEventBoard)
            board.SavedTasks.TotalCompletedTaskCount++;
        return task.BoardTaskType == BoardTaskType.Special ? CompleteSpecialTask(task, board) : CompleteRegularTask(task, board);
    }

    // The order of the steps matters: the next tasks depend on the level that the player reaches with the rewards of this task.
    private static CustomerTaskCompletion CompleteRegularTask(CustomerTask task, BoardSession board)
    {
        var player = board.PlayerSave;
        bool completesLevel = board.Tasks.DoesTaskCompleteLevel(task);
        bool isRegularMainBoardTask = !board.IsEventBoard && task.CountsTowardsTaskLimit;
        // Short, timed and sweeper tasks don't show how well the player does, so no rating of the level follows them.
        if (completesLevel && isRegularMainBoardTask)
            FeaturesUsedByTasks.GeneratedTaskHandler?.OnPlayerLevelCompleted(player.User.Level);
        // Opens designed tasks. Generated tasks are added later, by OnTaskCompleted.
        board.Tasks.AddNextTasks(task);
        board.Features.NotifyOfCompletedTask(new(task, board.IsEventBoard));
        if (board.EventEntity is { } boardWeek && task.CountsTowardsTaskLimit)
            EventBus<AnalyticsEvents.BoardWeekPointsReceived>.Raise(new(task, boardWeek));

        board.SavedTasks.CompleteActiveTask(task.TaskNo, task.BoardTaskType);
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            DeleteRestorableCopyOfTimeLimitedTask(board.SavedTasks, player);
        if (isRegularMainBoardTask)
            FeaturesUsedByTasks.GeneratedTaskHandler?.OnTaskCompleted(task);
        board.Tasks.GrantTaskRewards(task);
        CompleteTaskGoalTutorialIfItsLastTaskIsDone(task, player);

        // Removes the items only after the report, because the report contains how full the board was when the task was completed.
        Log.RunAndLogErrors(() => TaskAnalytics.ReportTaskCompleted(task, board));
        var deliveredItemCoordinates = RemoveDeliveredItems(task, board.SavedPositions);
        EventRaiser.RequestPlayerDataSave();
        return new(deliveredItemCoordinates, completesLevel, SpecialTaskReward: null);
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

    private static CustomerTaskCompletion CompleteSpecialTask(CustomerTask task, BoardSession board)
    {
        board.Features.NotifyOfCompletedTask(new(task, board.IsEventBoard));
        var player = board.PlayerSave;
        var specialTask = board.BoardData.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!;
        var deliveredPositions = player.FindPositionsOfUnboxedItems([specialTask.ItemSet, specialTask.SpawnerSet]);
        var deliveredCoordinates = deliveredPositions.ConvertAll(position => position.Index);
        SpecialTaskSaveUpdater.RemoveItemsOfTask(specialTask, player);
        Log.RunAndLogErrors(() => TaskAnalytics.ReportTaskCompleted(task, board));
        var grantedRewards = SpecialTaskSaveUpdater.CompleteTask(specialTask, player);
        return new(deliveredCoordinates, HasCompletedLevel: false, grantedRewards);
    }
}
