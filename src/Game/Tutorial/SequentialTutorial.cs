namespace RibbonRoom;

/// <summary>
/// A feature's tutorial under way: a main step that stands for the whole, and the steps still to come. The first of these opens
/// as soon as the screen shows what it is about; until then the player is free.
/// </summary>
public sealed class SequentialTutorial(TutorialController controller)
{
    public delegate void SequentialTutorialComplete();

    public TutorialIndex MainTutorialStep { get; private set; }
    public Queue<TutorialIndex> IndexQueue { get; } = [];
    public bool IsActive => MainTutorialStep != TutorialIndex.None;

    /// <summary>A whole sequence is about one thing.</summary>
    public TutorialIndex Topic => Feature?.Topic ?? MainTutorialStep;

    /// <summary>Where the feature words the steps in its own way.</summary>
    public string TextTable { get; private set; } = "";

    /// <summary>The feature that teaches itself.</summary>
    public ITutorialHandler? Feature =>
        IsActive ? CurrentGame.Features?.GetHandlers<ITutorialHandler>().Find(feature => feature.TutorialIndex == MainTutorialStep) : null;

    private SequentialTutorialComplete? Complete { get; set; }

    /// <summary>A sequence that was under way is dropped, and may begin anew another time.</summary>
    public void Start(TutorialIndex mainStep, List<int> steps, SequentialTutorialComplete? complete, string textTable = "")
    {
        Clear();
        (MainTutorialStep, TextTable, Complete) = (mainStep, textTable, complete);
        // The list may begin with the main step itself, which shows nothing.
        foreach (var index in steps.Select(index => (TutorialIndex)index).Where(controller.HasStep))
            if (index != MainTutorialStep)
                IndexQueue.Enqueue(index);
        Report(isActive: true);
        if (IndexQueue.Count == 0)
            Finish();
    }

    /// <summary>One that only waits for its occasion lets another go first.</summary>
    public bool MayGiveWayTo(ITutorialHandler feature) => MainTutorialStep != feature.TutorialIndex && !IsNext(controller.ActiveIndex);

    public TutorialStepBase? Next => IndexQueue.TryPeek(out var next) ? controller.GetTutorialStep(next) : null;

    public bool IsNext(TutorialIndex step) => IndexQueue.TryPeek(out var next) && next == step;

    /// <summary>Goes on when the step at the head of the queue has been learned.</summary>
    public void MoveNext()
    {
        IndexQueue.TryDequeue(out _);
        if (IndexQueue.Count == 0)
            Finish();
    }

    public void Clear()
    {
        (MainTutorialStep, TextTable, Complete) = (TutorialIndex.None, "", null);
        IndexQueue.Clear();
    }

    /// <summary>All has been said, or the player wants to hear no more.</summary>
    public void Finish()
    {
        var complete = Complete;
        controller.BoardEntity.AddToCompletedTutorials(MainTutorialStep);
        Report(isActive: false);
        Clear();
        complete?.Invoke();
    }

    private void Report(bool isActive) =>
        EventBus<ReportEvent.TutorialStatusChange>.Raise(
            new(isActive, new TutorialStepConfig { Index = MainTutorialStep }.GetReportTrigger(), controller.BoardEntity)
        );
}
