namespace RibbonRoom;

/// <summary>
/// A feature's tutorial under way: a main step that stands for the whole, and the steps still to come. The first of these opens
/// as soon as the screen shows what it is about; until then the player is free.
/// </summary>
public sealed class TutorialSequence(TutorialController controller)
{
    public delegate void SequenceCompletedCallback();

    public TutorialStepId MainStep { get; private set; }
    public Queue<TutorialStepId> RemainingSteps { get; } = [];
    public bool IsActive => MainStep != TutorialStepId.None;

    /// <summary>A whole sequence is about one thing.</summary>
    public TutorialStepId Topic => Feature?.TutorialTopic ?? MainStep;

    /// <summary>Where the feature words the steps in its own way.</summary>
    public string TextTable { get; private set; } = "";

    /// <summary>The feature that teaches itself.</summary>
    public ITutorialHandler? Feature =>
        IsActive ? CurrentGame.Features?.GetHandlers<ITutorialHandler>().Find(feature => feature.MainTutorialStep == MainStep) : null;

    private SequenceCompletedCallback? CompletedCallback { get; set; }

    /// <summary>A sequence that was under way is dropped, and may begin anew another time.</summary>
    public void Start(TutorialStepId mainStep, List<int> steps, SequenceCompletedCallback? onCompleted, string textTable = "")
    {
        ClearSequence();
        MainStep = mainStep;
        TextTable = textTable;
        CompletedCallback = onCompleted;
        foreach (var stepNumber in steps)
        {
            var stepId = (TutorialStepId)stepNumber;
            // The list may begin with the main step itself, which shows nothing.
            if (stepId != MainStep && controller.HasStep(stepId))
                RemainingSteps.Enqueue(stepId);
        }
        ReportStatus(isActive: true);
        if (RemainingSteps.Count == 0)
            CompleteSequence();
    }

    /// <summary>One that only waits for its occasion lets another go first.</summary>
    public bool CanBeReplacedBy(ITutorialHandler feature) =>
        MainStep != feature.MainTutorialStep && !IsNextStep(controller.ActiveTutorialStepId);

    public TutorialStepBase? NextStep => RemainingSteps.TryPeek(out var next) ? controller.FindStep(next) : null;

    public bool IsNextStep(TutorialStepId step) => RemainingSteps.TryPeek(out var next) && next == step;

    /// <summary>Goes on when the step at the head of the queue has been learned.</summary>
    public void AdvanceToNextStep()
    {
        RemainingSteps.TryDequeue(out _);
        if (RemainingSteps.Count == 0)
            CompleteSequence();
    }

    public void ClearSequence()
    {
        MainStep = TutorialStepId.None;
        TextTable = "";
        CompletedCallback = null;
        RemainingSteps.Clear();
    }

    /// <summary>All has been said, or the player wants to hear no more.</summary>
    public void CompleteSequence()
    {
        var onCompleted = CompletedCallback;
        controller.BoardEntity.CompleteTutorialStep(MainStep);
        ReportStatus(isActive: false);
        ClearSequence();
        onCompleted?.Invoke();
    }

    private void ReportStatus(bool isActive) =>
        EventBus<ReportEvents.TutorialChanged>.Raise(
            new(isActive, new TutorialStepConfig { Index = MainStep }.GetReportName(), controller.BoardEntity)
        );
}
