namespace RibbonRoom;

// The tutorial that leads into the first event run.
public abstract partial class RecurringEventHandlerBase
{
    public TutorialStepId TutorialId => (TutorialStepId)Content.MainTutorialIndex;

    /// <summary>True if the tutorial is completed, or if none of its steps exists in this version of the game.</summary>
    public bool IsTutorialCompleted =>
        playerSave.IsTutorialStepCompleted(TutorialId)
        || !GetTutorialStepNumbers().Exists(step => TutorialController.Instance.Steps.Contains((TutorialStepId)step));

    public bool IsTutorialRunning => TutorialId != 0 && TutorialController.Instance.ActiveFeatureTutorialId == TutorialId;

    /// <summary>
    /// True if tasks get event points before the event's state changes to Active, because the player has started the event or is playing
    /// its tutorial.
    /// </summary>
    public bool AddsPointsToTasksBeforeEventIsActive => HasEventStarted || IsTutorialRunning;

    /// <summary>
    /// True if completed tasks add points to the event. This is already the case before the player has started the event.
    /// </summary>
    private bool CanEarnPointsFromTasks => EventState is RecurringEventState.StartTime or RecurringEventState.Active;

    public string TutorialTextTableName => GetTextTableName();

    public List<int> GetTutorialStepNumbers() => Content.SequentialTutorialIndexes;

    public override void OnTutorialFinished() => StartEvent();

    public virtual void OnTutorialStarted() { }

    /// <summary>Ends the tutorial when the player presses the play button.</summary>
    public virtual void OnPlayClickedDuringTutorial() => Tutorials.NotifyOfStepActionDone(TutorialStepId.FeaturePlayButton);
}
