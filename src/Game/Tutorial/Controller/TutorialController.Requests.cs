namespace RibbonRoom;

// A step is never opened on the spot. It is asked for, and opens when the screen is ready for it and no other step is open.
public sealed partial class TutorialController
{
    /// <summary>The steps up to this one open one after the other; all later ones when their occasion arises.</summary>
    public const TutorialStepId LastIntroStep = TutorialStepId.BackToBoard;

    private const float MaxWaitForIdleBoardSeconds = 3;

    /// <summary>Numbers of later steps that are no longer taught.</summary>
    private static readonly int[] RemovedStepNumbers = [22, 23, 24, 25, 26, 38, 39, 76, 77, 116];

    private readonly List<TutorialStepBase> _requestedSteps = [];
    private float _inputBlockSeconds,
        _openDelaySeconds,
        _secondsWaitedForIdleBoard;

    private bool CanOpenStep => _openDelaySeconds <= 0 && _isScreenChangeCompleted && !IsLevelUpActive && !_isItemDragged;

    /// <summary>Whether the player's taps are kept back for the moment, because a step is about to open.</summary>
    public bool IsInputBlocked => _inputBlockSeconds > 0;

    /// <summary>What follows a popup that she has just closed goes before other popups: a friend's first words, or a feature's lesson.</summary>
    public bool IsSpeechOrSequenceDue => _requestedSteps is [CharacterSpeechStep, ..] || FindReadySequenceStep() != null;

    /// <summary>Whether it is to open as soon as it can.</summary>
    public bool IsStepRequested(TutorialStepId stepId) => _requestedSteps.Exists(step => step.Id == stepId);

    /// <summary>Asks for steps, the first in line first. One that has nothing to point at when its turn comes is forgotten.</summary>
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

    /// <summary>Asks for a step that continues the one just finished, ahead of all that wait.</summary>
    public void RequestStepBeforeOthers(TutorialStepId stepId)
    {
        if (FindStep(stepId) is not { } step || !step.IsUnlockedAndNotCompleted())
            return;
        _requestedSteps.Remove(step);
        _requestedSteps.Insert(0, step);
    }

    /// <summary>The first step of the opening that is still to come.</summary>
    public TutorialStepBase? FindNextIntroStep()
    {
        for (var index = TutorialStepId.FirstMerge; index <= LastIntroStep; index++)
        {
            if (BoardEntity.IsTutorialStepCompleted(index))
                continue;
            var step = FindStep(index);
            // A number that is not scripted is passed, like a step whose deed was done just before the game closed.
            if (step != null && BoardEntity.User.Level == 1 && !step.IsCompletedByMerge())
                return step;
            BoardEntity.CompleteTutorialStep(index);
        }
        CompleteRemovedSteps();
        return null;
    }

    /// <summary>Who has come as far as such a step has it behind her, too.</summary>
    private void CompleteRemovedSteps()
    {
        var nextNumber = BoardEntity.GetMaxCompletedTutorialStep() + 1;
        while (RemovedStepNumbers.Contains(nextNumber))
        {
            BoardEntity.CompleteTutorialStep(nextNumber);
            nextNumber++;
        }
    }

    /// <param name="delaySeconds">Seconds in which the player only watches.</param>
    public void RequestNextIntroStep(float delaySeconds = 0)
    {
        if (StepsById.Count == 0 || ActiveStep != null)
            return;
        var nextStep = FindNextIntroStep();
        if (nextStep == null || !nextStep.IsScreenShown)
            return;
        RequestStepBeforeOthers(nextStep.Id);
        _openDelaySeconds = Math.Max(_openDelaySeconds, delaySeconds);
        BlockInput(_openDelaySeconds);
    }

    /// <summary>Records the opening's steps up to this one, for a player whose game has gone another way.</summary>
    public void SkipIntroSteps(TutorialStepId lastStep)
    {
        for (var index = TutorialStepId.FirstMerge; index <= lastStep; index++)
            BoardEntity.CompleteTutorialStep(index);
    }

    /// <summary>Keeps taps back until a step opens, but never longer than this; then the opening goes on by itself.</summary>
    public void BlockInput(float seconds) => _inputBlockSeconds = Math.Max(_inputBlockSeconds, seconds);

    private void UpdateInputBlock()
    {
        _openDelaySeconds -= Time.DeltaSeconds;
        if (!IsInputBlocked)
            return;
        _inputBlockSeconds -= Time.DeltaSeconds;
        if (!IsInputBlocked && _requestedSteps.Count == 0)
            RequestNextIntroStep();
    }

    private void ClearRequests()
    {
        _requestedSteps.Clear();
        _inputBlockSeconds = 0;
        _openDelaySeconds = 0;
        _secondsWaitedForIdleBoard = 0;
    }

    private void OpenSequenceStepIfReady()
    {
        // The feature may have ended meanwhile.
        if (TutorialSequence is { IsActive: true, Feature: null })
            TutorialSequence.ClearSequence();
        var readyStep = FindReadySequenceStep();
        if (readyStep != null)
            OpenStep(readyStep);
    }

    private TutorialStepBase? FindReadySequenceStep()
    {
        if (!CanOpenStep)
            return null;
        var step = TutorialSequence.NextStep;
        if (step == null || !step.IsScreenShown)
            return null;
        if (!CanStartTopic(TutorialSequence.Topic) || !PlayerActivity.IsIdle)
            return null;
        return step.CanBeShownNow() && step.IsReadyToOpen() ? step : null;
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
            var isWanted = step.IsScreenShown && step.IsUnlockedAndNotCompleted();
            if (isWanted && MustRequestWait(step))
            {
                index++;
                continue;
            }
            if (isWanted && !step.IsIntroStep && IsBoardBusy())
            {
                _secondsWaitedForIdleBoard += Time.DeltaSeconds;
                if (_secondsWaitedForIdleBoard < MaxWaitForIdleBoardSeconds)
                {
                    LetBoardBecomeIdle();
                    return;
                }
            }
            _requestedSteps.RemoveAt(index);
            _secondsWaitedForIdleBoard = 0;
            var canOpen = isWanted && (step.IsIntroStep || step.IsReadyToOpen());
            if (canOpen)
            {
                OpenStep(step);
                return;
            }
        }
    }

    private void RequestDueBoardStep()
    {
        var canRequestedStepStart = _requestedSteps.Exists(step => CanStartTopic(step.Topic));
        if (canRequestedStepStart || !IsGameIdle)
            return;
        var dueStep = SkipKnownStepsAndFindDueBoardStep();
        if (dueStep != null)
            _requestedSteps.Add(dueStep);
    }

    private bool MustRequestWait(TutorialStepBase step) => !CanStartTopic(step.Topic) || !step.CanBeShownNow() || !PlayerActivity.IsIdle;

    // A quick player would never let the board come to rest.
    private void LetBoardBecomeIdle()
    {
        var isAnyRequestReady = _requestedSteps.Exists(step => CanStartTopic(step.Topic) && step.IsReadyToOpen());
        if (isAnyRequestReady)
            BlockInput(2 * Time.DeltaSeconds);
    }

    /// <summary>Nothing is open or about to, no ad either, and what she has won has landed.</summary>
    private static bool IsGameIdle =>
        PlayerActivity.IsIdleWithoutPopup
        && MasterController.Instance is { IsAdOpen: false } master
        && !master.AreRewardsFlying()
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
