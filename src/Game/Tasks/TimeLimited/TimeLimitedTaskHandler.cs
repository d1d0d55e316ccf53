namespace RibbonRoom;

/// <summary>Brings the day's timed task onto the main board's strip at a quiet moment.</summary>
public class TimeLimitedTaskHandler(BoardEntity boardEntity, BoardData boardData, TaskStripController strip)
{
    private const float IdleCheckSeconds = 0.5f;

    private bool _isCreationRequested;

    private static bool IsBoardIdle =>
        CurrentGame.IsBoardShown
        && CurrentGame.ShownBoard is { TaskStripController.IsIdle: true } board
        && !board.IsAnyItemMoving()
        && !board.IsTutorialActive()
        && !PopupManager.IsAnyPopupActive();

    public void CreateTaskIfDue()
    {
        if (
            !_isCreationRequested
            && CurrentGame.IsBoardShown
            && boardData.TimeLimitedTaskData is { TimeLimitedTaskDataUI: not null } data
            && data.CanCreateTask(boardEntity)
        )
            CreateTaskWhenIdle(data).FireAndForget();
    }

    /// <summary>For testers: whatever the day and the level say.</summary>
    public void CreateTaskForTest()
    {
        if (!_isCreationRequested && boardData.TimeLimitedTaskData is { TimeLimitedTaskDataUI: not null } data)
            CreateTaskWhenIdle(data).FireAndForget();
    }

    private async Task CreateTaskWhenIdle(TimeLimitedTaskData data)
    {
        _isCreationRequested = true;
        try
        {
            do
            {
                await Async.Delay(IdleCheckSeconds, strip.DestroyToken);
            } while (!IsBoardIdle);
            var task = new TimeLimitedTaskPicker(data, boardEntity).CreateTask();
            if (task == null)
                return;
            var card = strip.BoardTaskController.AddTimeLimitedTask(task);
            TutorialController.Instance.IsFeatureIntroductionActive = true;
            card.PlayAlarmClockEntrance();
            EventBusRaiser.RaiseBoardItemsChanged(updatesTasks: false);
        }
        finally
        {
            _isCreationRequested = false;
        }
    }
}
