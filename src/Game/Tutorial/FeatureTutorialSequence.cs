namespace RibbonRoom;

/// <summary>The running tutorial of a feature: a main step that stands for the whole sequence, and the remaining steps.</summary>
public sealed class FeatureTutorialSequence(TutorialController controller)
{
    public delegate void SequenceCompletedCallback();

    public TutorialStepId MainStep { get; private set; }
    public Queue<TutorialStepId> RemainingSteps { get; } = [];
    public bool IsActive => MainStep != TutorialStepId.None;

    /// <summary>The topic that all steps of the sequence share.</summary>
    public TutorialStepId Topic => Feature?.TutorialTopic ?? MainStep;

    /// <summary>The text table with the feature's own texts, or an empty text.</summary>
    public string TextTableName { get; private set; } = "";

    /// <summary>The feature that the tutorial explains.</summary>
    public IFeatureWithTutorial? Feature =>
        IsActive ? CurrentGame.Features?.GetHandlers<IFeatureWithTutorial>().Find(feature => feature.MainTutorialStep == MainStep) : null;

    private SequenceCompletedCallback? OnSequenceCompleted { get; set; }

    /// <summary>Starts a new sequence. A sequence that is already running is dropped.</summary>
    public void Start(TutorialStepId mainStep, List<int> steps, SequenceCompletedCallback? onCompleted, string textTable = "")
    {
        ClearSequence();
        MainStep = mainStep;
        TextTableName = textTable;
        OnSequenceCompleted = onCompleted;
        foreach (var stepNumber in steps)
        {
            var stepId = (TutorialStepId)stepNumber;
            // The main step shows nothing, so it is left out.
            if (stepId != MainStep && controller.DoesStepExist(stepId))
                RemainingSteps.Enqueue(stepId);
        }
        ReportTutorialStartOrEnd(isStart: true);
        if (RemainingSteps.Count == 0)
            CompleteSequence();
    }

    /// <summary>True if the running sequence belongs to another feature and none of its steps is open.</summary>
    public bool CanBeReplacedBy(IFeatureWithTutorial feature) =>
        MainStep != feature.MainTutorialStep && !IsNextStep(controller.ActiveTutorialStepId);

    public TutorialStepBase? NextStep => RemainingSteps.TryPeek(out var next) ? controller.FindStep(next) : null;

    public bool IsNextStep(TutorialStepId step) => RemainingSteps.TryPeek(out var next) && next == step;

    /// <summary>Removes the completed step, and ends the sequence if that was the last step.</summary>
    public void AdvanceToNextStep()
    {
        RemainingSteps.TryDequeue(out _);
        if (RemainingSteps.Count == 0)
            CompleteSequence();
    }

    public void ClearSequence()
    {
        MainStep = TutorialStepId.None;
        TextTableName = "";
        OnSequenceCompleted = null;
        RemainingSteps.Clear();
    }

    /// <summary>Marks the whole sequence as completed.</summary>
    public void CompleteSequence()
    {
        var onCompleted = OnSequenceCompleted;
        controller.PlayerSave.CompleteTutorialStep(MainStep);
        ReportTutorialStartOrEnd(isStart: false);
        ClearSequence();
        onCompleted?.Invoke();
    }

    private void ReportTutorialStartOrEnd(bool isStart) =>
        EventBus<AnalyticsEvents.TutorialStartedOrFinished>.Raise(
            new(isStart, new TutorialStepConfig { Index = MainStep }.GetReportName(), controller.PlayerSave)
        );
}
