namespace RibbonRoom;

/// <summary>Brings the day's timed task onto the main board's strip at a quiet moment.</summary>
public class TimeLimitedTaskHandler(BoardEntity boardEntity, BoardData boardData, BoardScrollableAreaController strip)
{
    private const float WatchSeconds = 0.5f;

    private bool _isCreationRequested;

    private static bool IsQuietMoment =>
        CurrentGame.IsBoardShown
        && CurrentGame.ShownBoard is { BoardScrollableAreaController.IsAtRest: true } board
        && !board.IsAnyItemMoving()
        && !board.IsTutorialActive()
        && !PopupManager.IsAnyPopupActive();

    public void TryCreateTaskWatch()
    {
        if (
            !_isCreationRequested
            && CurrentGame.IsBoardShown
            && boardData.TimeLimitedTaskData is { TimeLimitedTaskDataUI: not null } data
            && data.IsTaskAvailableToCreate(boardEntity)
        )
            Create(data).Forget();
    }

    /// <summary>For testers: whatever the day and the level say.</summary>
    public void CreateNow()
    {
        if (!_isCreationRequested && boardData.TimeLimitedTaskData is { TimeLimitedTaskDataUI: not null } data)
            Create(data).Forget();
    }

    private async Task Create(TimeLimitedTaskData data)
    {
        _isCreationRequested = true;
        try
        {
            do await Async.Delay(WatchSeconds, strip.Life);
            while (!IsQuietMoment);
            if (new TimeLimitedTaskPicker(data, boardEntity).Build() is not { } task)
                return;
            var card = strip.BoardTaskController.AddTimeLimitedTask(task);
            TutorialController.Instance.IsAnyBoardFeatureTutorialActive = true;
            card.RingIn();
            EventBusRaiser.BoardItemStatusChange(updateBoardTask: false);
        }
        finally
        {
            _isCreationRequested = false;
        }
    }
}
