/*
 * Two entry points with different conditions share one wait. CreateTaskWhenBoardIsIdle polls until
 * the board is idle, has the factory build the task, enters it in the save and only then puts its
 * card on the strip. The flag _isTaskCreationRequested spans the whole wait, so a second request
 * meanwhile does nothing.
 */
namespace RibbonRoom;

/// <summary>Adds the daily timed task to the main board's strip as soon as the board is idle.</summary>
public class TimeLimitedTaskHandler(PlayerSave playerSave, BoardData boardData, TaskStripController strip)
{
    private const float SecondsBetweenBoardIdleChecks = 0.5f;

    private bool _isTaskCreationRequested;

    private bool IsBoardIdle =>
        CurrentGame.IsBoardShown
        && strip.IsTaskStripIdle
        && CurrentGame.ShownBoard is { } board
        && !board.Grid.IsAnyItemMoving()
        && !Tutorials.IsTutorialActive
        && !PopupManager.IsAnyPopupActive();

    public void CreateTaskIfDue()
    {
        if (
            !_isTaskCreationRequested
            && CurrentGame.IsBoardShown
            && boardData.TimeLimitedTaskData is { TimeLimitedTaskDataUI: not null } data
            && data.CanCreateTask(playerSave)
        )
            CreateTaskWhenBoardIsIdle(data).FireAndForget();
    }

    /// <summary>Adds a timed task for testers, on any day and at any level.</summary>
    public void CreateTaskForTester()
    {
        if (!_isTaskCreationRequested && boardData.TimeLimitedTaskData is { TimeLimitedTaskDataUI: not null } data)
            CreateTaskWhenBoardIsIdle(data).FireAndForget();
    }

    private async Task CreateTaskWhenBoardIsIdle(TimeLimitedTaskData data)
    {
        // Set before the first await, so it already holds when the caller gets control back, and
        // two calls in a row start only one wait.
        _isTaskCreationRequested = true;
        try
        {
            do
            {
                await Async.Delay(SecondsBetweenBoardIdleChecks, strip.DestroyToken);
            } while (!IsBoardIdle);
            var task = new TimeLimitedTaskFactory(data, playerSave).CreateTask();
            if (task == null)
                return;
            playerSave.BoardTask.StartTimeLimitedTask(task, data);
            var card = strip.CustomerTaskController.CardFactory.AddTimeLimitedTaskCard(task);
            card.AnnounceTaskWithAlarmClock();
        }
        finally
        {
            // Also reached when the factory gives no task or the wait ends in an exception; a flag
            // left set would block later requests.
            _isTaskCreationRequested = false;
        }
    }
}
