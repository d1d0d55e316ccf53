/*
 * Builds the tutorial's parts, wires them together and drives them once per frame. OnCreate
 * registers the event receivers and adds the steps; LateUpdate then opens a step that the selector
 * hands over as ready and lets the runner update it until it is closed. The presenter holds the
 * open step, and ActiveStep reads it from there. When tutorials are enabled, Overlay must be set
 * before OnCreate, which creates the presenter and runner with it.
 */
namespace RibbonRoom;

/// <summary>Creates the parts of the tutorial, and updates them in every frame. See docs/TUTORIAL.md.</summary>
public sealed class TutorialController : GameComponent
{
    private static readonly PerGame<TutorialController?> CurrentInstance = new(static () => null);

    public TutorialOverlay Overlay = null!;

    private List<IEventReceiverBase> _eventReceivers = [];

    public TutorialController()
    {
        Topics = new(
            () => CurrentGame.ShownBoard?.Items.Select(item => (item.Data, item.Entity)) ?? [],
            CurrentGame.ProgramSession.PlayerSession.DismissedTutorialTopics
        );
        FeatureTutorialSequence = new(Steps, Topics);
        // The last argument is a delegate, because reading ActiveStep here would create Presenter
        // while Overlay is still null.
        Selector = new(Steps, Topics, FeatureTutorialSequence, InputBlock, () => ActiveStep != null);
    }

    /// <summary>The controller of the main scene. Outside the main scene, an instance without steps.</summary>
    public static TutorialController Instance => CurrentInstance.Value ??= new();

    public TutorialStepCollection Steps { get; } = new();
    public TutorialTopics Topics { get; }
    public FeatureTutorialSequence FeatureTutorialSequence { get; }
    public TutorialInputBlock InputBlock { get; } = new();
    public TutorialStepSelector Selector { get; }
    public TutorialInputRestrictions InputRestrictions { get; } = new();

    // These parts are created when they are needed first, because the view fills Overlay after the constructor.
    public TutorialHighlights Highlights => field ??= new(Overlay);
    public TutorialHints Hints => field ??= new(Steps, Overlay);
    public TutorialStepPresenter Presenter => field ??= new(Topics, FeatureTutorialSequence, Overlay, Highlights, InputRestrictions);
    public TutorialStepRunner Runner => field ??= new(Steps, Topics, FeatureTutorialSequence, Presenter, Overlay, Highlights);

    public TutorialStepBase? ActiveStep => Presenter.ActiveStep;

    protected override void OnCreate()
    {
        // Set even when tutorials are off, so that Instance returns this controller, without
        // steps, instead of creating another.
        CurrentInstance.Value = this;
        if (!Tutorials.AreEnabled)
        {
            Enabled = false;
            return;
        }
        base.OnCreate();
        var stepsDoneWithoutTutorial = new StepsDoneWithoutTutorial(Steps);
        _eventReceivers =
        [
            new TutorialScreenEvents(Steps, Topics, Selector, Runner, Presenter, InputBlock, Overlay),
            new TutorialBoardEvents(Steps, Selector, Runner, Presenter, InputBlock, Overlay, Hints, stepsDoneWithoutTutorial),
            stepsDoneWithoutTutorial,
        ];
        _eventReceivers.ForEach(EventBus.Register);
        foreach (var step in TutorialStepFactory.CreateAllSteps(this))
            Steps.Add(step);
        Overlay.ScreenCoveringButton.Clicked += Runner.OnScreenTapped;
        Button.AnyButtonClicked += Runner.OnButtonClicked;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _eventReceivers.ForEach(EventBus.Unregister);
        // With tutorials off, no step was added and no handler attached, so the check also avoids
        // creating Runner during destruction.
        if (!Steps.IsEmpty)
            Button.AnyButtonClicked -= Runner.OnButtonClicked;
        // A newer controller may have taken this place already, and then it must stay.
        if (CurrentInstance.Value == this)
            CurrentInstance.Value = null;
    }

    protected override void LateUpdate()
    {
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        Selector.UpdateTimers();
        if (ActiveStep == null && Selector.TakeReadyStep() is { } readyStep)
        {
            // The block only covers the wait for a step. Left running, it would hold back the
            // check for an unreachable target.
            InputBlock.End();
            Presenter.Open(readyStep);
        }
        // ActiveStep is read again, so a step opened just above is updated in this same frame.
        if (ActiveStep is { } step)
        {
            Hints.DoneButtonHintHandler.ResetHint();
            Runner.Update(step, Selector.IsItemDragged, InputBlock.IsActive);
        }
        else
            Hints.Update(Selector.IsScreenChangeCompleted && !InputBlock.IsActive && !CurrentGame.PendingLevelUpRewards.ArePending);
        // During the block the button catches taps, and OnScreenTapped ignores them while no step
        // is open. A paused step releases the button, so that taps reach the popup.
        Overlay.ScreenCoveringButton.Node.Active = InputBlock.IsActive || (!Presenter.IsPaused && ActiveStep is { EndsWithAnyTap: true });
    }
}
