namespace RibbonRoom;

/// <summary>Adds the daily timed task to the main board's strip as soon as the board is idle.</summary>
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

    /// <summary>Adds a timed task for testers, on any day and at any level.</summary>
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
            var card = strip.BoardTaskController.AddTimeLimitedTaskCard(task);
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
