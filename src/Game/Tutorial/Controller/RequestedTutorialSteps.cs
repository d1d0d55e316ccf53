namespace RibbonRoom;

/// <summary>The steps that wait until the screen is ready and no other step is active. A step never opens immediately.</summary>
public sealed class RequestedTutorialSteps(TutorialStepCollection steps, TutorialTopics topics)
{
    private const float MaxWaitForIdleBoardSeconds = 3,
        IdleSecondsBeforeStep = 1;

    /// <summary>
    /// After this time without a popup, the step only waits for an idle board. Together, the player can delay it for at most 15 seconds.
    /// </summary>
    private const float MaxWaitForIdlePlayerSeconds = 10;

    private readonly List<TutorialStepBase> _requestedSteps = [];
    private float _secondsWaitedForIdleBoard;
    private double? _startTimeOfWaitForIdlePlayer;
    private double _boardShownAt;

    public bool IsEmpty => _requestedSteps.Count == 0;

    /// <summary>True if a step is requested that also opens while the player is active.</summary>
    public bool ContainsUrgentStep => _requestedSteps.Exists(step => !step.WaitsForIdlePlayer);

    public bool IsCharacterSpeechNext => _requestedSteps is [CharacterSpeechTutorialStep, ..];

    /// <summary>True if the pause between topics does not delay all requested steps.</summary>
    public bool CanAnyStepStart => _requestedSteps.Exists(CanTopicStart);

    /// <summary>True if a step that may interrupt the player was ready at the last check, but items were moving on the board.</summary>
    public bool IsStepWaitingForIdleBoard { get; private set; }

    public bool Contains(TutorialStepId stepId) => _requestedSteps.Exists(step => step.Id == stepId);

    /// <summary>Requests a step. If its target is missing when the step could open, the step is dropped.</summary>
    public void Add(TutorialStepId stepId)
    {
        if (steps.Find(stepId) is not { IsActive: false } step || _requestedSteps.Contains(step))
            return;
        if (CanStillOpen(step))
            _requestedSteps.Add(step);
    }

    /// <summary>Puts a step before all other requested steps, because it continues the step that was shown last.</summary>
    public void AddAsNext(TutorialStepId stepId)
    {
        if (steps.Find(stepId) is not { } step || !CanStillOpen(step))
            return;
        _requestedSteps.Remove(step);
        _requestedSteps.Insert(0, step);
    }

    public void Clear()
    {
        _requestedSteps.Clear();
        ResetWaitingTimes();
    }

    public void OnBoardShown() => _boardShownAt = Time.GameSeconds;

    /// <summary>Returns the first step that can open now, or null. Removes this step, and also the steps that are not needed any more.</summary>
    public TutorialStepBase? TakeReadyStep()
    {
        IsStepWaitingForIdleBoard = false;
        // A player who has just closed a popup may already make the next move.
        if (PopupManager.IsAnyPopupActive())
            _startTimeOfWaitForIdlePlayer = null;
        var index = 0;
        while (index < _requestedSteps.Count)
        {
            var step = _requestedSteps[index];
            var isObsolete = !step.IsRequiredScreenShown || !CanStillOpen(step);
            if (isObsolete)
            {
                RemoveAt(index);
                continue;
            }
            if (MustWait(step) || MustWaitForIdlePlayer(step))
            {
                index++;
                continue;
            }
            if (!step.IsIntroStep && MustWaitForIdleBoard())
            {
                IsStepWaitingForIdleBoard = _requestedSteps.Exists(other =>
                    !other.WaitsForIdlePlayer && CanTopicStart(other) && other.IsConditionMetAndTargetOnScreen()
                );
                return null;
            }
            RemoveAt(index);
            var isTargetMissing = !step.IsIntroStep && !step.IsConditionMetAndTargetOnScreen();
            if (!isTargetMissing)
                return step;
        }
        return null;
    }

    private void RemoveAt(int index)
    {
        _requestedSteps.RemoveAt(index);
        ResetWaitingTimes();
    }

    private void ResetWaitingTimes()
    {
        _secondsWaitedForIdleBoard = 0;
        _startTimeOfWaitForIdlePlayer = null;
    }

    private bool CanStillOpen(TutorialStepBase step) => step.IsUnlockedAndNotCompleted() && !topics.IsDisabledByPlayer(step);

    private bool CanTopicStart(TutorialStepBase step) => topics.CanStart(step.MainStepOfTutorialTopic);

    private bool MustWait(TutorialStepBase step) => !CanTopicStart(step) || !step.CanBeShownNow() || !ScreenIdleCheck.IsScreenIdle;

    private bool MustWaitForIdlePlayer(TutorialStepBase step)
    {
        if (!step.WaitsForIdlePlayer || !step.IsConditionMetAndTargetOnScreen())
            return false;
        _startTimeOfWaitForIdlePlayer ??= Time.GameSeconds;
        // The player could not touch anything while the screen was changing. After a sale, the player may be about to undo it.
        var isPlayerIdle =
            Time.GameSeconds > _boardShownAt + IdleSecondsBeforeStep
            && ScreenIdleCheck.IsPlayerIdleForSeconds(IdleSecondsBeforeStep)
            && !CurrentGame.ShownBoard!.LastSale.CanUndo;
        return !isPlayerIdle && Time.GameSeconds < _startTimeOfWaitForIdlePlayer + MaxWaitForIdlePlayerSeconds;
    }

    private bool MustWaitForIdleBoard()
    {
        if (!ScreenIdleCheck.IsBoardBusy)
            return false;
        _secondsWaitedForIdleBoard += Time.DeltaSeconds;
        return _secondsWaitedForIdleBoard < MaxWaitForIdleBoardSeconds;
    }
}
