namespace RibbonRoom;

// Opens requested steps. A step never opens immediately: it waits until the screen is ready and no other step is active.
public sealed partial class TutorialController
{
    private const float MaxWaitForIdleBoardSeconds = 3;

    private readonly List<TutorialStepBase> _requestedSteps = [];
    private float _secondsBeforeNextStep,
        _secondsWaitedForIdleBoard;

    private bool CanOpenStep => _secondsBeforeNextStep <= 0 && _isScreenChangeCompleted && !IsLevelUpPopupOpenOrDue && !_isItemDragged;

    /// <summary>True if a character's speech or a feature's tutorial is about to open.</summary>
    public bool IsCharacterSpeechOrFeatureTutorialDue =>
        _requestedSteps is [CharacterSpeechTutorialStep, ..] || FindReadyFeatureTutorialStep() != null;

    /// <summary>True if the step is waiting to open.</summary>
    public bool IsStepRequested(TutorialStepId stepId) => _requestedSteps.Exists(step => step.Id == stepId);

    /// <summary>Requests steps in the given order. If a step's target is missing when the step could open, the step is dropped.</summary>
    public void RequestSteps(params ReadOnlySpan<TutorialStepId> steps)
    {
        foreach (var index in steps)
        {
            if (Steps.Find(index) is not { IsActive: false } step || _requestedSteps.Contains(step))
                continue;
            if (step.IsUnlockedAndNotCompleted())
                _requestedSteps.Add(step);
        }
    }

    /// <summary>Puts a step before all other requested steps, because it continues the step that was shown last.</summary>
    public void RequestStepAsNext(TutorialStepId stepId)
    {
        if (Steps.Find(stepId) is not { } step || !step.IsUnlockedAndNotCompleted())
            return;
        _requestedSteps.Remove(step);
        _requestedSteps.Insert(0, step);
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
        if (!Topics.CanStart(FeatureTutorialSequence.MainStepOfTutorialTopic) || !ScreenIdleCheck.IsScreenIdle)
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
        var canRequestedStepStart = _requestedSteps.Exists(step => Topics.CanStart(step.MainStepOfTutorialTopic));
        if (canRequestedStepStart || !IsGameIdle)
            return;
        var dueStep = SkipDoneStepsAndFindDueStep();
        if (dueStep != null)
            _requestedSteps.Add(dueStep);
    }

    private bool MustRequestedStepWait(TutorialStepBase step) =>
        !Topics.CanStart(step.MainStepOfTutorialTopic) || !step.CanBeShownNow() || !ScreenIdleCheck.IsScreenIdle;

    /// <summary>True if no popup, step or ad is open or about to open, and all rewards have landed.</summary>
    private static bool IsGameIdle =>
        ScreenIdleCheck.IsScreenIdleWithoutPopup
        && GameRoot.Instance is { IsAdOpen: false } gameRoot
        && !gameRoot.RewardFlights.AreRewardsFlying
        && !PopupManager.WillPopupOpenNextFrame;

    private bool IsBoardBusy() =>
        BoardController.Grid.Positions.Exists(static position =>
            position.Item?.ItemRuntimeData
                is { SpawnLock: true }
                    or { DragLock: true }
                    or { MergeTargetLock: true }
                    or { IsFlyingToTask: true }
        )
        || BoardController.ScreenParts.GetTaskCards()?.Exists(static card => card.IsCompleted) == true;

    /// <summary>Requests a step that points at the given button or item.</summary>
    public void RequestStepPointingAtTarget(TutorialStepId stepId, object? target = null)
    {
        if (Steps.Find(stepId) is not { } step)
            return;
        if (target != null && !step.IsActive)
            step.SetTargetButtonOrItem(target);
        RequestSteps(stepId);
    }
}
