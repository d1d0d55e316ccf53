/*
 * Times how long a finished task waits for the player's tap, and tells the caller when to point at
 * its card. The caller sets BoardEntity and passes the elapsed time to Process, which adds it up
 * for one remembered task until the hint is due or the task changes.
 */
namespace RibbonRoom;

/// <summary>Decides when a hand should show a new player the done button.</summary>
public class TaskDoneHintHandler(BoardTaskController boardTaskController)
{
    private const int FirstHintAfterTask = 3;
    private const int LastHintLevel = 2;
    private const float WaitingSeconds = 2f;
    private const int NoTask = -1;

    private int _hintedTaskNo = NoTask;
    private float _waitedSeconds;

    /// <summary>The card to point at, whether the hand is due, and whether it is still being timed.</summary>
    public readonly record struct TaskDoneTutorialHint(BoardTaskItemController? TaskItem, bool ShowHint, bool WaitingTime);

    public BoardEntity? BoardEntity { get; set; }

    public TaskDoneTutorialHint Process(float elapsedTime)
    {
        if (BoardEntity == null || !BoardEntity.BoardTask.IsTaskCompleted(FirstHintAfterTask) || BoardEntity.User.Level > LastHintLevel)
            return default;
        var card = boardTaskController.BoardTaskItemControllers.Find(candidate => candidate.BoardTaskItem.ReadyToDone(BoardEntity));
        // When another card becomes the first ready one, this call only resets the timer, and the
        // next call starts timing the new card.
        if (card == null || card.IsCompleted || (_hintedTaskNo != NoTask && _hintedTaskNo != card.BoardTaskItem.TaskNo))
        {
            StopTutorialStep61();
            return default;
        }
        _hintedTaskNo = card.BoardTaskItem.TaskNo;
        _waitedSeconds += elapsedTime;
        bool isDue = _waitedSeconds > WaitingSeconds || MasterController.Instance?.InputChecker?.IsDeltaTimePassed(WaitingSeconds) == true;
        // Restarts the wait, so the hint is not reported as due on every later call by this timer
        // alone.
        if (isDue)
            _waitedSeconds = 0;
        return new(card, isDue, !isDue);
    }

    public void StopTutorialStep61() => (_hintedTaskNo, _waitedSeconds) = (NoTask, 0);
}
