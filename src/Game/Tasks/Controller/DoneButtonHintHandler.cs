namespace RibbonRoom;

/// <summary>Decides when a pointing hand shows a new player the done button of a task.</summary>
public class DoneButtonHintHandler(CustomerTaskController customerTaskController)
{
    private const int LastTaskNoWithoutHint = 3;
    private const int MaxPlayerLevelWithHint = 2;
    private const float SecondsBeforeHint = 2f;
    private const int NoHintedTask = -1;

    private int _hintedTaskNo = NoHintedTask;
    private float _secondsWaitedBeforeHint;

    /// <summary>
    /// The card that the hand points at, whether the hand should appear now, and whether it waits because the player may still find the
    /// button without help.
    /// </summary>
    public readonly record struct DoneButtonHint(TaskCardController? TaskCard, bool IsPointingHandDue, bool IsPointingHandDelayed);

    public PlayerSave? PlayerSave { get; set; }

    public DoneButtonHint UpdateHint(float elapsedSeconds)
    {
        if (PlayerSave == null || !CanPlayerGetHint(PlayerSave))
            return default;
        var card = customerTaskController.TaskCards.Find(candidate => candidate.CustomerTask.CanBeCompleted(PlayerSave));
        bool isOtherTaskHinted = _hintedTaskNo != NoHintedTask && _hintedTaskNo != card?.CustomerTask.TaskNo;
        if (card == null || card.IsCompleted || isOtherTaskHinted)
        {
            ResetHint();
            return default;
        }
        _hintedTaskNo = card.CustomerTask.TaskNo;
        bool isDue = TryFinishWaitingForHint(elapsedSeconds);
        return new(card, isDue, IsPointingHandDelayed: !isDue);
    }

    private static bool CanPlayerGetHint(PlayerSave playerSave) =>
        playerSave.BoardTask.IsTaskCompleted(LastTaskNoWithoutHint) && playerSave.User.Level <= MaxPlayerLevelWithHint;

    private bool TryFinishWaitingForHint(float elapsedSeconds)
    {
        _secondsWaitedBeforeHint += elapsedSeconds;
        bool isPlayerIdle = MasterController.Instance?.IdleDetector?.IsIdleForSeconds(SecondsBeforeHint) == true;
        bool isDue = isPlayerIdle || _secondsWaitedBeforeHint > SecondsBeforeHint;
        if (isDue)
            _secondsWaitedBeforeHint = 0;
        return isDue;
    }

    public void ResetHint()
    {
        _hintedTaskNo = NoHintedTask;
        _secondsWaitedBeforeHint = 0;
    }
}
