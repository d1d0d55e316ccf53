namespace RibbonRoom;

/// <summary>Decides when a pointing hand shows a new player the done button of a task.</summary>
public sealed class DoneButtonHintHandler
{
    private const int LastTaskNumberWithoutHint = 3;
    private const int MaxPlayerLevelWithHint = 2;
    private const float SecondsBeforeHint = 2f;
    private const int TaskNumberForNoTask = -1;

    private int _taskNumberOfHint = TaskNumberForNoTask;
    private float _secondsWaitedBeforeHint;

    /// <summary>
    /// The card that the hand points at, whether the hand should appear now, and whether it waits because the player may still find the
    /// button without help.
    /// </summary>
    public readonly record struct DoneButtonHint(TaskCardController? TaskCard, bool ShouldShowPointingHand, bool IsPointingHandDelayed);

    public DoneButtonHint UpdateHint(List<TaskCardController> taskCards, PlayerSave playerSave, float elapsedSeconds)
    {
        if (!CanPlayerGetHint(playerSave))
            return default;
        var card = taskCards.Find(candidate => candidate.CustomerTask.CanBeCompleted(playerSave));
        bool isOtherTaskHinted = _taskNumberOfHint != TaskNumberForNoTask && _taskNumberOfHint != card?.CustomerTask.TaskNo;
        if (card == null || card.IsCompleted || isOtherTaskHinted)
        {
            ResetHint();
            return default;
        }
        _taskNumberOfHint = card.CustomerTask.TaskNo;
        bool isDue = UpdateWaitAndCheckIfHintIsDue(elapsedSeconds);
        return new(card, isDue, IsPointingHandDelayed: !isDue);
    }

    private static bool CanPlayerGetHint(PlayerSave playerSave) =>
        playerSave.BoardTask.IsTaskCompleted(LastTaskNumberWithoutHint) && playerSave.User.Level <= MaxPlayerLevelWithHint;

    private bool UpdateWaitAndCheckIfHintIsDue(float elapsedSeconds)
    {
        _secondsWaitedBeforeHint += elapsedSeconds;
        bool isPlayerIdle = GameRoot.Instance?.PointerPressTracker?.IsIdleForSeconds(SecondsBeforeHint) == true;
        bool isDue = isPlayerIdle || _secondsWaitedBeforeHint > SecondsBeforeHint;
        if (isDue)
            _secondsWaitedBeforeHint = 0;
        return isDue;
    }

    public void ResetHint()
    {
        _taskNumberOfHint = TaskNumberForNoTask;
        _secondsWaitedBeforeHint = 0;
    }
}
