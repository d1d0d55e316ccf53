namespace RibbonRoom;

/// <summary>Owns all tutorial steps, and opens and closes the active one. See docs/TUTORIAL.md.</summary>
public sealed partial class TutorialController : GameComponent
{
    /// <summary>If this setting is "off", there are no tutorial steps.</summary>
    public const string TutorialsEnabledSettingName = "Lessons";

    private static TutorialController? _instance;

    public TutorialOverlay Overlay = null!;

    private readonly BoardStepOrder _boardSteps;
    private readonly IntroStepOrder _introSteps;
    private readonly StepsDoneWithoutTutorial _stepsDoneWithoutTutorial;
    private bool _isLevelUpPopupShown;

    public TutorialController()
    {
        Topics = new(() => BoardController.Items.Select(item => (item.Data, item.Entity)));
        FeatureTutorialSequence = new(Steps, Topics);
        RequestedSteps = new(Steps, Topics);
        _boardSteps = new(Topics, Steps.Find);
        _introSteps = new(Steps.Find);
        _stepsDoneWithoutTutorial = new(Steps);
    }

    /// <summary>The controller of the main scene. Outside the main scene, an instance without steps.</summary>
    public static TutorialController Instance => _instance ??= new();

    public TutorialStepCollection Steps { get; } = new();
    public TutorialHighlights Highlights => field ??= new(Overlay);
    public TutorialInputRestrictions InputRestrictions { get; } = new();
    public TutorialHints Hints => field ??= new(Steps, Overlay);
    public FeatureTutorialSequence FeatureTutorialSequence { get; }
    public TutorialTopics Topics { get; }
    public RequestedTutorialSteps RequestedSteps { get; }

    public TutorialStepBase? ActiveStep { get; private set; }
    public TutorialStepConfig? ActiveStepConfig => ActiveStep?.Config;
    public TutorialStepConfig? LastOpenedStepConfig { get; private set; }
    public new TutorialStepId ActiveTutorialStepId => ActiveStepConfig?.Index ?? TutorialStepId.None;

    /// <summary>The main step of the running feature tutorial.</summary>
    public TutorialStepId ActiveFeatureTutorialId => FeatureTutorialSequence.TutorialId;

    public PlayerSave PlayerSave => CurrentGame.Player!;
    public BoardController BoardController => CurrentGame.ShownBoard!;

    private AutoSpawnerTutorialStep? AutoSpawnerStep => Steps.Find(TutorialStepId.AutoSpawner) as AutoSpawnerTutorialStep;

    private bool IsLevelUpPopupOpenOrDue => _isLevelUpPopupShown || PlayerSave.User.TempLevelUpPopupInfo.Set;

    public bool IsDailyChallengeStepActive() =>
        ActiveTutorialStepId
            is (>= TutorialStepId.ChallengeOnStrip and <= TutorialStepId.ChallengeInfoButton)
                or TutorialStepId.WeekPrizes
                or TutorialStepId.WeekInfoButton;

    public bool HasActiveStep() => ActiveStep != null;

    public void ClearLastOpenedStep() => LastOpenedStepConfig = null;

    /// <summary>Closes the active step because the player has done its action.</summary>
    public void CompleteActiveStep() => CloseActiveStep(isCompleted: true);

    protected override void OnCreate()
    {
        _instance = this;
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
        if (_instance == this)
            _instance = null;
    }

    private void OpenStep(TutorialStepBase step)
    {
        ActiveStep = step;
        ResetStateForOpenedStep();
        LogManager.Log($"Tutorial Step is opened:Tutorial_{step.Id:D}");
        Topics.SaveLastShown(GetMainStepOfTutorialTopic(step));
        NotifyOfStepOpenedOrClosed(step, isActive: true, changesBoardSceneState: step.PausesGame, sendReport: true);
        step.OnOpened();
    }

    private void ResetStateForOpenedStep()
    {
        _remainingInputBlockSeconds = 0;
        _isStepPaused = false;
        _needsStepUpdate = true;
        _secondsSinceStepOpened = 0;
        _secondsWithoutReachableTarget = 0;
        _secondsSinceButtonPress = null;
    }

    /// <summary>Closes the active step without completing it, so that it can open again.</summary>
    private void CancelActiveStep() => CloseActiveStep(isCompleted: false);

    private void CloseActiveStep(bool isCompleted)
    {
        var step = ActiveStep;
        if (step == null)
            return;
        ActiveStep = null;
        LastOpenedStepConfig = step.Config;
        HideStepInstructions();
        Topics.SaveLastShown(GetMainStepOfTutorialTopic(step));
        step.OnClosed();
        if (isCompleted && step.SavesCompletion)
            PlayerSave.CompleteTutorialStep(step.Id);
        // The steps of a feature's tutorial are reported as completed even if they were canceled.
        var isReportedEvenIfCanceled = IsStepOfFeatureTutorial(step.Id);
        var mustSceneLeaveTutorialState = IsBoardSceneInTutorial();
        NotifyOfStepOpenedOrClosed(
            step,
            isActive: false,
            changesBoardSceneState: mustSceneLeaveTutorialState,
            sendReport: (isCompleted || isReportedEvenIfCanceled) && step.ReportsCompletion
        );
    }

    private static bool IsStepOfFeatureTutorial(TutorialStepId stepId) =>
        stepId is >= TutorialStepId.FeatureIcon and <= TutorialStepId.AlbumInfoButton;

    /// <summary>Returns the event's name for steps that all events share, otherwise an empty text.</summary>
    private string GetFeatureNameForReport(TutorialStepId stepId)
    {
        var isSharedByEvents = stepId is >= TutorialStepId.FeatureIcon and <= TutorialStepId.FeatureOpenOne;
        return isSharedByEvents && FeatureTutorialSequence.Feature is IFeatureWithReportedProgress handler
            ? handler.GetFeatureNameForAnalytics()
            : "";
    }

    private void NotifyOfStepOpenedOrClosed(TutorialStepBase step, bool isActive, bool changesBoardSceneState, bool sendReport)
    {
        EventRaiser.RequestPlayerDataSave();
        EventBus<ScreenEvents.TutorialStepStartedOrEnded>.Raise(
            new(isActive, step.Config, LeavesBoardSceneStateUnchanged: !changesBoardSceneState)
        );
        if (sendReport)
            EventBus<AnalyticsEvents.TutorialStartedOrFinished>.Raise(
                new(isActive, step.Config.GetStepNameForAnalytics(), PlayerSave, GetFeatureNameForReport(step.Config.Index))
            );
        EventBus<BoardEvents.SetTaskStripScrollable>.Raise(new(!isActive));
    }

    private void HideStepInstructions()
    {
        Overlay.HideAll();
        Highlights.RemoveAll();
        InputRestrictions.EnableItemsAndButtons();
    }
}
