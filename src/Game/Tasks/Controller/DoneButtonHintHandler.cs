namespace RibbonRoom;

/// <summary>Decides when a hand shows the done button to a new player.</summary>
public class DoneButtonHintHandler(BoardTaskController boardTaskController)
{
    private const int TaskNoRequiredForHint = 3;
    private const int MaxPlayerLevelWithHint = 2;
    private const float SecondsBeforeHint = 2f;
    private const int NoTaskWithHint = -1;

    private int _taskNoWithHint = NoTaskWithHint;
    private float _secondsWaitedBeforeHint;

    /// <summary>
    /// The card to point at, whether the hand should appear now, and whether the player is still given time to find the button.
    /// </summary>
    public readonly record struct DoneButtonHint(TaskCardController? TaskCard, bool IsHandDue, bool IsHandDelayed);

    public BoardEntity? BoardEntity { get; set; }

    public DoneButtonHint UpdateHint(float elapsedSeconds)
    {
        if (
            BoardEntity == null
            || !BoardEntity.BoardTask.IsTaskCompleted(TaskNoRequiredForHint)
            || BoardEntity.User.Level > MaxPlayerLevelWithHint
        )
            return default;
        var card = boardTaskController.TaskCards.Find(candidate => candidate.CustomerTask.CanBeCompleted(BoardEntity));
        bool isOtherTaskHinted = _taskNoWithHint != NoTaskWithHint && _taskNoWithHint != card?.CustomerTask.TaskNo;
        if (card == null || card.IsCompleted || isOtherTaskHinted)
        {
            ResetHint();
            return default;
        }
        _taskNoWithHint = card.CustomerTask.TaskNo;
        _secondsWaitedBeforeHint += elapsedSeconds;
        bool isPlayerIdle = MasterController.Instance?.IdleDetector?.IsIdleForSeconds(SecondsBeforeHint) == true;
        bool isDue = isPlayerIdle || _secondsWaitedBeforeHint > SecondsBeforeHint;
        if (isDue)
            _secondsWaitedBeforeHint = 0;
        return new(card, isDue, IsHandDelayed: !isDue);
    }

    public void ResetHint()
    {
        _taskNoWithHint = NoTaskWithHint;
        _secondsWaitedBeforeHint = 0;
    }
}
