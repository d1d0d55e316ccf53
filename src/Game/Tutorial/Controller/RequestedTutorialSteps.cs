namespace RibbonRoom;

/// <summary>The steps that wait until the screen is ready and no other step is active. A step never opens immediately.</summary>
public sealed class RequestedTutorialSteps(TutorialStepCollection steps, TutorialTopics topics)
{
    private const float MaxWaitForIdleBoardSeconds = 3;

    private readonly List<TutorialStepBase> _requestedSteps = [];
    private float _secondsWaitedForIdleBoard;

    public bool IsEmpty => _requestedSteps.Count == 0;
    public bool IsCharacterSpeechNext => _requestedSteps is [CharacterSpeechTutorialStep, ..];

    /// <summary>True if the pause between topics does not delay all requested steps.</summary>
    public bool CanAnyStepStart => _requestedSteps.Exists(CanTopicStart);

    /// <summary>True if a step was ready at the last check, but items were moving on the board.</summary>
    public bool IsStepWaitingForIdleBoard { get; private set; }

    public bool Contains(TutorialStepId stepId) => _requestedSteps.Exists(step => step.Id == stepId);

    /// <summary>Requests a step. If its target is missing when the step could open, the step is dropped.</summary>
    public void Add(TutorialStepId stepId)
    {
        if (steps.Find(stepId) is not { IsActive: false } step || _requestedSteps.Contains(step))
            return;
        if (step.IsUnlockedAndNotCompleted())
            _requestedSteps.Add(step);
    }

    /// <summary>Puts a step before all other requested steps, because it continues the step that was shown last.</summary>
    public void AddAsNext(TutorialStepId stepId)
    {
        if (steps.Find(stepId) is not { } step || !step.IsUnlockedAndNotCompleted())
            return;
        _requestedSteps.Remove(step);
        _requestedSteps.Insert(0, step);
    }

    public void Clear()
    {
        _requestedSteps.Clear();
        _secondsWaitedForIdleBoard = 0;
    }

    /// <summary>Returns the first step that can open now, or null. Removes this step, and also the steps that are not needed any more.</summary>
    public TutorialStepBase? TakeReadyStep()
    {
        IsStepWaitingForIdleBoard = false;
        var index = 0;
        while (index < _requestedSteps.Count)
        {
            var step = _requestedSteps[index];
            var isObsolete = !step.IsRequiredScreenShown || !step.IsUnlockedAndNotCompleted();
            if (isObsolete)
            {
                RemoveAt(index);
                continue;
            }
            if (MustWait(step))
            {
                index++;
                continue;
            }
            if (!step.IsIntroStep && MustWaitForIdleBoard())
            {
                IsStepWaitingForIdleBoard = _requestedSteps.Exists(other =>
                    CanTopicStart(other) && other.IsConditionMetAndTargetOnScreen()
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
        _secondsWaitedForIdleBoard = 0;
    }

    private bool CanTopicStart(TutorialStepBase step) => topics.CanStart(step.MainStepOfTutorialTopic);

    private bool MustWait(TutorialStepBase step) => !CanTopicStart(step) || !step.CanBeShownNow() || !ScreenIdleCheck.IsScreenIdle;

    private bool MustWaitForIdleBoard()
    {
        if (!ScreenIdleCheck.IsBoardBusy)
            return false;
        _secondsWaitedForIdleBoard += Time.DeltaSeconds;
        return _secondsWaitedForIdleBoard < MaxWaitForIdleBoardSeconds;
    }
}
