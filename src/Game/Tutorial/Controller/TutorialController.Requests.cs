namespace RibbonRoom;

// Opens requested steps. A step never opens immediately: it waits until the screen is ready and no other step is active.
public sealed partial class TutorialController
{
    /// <summary>The last step of the intro.</summary>
    public const TutorialStepId FinalIntroStep = TutorialStepId.BackToBoard;

    private const float MaxWaitForIdleBoardSeconds = 3;

    /// <summary>Numbers of steps after the intro that do not exist any more.</summary>
    private static readonly int[] StepNumbersRemovedFromGame = [22, 23, 24, 25, 26, 38, 39, 76, 77, 116];

    private readonly List<TutorialStepBase> _requestedSteps = [];
    private float _remainingInputBlockSeconds,
        _secondsBeforeNextStep,
        _secondsWaitedForIdleBoard;

    private bool CanOpenStep => _secondsBeforeNextStep <= 0 && _isScreenChangeCompleted && !IsLevelUpPopupOpenOrDue && !_isItemDragged;

    /// <summary>True if taps are ignored for the moment, because a step is about to open.</summary>
    public bool IsInputBlocked => _remainingInputBlockSeconds > 0;

    /// <summary>True if a character's speech or a feature's tutorial is about to open.</summary>
    public bool IsCharacterSpeechOrFeatureTutorialDue =>
        _requestedSteps is [CharacterSpeechTutorialStep, ..] || FindReadyFeatureTutorialStep() != null;

    /// <summary>True if the step is waiting to open.</summary>
    public bool IsStepRequested(TutorialStepId stepId) => _requestedSteps.Exists(step => step.Id == stepId);

    /// <summary>Requests steps in this order. If a step's target is missing when the step could open, the step is dropped.</summary>
    public void RequestSteps(params ReadOnlySpan<TutorialStepId> steps)
    {
        foreach (var index in steps)
        {
            if (FindStep(index) is not { IsActive: false } step || _requestedSteps.Contains(step))
                continue;
            if (step.IsUnlockedAndNotCompleted())
                _requestedSteps.Add(step);
        }
    }

    /// <summary>Puts a step before all other requested steps, because it continues the step that was shown last.</summary>
    public void RequestStepAsNext(TutorialStepId stepId)
    {
        if (FindStep(stepId) is not { } step || !step.IsUnlockedAndNotCompleted())
            return;
        _requestedSteps.Remove(step);
        _requestedSteps.Insert(0, step);
    }

    /// <summary>
    /// Returns the next step of the intro, or null if the intro is over. Marks steps as completed that are already done or do not exist.
    /// </summary>
    public TutorialStepBase? SkipToNextIntroStep()
    {
        for (var index = TutorialStepId.FirstMerge; index <= FinalIntroStep; index++)
        {
            if (PlayerSave.IsTutorialStepCompleted(index))
                continue;
            var step = FindStep(index);
            // Skips numbers without a step, and steps whose action was done just before the game closed.
            if (step != null && PlayerSave.User.Level == 1 && !step.WasActionDoneBeforeOpening())
                return step;
            PlayerSave.CompleteTutorialStep(index);
        }
        CompleteStepsRemovedFromGame();
        return null;
    }

    /// <summary>Marks removed steps as completed that directly follow the player's last completed step.</summary>
    private void CompleteStepsRemovedFromGame()
    {
        var nextNumber = PlayerSave.GetMaxCompletedTutorialStep() + 1;
        while (StepNumbersRemovedFromGame.Contains(nextNumber))
        {
            PlayerSave.CompleteTutorialStep(nextNumber);
            nextNumber++;
        }
    }

    /// <param name="delaySeconds">The seconds in which the player can only watch.</param>
    public void RequestNextIntroStep(float delaySeconds = 0)
    {
        if (StepsById.Count == 0 || ActiveStep != null)
            return;
        var nextStep = SkipToNextIntroStep();
        if (nextStep == null || !nextStep.IsRequiredScreenShown)
            return;
        RequestStepAsNext(nextStep.Id);
        _secondsBeforeNextStep = Math.Max(_secondsBeforeNextStep, delaySeconds);
        BlockInput(_secondsBeforeNextStep);
    }

    /// <summary>Marks the steps of the intro up to this one as completed, without showing them.</summary>
    public void SkipIntroSteps(TutorialStepId lastSkippedStep)
    {
        for (var index = TutorialStepId.FirstMerge; index <= lastSkippedStep; index++)
            PlayerSave.CompleteTutorialStep(index);
    }

    /// <summary>
    /// Ignores taps until a step opens, but at most for this time. When the time is over, the next intro step is requested.
    /// </summary>
    public void BlockInput(float seconds) => _remainingInputBlockSeconds = Math.Max(_remainingInputBlockSeconds, seconds);

    private void UpdateInputBlock()
    {
        _secondsBeforeNextStep -= Time.DeltaSeconds;
        if (!IsInputBlocked)
            return;
        _remainingInputBlockSeconds -= Time.DeltaSeconds;
        if (!IsInputBlocked && _requestedSteps.Count == 0)
            RequestNextIntroStep();
    }

    private void ClearRequestedSteps()
    {
        _requestedSteps.Clear();
        _remainingInputBlockSeconds = 0;
        _secondsBeforeNextStep = 0;
        _secondsWaitedForIdleBoard = 0;
    }

    private void OpenFeatureTutorialStepIfReady()
    {
        // The feature may have ended since its tutorial started.
        if (FeatureTutorialSequence is { IsActive: true, Feature: null })
            FeatureTutorialSequence.ClearSequence();
        var readyStep = FindReadyFeatureTutorialStep();
        if (readyStep != null)
            OpenStep(readyStep);
    }

    private TutorialStepBase? FindReadyFeatureTutorialStep()
    {
        if (!CanOpenStep)
            return null;
        var step = FeatureTutorialSequence.NextStep;
        if (step == null || !step.IsRequiredScreenShown)
            return null;
        if (!CanStartTopic(FeatureTutorialSequence.Topic) || !ScreenActivity.IsScreenIdle)
            return null;
        return step.CanBeShownNow() && step.IsConditionMetAndTargetOnScreen() ? step : null;
    }

    private void OpenRequestedStepIfReady()
    {
        if (!CanOpenStep)
            return;
        RequestDueBoardStep();
        var index = 0;
        while (index < _requestedSteps.Count)
        {
            var step = _requestedSteps[index];
            var isObsolete = !step.IsRequiredScreenShown || !step.IsUnlockedAndNotCompleted();
            if (isObsolete)
            {
                RemoveRequestedStep(index);
                continue;
            }
            if (MustRequestedStepWait(step))
            {
                index++;
                continue;
            }
            if (!step.IsIntroStep && MustWaitForIdleBoard())
            {
                BlockInputUntilBoardIsIdle();
                return;
            }
            RemoveRequestedStep(index);
            var isTargetMissing = !step.IsIntroStep && !step.IsConditionMetAndTargetOnScreen();
            if (isTargetMissing)
                continue;
            OpenStep(step);
            return;
        }
    }

    private bool MustWaitForIdleBoard()
    {
        if (!IsBoardBusy())
            return false;
        _secondsWaitedForIdleBoard += Time.DeltaSeconds;
        return _secondsWaitedForIdleBoard < MaxWaitForIdleBoardSeconds;
    }

    private void RemoveRequestedStep(int index)
    {
        _requestedSteps.RemoveAt(index);
        _secondsWaitedForIdleBoard = 0;
    }

    private void RequestDueBoardStep()
    {
        var canRequestedStepStart = _requestedSteps.Exists(step => CanStartTopic(step.Topic));
        if (canRequestedStepStart || !IsGameIdle)
            return;
        var dueStep = SkipDoneStepsAndFindDueStep();
        if (dueStep != null)
            _requestedSteps.Add(dueStep);
    }

    private bool MustRequestedStepWait(TutorialStepBase step) =>
        !CanStartTopic(step.Topic) || !step.CanBeShownNow() || !ScreenActivity.IsScreenIdle;

    // Ignores taps while a requested step waits for the board to become idle. Otherwise a player who taps quickly would keep the board
    // busy.
    private void BlockInputUntilBoardIsIdle()
    {
        var isAnyRequestReady = _requestedSteps.Exists(step => CanStartTopic(step.Topic) && step.IsConditionMetAndTargetOnScreen());
        if (isAnyRequestReady)
            BlockInput(2 * Time.DeltaSeconds);
    }

    /// <summary>True if no popup, step or ad is open or about to open, and all rewards have landed.</summary>
    private static bool IsGameIdle =>
        ScreenActivity.IsScreenIdleWithoutPopup
        && GameRoot.Instance is { IsAdOpen: false } gameRoot
        && !gameRoot.AreRewardsFlying()
        && !PopupManager.WillPopupOpenNextFrame;

    private bool IsBoardBusy() =>
        BoardController.Positions.Exists(static position =>
            position.Item?.ItemRuntimeData
                is { SpawnLock: true }
                    or { DragLock: true }
                    or { MergeTargetLock: true }
                    or { IsFlyingToTask: true }
        )
        || BoardController.GetTaskCards()?.Exists(static card => card.IsCompleted) == true;
}
