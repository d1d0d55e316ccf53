namespace RibbonRoom;

// A step is never opened on the spot. It is asked for, and opens when the screen is ready for it and no other step is open.
public sealed partial class TutorialController
{
    /// <summary>The steps up to this one open one after the other; all later ones when their occasion arises.</summary>
    public const TutorialIndex LastLinearStep = TutorialIndex.BackToBoard;

    private const float LongestWaitForCalm = 3;

    /// <summary>Numbers of later steps that are no longer taught.</summary>
    private static readonly int[] FormerSteps = [22, 23, 24, 25, 26, 38, 39, 76, 77, 116];

    private readonly List<TutorialStepBase> _requests = [];
    private float _holdSeconds,
        _delaySeconds,
        _secondsWaited;

    private bool MayOpen => _delaySeconds <= 0 && _cameraChangeProcessed && !IsLevelUpActive && !_hasDraggingItem;

    /// <summary>Whether the player's taps are kept back for the moment, because a step is about to open.</summary>
    public bool IsHolding => _holdSeconds > 0;

    /// <summary>What follows a popup that she has just closed goes before other popups: a friend's first words, or a feature's lesson.</summary>
    public bool IsAboutToSpeak => _requests is [SpeechStep, ..] || FindStepOfSequence() != null;

    /// <summary>Whether it is to open as soon as it can.</summary>
    public bool IsAskedFor(TutorialIndex index) => _requests.Exists(step => step.Index == index);

    /// <summary>Asks for steps, the first in line first. One that has nothing to point at when its turn comes is forgotten.</summary>
    public void Request(params ReadOnlySpan<TutorialIndex> steps)
    {
        foreach (var index in steps)
        {
            if (GetTutorialStep(index) is not { IsActive: false } step || _requests.Contains(step))
                continue;
            if (step.IsNonCompletedAndPreconditionSatisfied())
                _requests.Add(step);
        }
    }

    /// <summary>Asks for a step that continues the one just finished, ahead of all that wait.</summary>
    public void HandOver(TutorialIndex index)
    {
        if (GetTutorialStep(index) is not { } step || !step.IsNonCompletedAndPreconditionSatisfied())
            return;
        _requests.Remove(step);
        _requests.Insert(0, step);
    }

    /// <summary>The first step of the opening that is still to come.</summary>
    public TutorialStepBase? FindNextTutorialStep()
    {
        for (var index = TutorialIndex.FirstMerge; index <= LastLinearStep; index++)
        {
            if (BoardEntity.IsTutorialStepCompleted(index))
                continue;
            // A number that is not scripted is passed, like a step whose deed was done just before the game closed.
            if (GetTutorialStep(index) is { } step && BoardEntity.User.Level == 1 && !step.IsCompleted())
                return step;
            BoardEntity.AddToCompletedTutorials(index);
        }
        PassFormerSteps();
        return null;
    }

    /// <summary>Who has come as far as such a step has it behind her, too.</summary>
    private void PassFormerSteps()
    {
        for (var next = BoardEntity.GetMaxCompletedTutorialStep() + 1; FormerSteps.Contains(next); next++)
            BoardEntity.AddToCompletedTutorials(next);
    }

    /// <param name="delay">Seconds in which the player only watches.</param>
    public void OpenTutorialStepIfAny(float delay = 0)
    {
        if (TutorialSteps.Count == 0 || ActiveTutorialStep != null || FindNextTutorialStep() is not { IsOnItsScreen: true } next)
            return;
        HandOver(next.Index);
        _delaySeconds = Math.Max(_delaySeconds, delay);
        Hold(_delaySeconds);
    }

    /// <summary>Records the opening's steps up to this one, for a player whose game has gone another way.</summary>
    public void SkipLinearSteps(TutorialIndex last)
    {
        for (var index = TutorialIndex.FirstMerge; index <= last; index++)
            BoardEntity.AddToCompletedTutorials(index);
    }

    /// <summary>Keeps taps back until a step opens, but never longer than this; then the opening goes on by itself.</summary>
    public void Hold(float seconds) => _holdSeconds = Math.Max(_holdSeconds, seconds);

    private void CountDownHold()
    {
        _delaySeconds -= Time.Delta;
        if (_holdSeconds > 0 && (_holdSeconds -= Time.Delta) <= 0 && _requests.Count == 0)
            OpenTutorialStepIfAny();
    }

    private void ForgetRequests()
    {
        _requests.Clear();
        _holdSeconds = _delaySeconds = _secondsWaited = 0;
    }

    private void OpenStepOfSequence()
    {
        // The feature may have ended meanwhile.
        if (SequentialTutorial is { IsActive: true, Feature: null })
            SequentialTutorial.Clear();
        if (FindStepOfSequence() is { } step)
            OpenStep(step);
    }

    private TutorialStepBase? FindStepOfSequence() =>
        MayOpen
        && SequentialTutorial.Next is { IsOnItsScreen: true } step
        && MayBegin(SequentialTutorial.Topic)
        && PlayerActivity.IsAtRest
        && step.IsOnStage()
        && step.IsReadyToOpen()
            ? step
            : null;

    private void OpenRequestedStep()
    {
        if (!MayOpen)
            return;
        if (!_requests.Exists(step => MayBegin(step.Topic)) && IsCalm && FindBoardLesson() is { } lesson)
            _requests.Add(lesson);
        for (var i = 0; i < _requests.Count; i++)
        {
            var step = _requests[i];
            var isWanted = step.IsOnItsScreen && step.IsNonCompletedAndPreconditionSatisfied();
            if (isWanted && (!MayBegin(step.Topic) || !step.IsOnStage() || !PlayerActivity.IsAtRest))
                continue;
            if (isWanted && !step.IsLinear && IsBoardBusy() && (_secondsWaited += Time.Delta) < LongestWaitForCalm)
            {
                // A quick player would never let the board come to rest.
                if (_requests.Exists(request => MayBegin(request.Topic) && request.IsReadyToOpen()))
                    Hold(2 * Time.Delta);
                return;
            }
            _requests.RemoveAt(i--);
            _secondsWaited = 0;
            if (!isWanted || !(step.IsLinear || step.IsReadyToOpen()))
                continue;
            OpenStep(step);
            return;
        }
    }

    /// <summary>Nothing is open or about to, no ad either, and what she has won has landed.</summary>
    private static bool IsCalm =>
        PlayerActivity.IsFree && MasterController.Instance is { IsAdsOpened: false } master && !master.IsAnimating() && !PopupManager.IsAboutToOpen;

    private bool IsBoardBusy() =>
        BoardController.Positions.Exists(static position =>
            position.Item?.ItemRuntimeData
                is { SpawnLock: true }
                    or { DragLock: true }
                    or { MergeTargetLock: true }
                    or { IsFlyingToTask: true }
        )
        || BoardController.GetBoardTaskItemControllers()?.Exists(static card => card.IsCompleted) == true;
}
