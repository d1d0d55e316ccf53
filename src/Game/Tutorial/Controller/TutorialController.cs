namespace RibbonRoom;

/// <summary>Chooses the next tutorial step, and ends it when the player has done its action. See docs/TUTORIAL.md.</summary>
public sealed partial class TutorialController : GameComponent
{
    /// <summary>If this setting is "off", there are no tutorial steps.</summary>
    public const string TutorialsEnabledSettingName = "Lessons";

    private static readonly PerGame<TutorialController?> CurrentInstance = new(static () => null);

    public TutorialOverlay Overlay = null!;

    private readonly BoardStepOrder _boardSteps;
    private readonly StepsDoneWithoutTutorial _stepsDoneWithoutTutorial;

    public TutorialController()
    {
        Topics = new(() => Board.Items.Select(item => (item.Data, item.Entity)));
        FeatureTutorialSequence = new(Steps, Topics);
        RequestedSteps = new(Steps, Topics);
        _boardSteps = new(Topics, Steps.Find);
        IntroSteps = new(Steps.Find);
        _stepsDoneWithoutTutorial = new(Steps);
    }

    /// <summary>The controller of the main scene. Outside the main scene, an instance without steps.</summary>
    public static TutorialController Instance => CurrentInstance.Value ??= new();

    public TutorialStepCollection Steps { get; } = new();
    public TutorialTopics Topics { get; }
    public IntroStepOrder IntroSteps { get; }
    public FeatureTutorialSequence FeatureTutorialSequence { get; }
    public RequestedTutorialSteps RequestedSteps { get; }
    public TutorialInputRestrictions InputRestrictions { get; } = new();

    // These parts are created when they are needed first, because the view fills Overlay after the constructor.
    public TutorialHighlights Highlights => field ??= new(Overlay);
    public TutorialHints Hints => field ??= new(Steps, Overlay);
    public TutorialStepPresenter Presenter => field ??= new(Topics, FeatureTutorialSequence, Overlay, Highlights, InputRestrictions);

    public TutorialStepBase? ActiveStep => Presenter.ActiveStep;
    public TutorialStepConfig? ActiveStepConfig => ActiveStep?.Config;
    public new TutorialStepId ActiveTutorialStepId => ActiveStepConfig?.Index ?? TutorialStepId.None;

    /// <summary>The main step of the running feature tutorial.</summary>
    public TutorialStepId ActiveFeatureTutorialId => FeatureTutorialSequence.TutorialId;

    private static PlayerSave Player => CurrentGame.Player!;
    private static BoardController Board => CurrentGame.ShownBoard!;

    private AutoSpawnerTutorialStep? AutoSpawnerStep => Steps.Find(TutorialStepId.AutoSpawner) as AutoSpawnerTutorialStep;

    public bool IsDailyChallengeStepActive() =>
        ActiveTutorialStepId
            is (>= TutorialStepId.ChallengeOnStrip and <= TutorialStepId.ChallengeInfoButton)
                or TutorialStepId.WeekPrizes
                or TutorialStepId.WeekInfoButton;

    public bool HasActiveStep() => ActiveStep != null;

    protected override void OnCreate()
    {
        CurrentInstance.Value = this;
        if (AppSettings.Get(TutorialsEnabledSettingName) == "off")
        {
            Enabled = false;
            return;
        }
        base.OnCreate();
        EventBus.Register(_stepsDoneWithoutTutorial);
        foreach (var step in TutorialStepFactory.CreateAllSteps(this))
            Steps.Add(step);
        Overlay.ScreenCoveringButton.Clicked += OnScreenTapped;
        Button.AnyButtonClicked += OnButtonClicked;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        EventBus.Unregister(_stepsDoneWithoutTutorial);
        Button.AnyButtonClicked -= OnButtonClicked;
        if (CurrentInstance.Value == this)
            CurrentInstance.Value = null;
    }

    protected override void LateUpdate()
    {
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        UpdateInputBlock();
        if (ActiveStep == null)
            OpenNextStepIfReady();
        if (ActiveStep is { } step)
        {
            Hints.DoneButtonHintHandler.ResetHint();
            UpdateActiveStep(step);
        }
        else
            Hints.Update(_isScreenChangeCompleted && !IsInputBlocked && !CurrentGame.RewardFlights.AreLevelUpRewardsPending);
        Overlay.ScreenCoveringButton.Node.Active = IsInputBlocked || (!Presenter.IsPaused && ActiveStep is { EndsWithAnyTap: true });
    }

    private void UpdateActiveStep(TutorialStepBase step)
    {
        Presenter.Update(_isItemDragged, IsInputBlocked);
        if (Presenter.IsTargetUnreachable)
        {
            LogManager.LogWarningAlways(
                $"Tutorial step {step.Id:D} is skipped, because the item or button that it points at is gone or covered"
            );
            CancelStepAndDismissStepsOfSameTopic(step);
        }
        else if (Presenter.HasButtonPressBeenIgnored)
            OnStepActionDone(step.Id);
    }
}
