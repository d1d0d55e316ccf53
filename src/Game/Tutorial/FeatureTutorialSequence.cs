namespace RibbonRoom;

/// <summary>The running tutorial of a feature: its remaining steps, and the main step, whose id identifies the tutorial.</summary>
public sealed class FeatureTutorialSequence(TutorialStepCollection steps, TutorialTopics topics)
{
    public delegate void SequenceCompletedCallback();

    public TutorialStepId TutorialId { get; private set; }
    public Queue<TutorialStepId> RemainingSteps { get; } = [];
    public bool IsActive => TutorialId != TutorialStepId.None;

    /// <summary>The topic that all steps of the sequence share.</summary>
    public TutorialStepId MainStepOfTutorialTopic => Feature?.MainStepOfTutorialTopic ?? TutorialId;

    /// <summary>The text table with the feature's own texts, or an empty text.</summary>
    public string TextTableName { get; private set; } = "";

    /// <summary>The feature that the tutorial explains.</summary>
    public IFeatureWithTutorial? Feature =>
        IsActive ? CurrentGame.Features?.GetHandlers<IFeatureWithTutorial>().Find(feature => feature.TutorialId == TutorialId) : null;

    private SequenceCompletedCallback? OnSequenceCompleted { get; set; }

    /// <summary>Starts a new sequence. A sequence that is already running is dropped.</summary>
    public void Start(TutorialStepId tutorialId, List<int> stepNumbers, SequenceCompletedCallback? onCompleted, string textTableName = "")
    {
        ClearSequence();
        TutorialId = tutorialId;
        TextTableName = textTableName;
        OnSequenceCompleted = onCompleted;
        foreach (var stepNumber in stepNumbers)
        {
            var stepId = (TutorialStepId)stepNumber;
            var isMainStepThatShowsNothing = stepId == TutorialId;
            if (!isMainStepThatShowsNothing && steps.Contains(stepId))
                RemainingSteps.Enqueue(stepId);
        }
        ReportTutorialStartOrEnd(isStart: true);
        if (RemainingSteps.Count == 0)
            CompleteSequence();
    }

    /// <summary>True if the running sequence belongs to another feature and none of its steps is open.</summary>
    public bool CanBeReplacedByTutorialOf(IFeatureWithTutorial feature) =>
        TutorialId != feature.TutorialId && NextStep is not { IsActive: true };

    public TutorialStepBase? NextStep => RemainingSteps.TryPeek(out var next) ? steps.Find(next) : null;

    public bool IsNextStep(TutorialStepId step) => RemainingSteps.TryPeek(out var next) && next == step;

    /// <summary>Returns the next step if it can open now, otherwise null.</summary>
    public TutorialStepBase? FindReadyStep()
    {
        var step = NextStep;
        if (step == null || !step.IsRequiredScreenShown)
            return null;
        if (!topics.CanStart(MainStepOfTutorialTopic) || !ScreenIdleCheck.IsScreenIdle)
            return null;
        return step.CanBeShownNow() && step.IsConditionMetAndTargetOnScreen() ? step : null;
    }

    /// <summary>Removes the completed step, and ends the sequence if that was the last step.</summary>
    public void AdvanceToNextStep()
    {
        RemainingSteps.TryDequeue(out _);
        if (RemainingSteps.Count == 0)
            CompleteSequence();
    }

    public void ClearIfFeatureHasEnded()
    {
        if (IsActive && Feature == null)
            ClearSequence();
    }

    public void ClearSequence()
    {
        TutorialId = TutorialStepId.None;
        TextTableName = "";
        OnSequenceCompleted = null;
        RemainingSteps.Clear();
    }

    public void CompleteSequence()
    {
        var onCompleted = OnSequenceCompleted;
        CurrentGame.Player!.CompleteTutorialStep(TutorialId);
        ReportTutorialStartOrEnd(isStart: false);
        ClearSequence();
        onCompleted?.Invoke();
    }

    private void ReportTutorialStartOrEnd(bool isStart) =>
        EventBus<AnalyticsEvents.TutorialStartedOrFinished>.Raise(
            new(isStart, new TutorialStepConfig { Index = TutorialId }.GetStepNameForAnalytics(), CurrentGame.Player!)
        );
}
