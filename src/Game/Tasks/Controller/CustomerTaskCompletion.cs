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
        bool isSpecialTask = task.BoardTaskType == BoardTaskType.Special;
        if (!board.IsEventBoard)
            board.SavedTasks.TotalCompletedTaskCount++;
        // After a special task, the player must accept the next one first.
        if (!isSpecialTask)
            board.Tasks.AddNextTasks(task);
        board.Features.NotifyOfCompletedTask(new(task, board.IsEventBoard));
        var completion = isSpecialTask ? CompleteSpecialTask(task, board) : CompleteRegularTask(task, board);
        EventRaiser.RequestPlayerDataSave();
        return completion;
    }

    private static CustomerTaskCompletion CompleteRegularTask(CustomerTask task, BoardSession board)
    {
        if (board.EventEntity is { } boardWeek && task.CountsTowardsTaskLimit)
            EventBus<AnalyticsEvents.BoardWeekPointsReceived>.Raise(new(task, boardWeek));
        bool wasLevelCompleted = board.SavedBoard.IsCurrentLevelCompleted();
        board.Tasks.CompleteTask(task);
        bool hasCompletedLevel = !wasLevelCompleted && board.SavedBoard.IsCurrentLevelCompleted();
        CompleteTaskGoalTutorialIfItsLastTaskIsDone(task, board.PlayerSave);

        // Removes the items only after the report, because the report contains how full the board was when the task was completed.
        Log.RunAndLogErrors(() => TaskAnalytics.ReportTaskCompleted(task, board));
        var deliveredItemCoordinates = RemoveDeliveredItems(task, board.SavedPositions);
        return new(deliveredItemCoordinates, hasCompletedLevel, SpecialTaskReward: null);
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

    private static CustomerTaskCompletion CompleteSpecialTask(CustomerTask task, BoardSession board)
    {
        var player = board.PlayerSave;
        var specialTask = board.BoardData.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!;
        var deliveredPositions = player.FindPositionsOfUnboxedItems([specialTask.ItemSet, specialTask.SpawnerSet]);
        var deliveredCoordinates = deliveredPositions.ConvertAll(position => position.Index);
        SpecialTaskSaveUpdater.RemoveItemsOfTask(specialTask, player);
        CurrentGame.TaskStrip?.RewardsAreaController?.UpdateBeforeRewardsAreGranted();
        Log.RunAndLogErrors(() => TaskAnalytics.ReportTaskCompleted(task, board));
        var grantedRewards = SpecialTaskSaveUpdater.CompleteTask(specialTask, player);
        return new(deliveredCoordinates, HasCompletedLevel: false, grantedRewards);
    }
}
