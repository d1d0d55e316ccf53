namespace RibbonRoom;

// The event teaches itself before its first turn begins.
public abstract partial class RecurringEventHandlerBase
{
    public TutorialIndex TutorialIndex => (TutorialIndex)Content.MainTutorialIndex;

    /// <summary>Also for lessons that nobody has written.</summary>
    public bool IsTutorialCompleted =>
        boardEntity.IsTutorialStepCompleted(TutorialIndex)
        || !GetSequentialTutorialIndexes().Exists(step => TutorialController.Instance.HasStep((TutorialIndex)step));

    public bool IsTutorialRunning => TutorialIndex != 0 && TutorialController.Instance.SequentialMainIndex == TutorialIndex;

    /// <summary>Tasks may promise event points already.</summary>
    public bool IsStartedOrInTutorial => IsStarted || IsTutorialRunning;

    /// <summary>What a task has promised is paid, also while the lesson still waits for the player at home.</summary>
    protected bool KeepsPromises => EventState is EventState.StartTime or EventState.Active;

    public string TutorialTextTable => GetRecurringEventTableName();

    public List<int> GetSequentialTutorialIndexes() => Content.SequentialTutorialIndexes;

    public override void OnTutorialFinished() => StartEvent();

    public virtual void OnTutorialStart() { }

    /// <summary>The player presses play in the last lesson, and the board opens.</summary>
    public virtual void OnTutorialOpeningBoardScreen() => Lessons.Finish(TutorialIndex.FeaturePlayButton);
}
