namespace RibbonRoom;

/// <summary>Decides when a hand shows the done button to a new player.</summary>
public class DoneButtonHintHandler(BoardTaskController boardTaskController)
{
    private const int TaskNoBeforeFirstHint = 3;
    private const int MaxPlayerLevelWithHint = 2;
    private const float SecondsBeforeHint = 2f;
    private const int NoHintedTask = -1;

    private int _hintedTaskNo = NoHintedTask;
    private float _waitedSeconds;

    /// <summary>
    /// The card to point at, whether the hand should appear now, and whether the player is still given time to find the button.
    /// </summary>
    public readonly record struct DoneButtonHint(TaskCardController? TaskCard, bool IsDue, bool IsWaiting);

    public BoardEntity? BoardEntity { get; set; }

    public DoneButtonHint UpdateHint(float elapsedSeconds)
    {
        if (
            BoardEntity == null
            || !BoardEntity.BoardTask.IsTaskCompleted(TaskNoBeforeFirstHint)
            || BoardEntity.User.Level > MaxPlayerLevelWithHint
        )
            return default;
        var card = boardTaskController.TaskCards.Find(candidate => candidate.BoardTaskItem.CanBeCompleted(BoardEntity));
        bool isOtherTaskHinted = _hintedTaskNo != NoHintedTask && _hintedTaskNo != card?.BoardTaskItem.TaskNo;
        if (card == null || card.IsCompleted || isOtherTaskHinted)
        {
            ResetHint();
            return default;
        }
        _hintedTaskNo = card.BoardTaskItem.TaskNo;
        _waitedSeconds += elapsedSeconds;
        bool isPlayerIdle = MasterController.Instance?.IdleDetector?.IsIdleForSeconds(SecondsBeforeHint) == true;
        bool isDue = isPlayerIdle || _waitedSeconds > SecondsBeforeHint;
        if (isDue)
            _waitedSeconds = 0;
        return new(card, isDue, IsWaiting: !isDue);
    }

    public void ResetHint()
    {
        _hintedTaskNo = NoHintedTask;
        _waitedSeconds = 0;
    }
}
