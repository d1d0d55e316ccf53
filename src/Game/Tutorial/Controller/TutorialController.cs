namespace RibbonRoom;

/// <summary>Owns the tutorial's steps, knows the open one, and opens and closes them. See docs/TUTORIAL.md.</summary>
public sealed partial class TutorialController : GameComponent
{
    /// <summary>With this setting "off" no step is scripted, and the game plays as for somebody who knows it all.</summary>
    public const string TutorialSetting = "Lessons";

    private static TutorialController? _instance;

    public TutorialGuide Guide = null!;

    private bool _isLevelUpShown;

    public TutorialController() => TutorialSequence = new(this);

    /// <summary>Outside the main scene it is one without steps.</summary>
    public static TutorialController Instance => _instance ??= new();

    public Dictionary<TutorialStepId, TutorialStepBase> StepsById { get; } = [];
    public TutorialSequence TutorialSequence { get; }

    /// <summary>While a board feature explains itself, the hints keep quiet.</summary>
    public bool IsFeatureIntroductionActive { get; set; }

    public TutorialStepBase? ActiveStep { get; private set; }
    public TutorialStepConfig? ActiveStepConfig => ActiveStep?.Config;
    public TutorialStepConfig? LastStepConfig { get; private set; }
    public new TutorialStepId ActiveTutorialStepId => ActiveStepConfig?.Index ?? TutorialStepId.None;

    /// <summary>The main step of the running feature sequence.</summary>
    public TutorialStepId SequenceMainStep => TutorialSequence.MainStep;

    public BoardEntity BoardEntity => CurrentGame.Player!;
    public BoardController BoardController => CurrentGame.ShownBoard!;

    private bool IsLevelUpActive => _isLevelUpShown || BoardEntity.User.TempLevelUpPopupInfo.Set;

    public bool IsDailyChallengeStepActive() =>
        ActiveTutorialStepId
            is (>= TutorialStepId.ChallengeOnStrip and <= TutorialStepId.ChallengeInfoButton)
                or TutorialStepId.WeekPrizes
                or TutorialStepId.WeekInfoButton;

    public bool HasActiveStep() => ActiveStep != null;

    public void ClearLastStep() => LastStepConfig = null;

    /// <summary>Whether the step is scripted at all; nobody should hold the player's input for one that is not.</summary>
    public bool HasStep(TutorialStepId stepId) => StepsById.ContainsKey(stepId);

    public TutorialStepBase? FindStep(TutorialStepId stepId) => StepsById.GetValueOrDefault(stepId);

    /// <summary>Records steps as completed without showing them.</summary>
    public void MarkStepsCompleted(params ReadOnlySpan<TutorialStepId> steps)
    {
        foreach (var step in steps)
            FindStep(step)?.MarkCompleted();
    }

    /// <summary>
    /// The player has had enough of the open lesson. It comes again with her next visit; a feature that was explaining itself begins
    /// without further words. The opening cannot be left.
    /// </summary>
    /// <returns>Whether she is free now.</returns>
    public bool TryDismissActiveStep()
    {
        if (ActiveStep is not { CanBeDismissed: true } step)
            return false;
        if (TutorialSequence.IsNextStep(step.Config.Index))
        {
            SkipSequence();
            return true;
        }
        // A speech has nothing to leave but its words.
        if (step.EndsWithAnyTap)
        {
            OnFullScreenButtonClicked();
            return false;
        }
        // It has stepped aside for the popup that closes now.
        if (_isPaused && PopupManager.IsAnyPopupActive())
            return true;
        DismissTopicOfStep(step.Id);
        CancelActiveStep();
        step.OnCancelled();
        return true;
    }

    /// <summary>A feature that was explaining itself begins without further words.</summary>
    public void SkipSequence()
    {
        if (TutorialSequence.IsNextStep(ActiveTutorialStepId))
            CancelActiveStep();
        TutorialSequence.CompleteSequence();
    }

    /// <summary>The player did as told.</summary>
    public void CompleteActiveStep() => CloseActiveStep(isCompleted: true);

    protected override void OnCreate()
    {
        _instance = this;
        if (Settings.Get(TutorialSetting) == "off")
        {
            Enabled = false;
            return;
        }
        base.OnCreate();
        foreach (var step in TutorialStepFactory.CreateAllSteps(this))
            StepsById.Add(step.Config.Index, step);
        Guide.FullScreenButton.Clicked += OnFullScreenButtonClicked;
        Button.AnyClicked += OnButtonClicked;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Button.AnyClicked -= OnButtonClicked;
        if (_instance == this)
            _instance = null;
    }

    private void OpenStep(TutorialStepBase step)
    {
        ActiveStep = step;
        _inputBlockSeconds = 0;
        _isPaused = false;
        _needsUpdate = true;
        _secondsSinceOpened = 0;
        _secondsWithoutTarget = 0;
        _secondsSinceButtonPress = null;
        LogManager.Log($"Tutorial Step is opened:Tutorial_{step.Id:D}");
        SaveLastTopic(GetSequenceOrStepTopic(step));
        NotifyStepChanged(step, isActive: true, changeSceneState: step.PausesGame, sendReport: true);
        step.OnOpened();
    }

    /// <summary>The open step may come again, and counts as broken off in reports.</summary>
    private void CancelActiveStep() => CloseActiveStep(isCompleted: false);

    /// <summary>Closes the open step and undoes all that it arranged.</summary>
    private void CloseActiveStep(bool isCompleted)
    {
        var step = ActiveStep;
        if (step == null)
            return;
        ActiveStep = null;
        LastStepConfig = step.Config;
        ClearStepGuide();
        SaveLastTopic(GetSequenceOrStepTopic(step));
        step.OnClosed();
        if (isCompleted && step.IsSavedAsCompleted)
            BoardEntity.CompleteTutorialStep(step.Id);
        // A feature's lesson may be broken off without being learned, and is told in full.
        var isReportedAsCompleted = isCompleted || step.Id is >= TutorialStepId.FeatureIcon and <= TutorialStepId.AlbumInfoButton;
        NotifyStepChanged(
            step,
            isActive: false,
            changeSceneState: IsSceneInTutorialState(),
            sendReport: isReportedAsCompleted && step.IsCompletionReported
        );
    }

    /// <summary>All events teach themselves with the same steps.</summary>
    private string GetEventNameForReport(TutorialStepId stepId)
    {
        var isSharedByEvents = stepId is >= TutorialStepId.FeatureIcon and <= TutorialStepId.FeatureOpenOne;
        return isSharedByEvents && TutorialSequence.Feature is IProgressReportHandler handler ? handler.GetReportName() : "";
    }

    private void NotifyStepChanged(TutorialStepBase step, bool isActive, bool changeSceneState, bool sendReport)
    {
        EventBusRaiser.SaveBoard();
        EventBus<CanvasEvents.TutorialScreenChanged>.Raise(new(isActive, step.Config, KeepsSceneState: !changeSceneState));
        if (sendReport)
            EventBus<ReportEvents.TutorialChanged>.Raise(
                new(isActive, step.Config.GetReportName(), BoardEntity, GetEventNameForReport(step.Config.Index))
            );
        EventBus<BoardEvents.SetTaskStripScrollable>.Raise(new(!isActive));
    }

    private void ClearStepGuide()
    {
        Guide.HideAll();
        LowerRaisedObjects();
        EnableItemsAndButtons();
    }
}
