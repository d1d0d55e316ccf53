namespace RibbonRoom;

// The event teaches itself before its first turn begins.
public abstract partial class RecurringEventHandlerBase
{
    public TutorialStepId MainTutorialStep => (TutorialStepId)Content.MainTutorialIndex;

    /// <summary>Also for lessons that nobody has written.</summary>
    public bool IsTutorialCompleted =>
        boardEntity.IsTutorialStepCompleted(MainTutorialStep)
        || !GetTutorialStepNumbers().Exists(step => TutorialController.Instance.HasStep((TutorialStepId)step));

    public bool IsTutorialRunning => MainTutorialStep != 0 && TutorialController.Instance.SequenceMainStep == MainTutorialStep;

    /// <summary>Tasks may promise event points already.</summary>
    public bool CanGrantPointsBeforeStart => IsStarted || IsTutorialRunning;

    /// <summary>What a task has promised is paid, also while the lesson still waits for the player at home.</summary>
    protected bool AcceptsTaskPoints => EventState is EventState.StartTime or EventState.Active;

    public string TutorialTextTable => GetTextTableName();

    public List<int> GetTutorialStepNumbers() => Content.SequentialTutorialIndexes;

    public override void OnTutorialFinished() => StartEvent();

    public virtual void OnTutorialStarted() { }

    /// <summary>The player presses play in the last lesson, and the board opens.</summary>
    public virtual void OnTutorialPlayClicked() => Lessons.NotifyStepDone(TutorialStepId.FeaturePlayButton);
}
