namespace RibbonRoom;

/// <summary>Owns the tutorial's steps, knows the open one, and opens and closes them. See docs/TUTORIAL.md.</summary>
public sealed partial class TutorialController : BaseSubscriber
{
    /// <summary>With this setting "off" no step is scripted, and the game plays as for somebody who knows it all.</summary>
    public const string LessonsSetting = "Lessons";

    private static TutorialController? _instance;

    public TutorialGuide Guide = null!;

    private bool _levelUpActive;

    public TutorialController() => SequentialTutorial = new(this);

    /// <summary>Outside the main scene it is one without steps.</summary>
    public static TutorialController Instance => _instance ??= new();

    public Dictionary<TutorialIndex, TutorialStepBase> TutorialSteps { get; } = [];
    public SequentialTutorial SequentialTutorial { get; }

    /// <summary>While a board feature explains itself, the hints keep quiet.</summary>
    public bool IsAnyBoardFeatureTutorialActive { get; set; }

    public TutorialStepBase? ActiveTutorialStep { get; private set; }
    public TutorialStepConfig? ActiveTutorial => ActiveTutorialStep?.Config;
    public TutorialStepConfig? LastActiveTutorial { get; private set; }
    public new TutorialIndex ActiveIndex => ActiveTutorial?.Index ?? TutorialIndex.None;

    /// <summary>The main step of the running feature sequence.</summary>
    public TutorialIndex SequentialMainIndex => SequentialTutorial.MainTutorialStep;

    public BoardEntity BoardEntity => CurrentGame.Player!;
    public BoardController BoardController => CurrentGame.ShownBoard!;

    private bool IsLevelUpActive => _levelUpActive || BoardEntity.User.TempLevelUpPopupInfo.Set;

    public bool IsDailyChallengeTutorial() =>
        ActiveIndex
            is (>= TutorialIndex.ChallengeOnStrip and <= TutorialIndex.ChallengeInfoButton)
                or TutorialIndex.WeekPrizes
                or TutorialIndex.WeekInfoButton;

    public bool IsActiveTutorialExists() => ActiveTutorialStep != null;

    public void ClearLastActiveTutorialStep() => LastActiveTutorial = null;

    /// <summary>Whether the step is scripted at all; nobody should hold the player's input for one that is not.</summary>
    public bool HasStep(TutorialIndex index) => TutorialSteps.ContainsKey(index);

    public TutorialStepBase? GetTutorialStep(TutorialIndex index) => TutorialSteps.GetValueOrDefault(index);

    /// <summary>Records steps as completed without showing them.</summary>
    public void AddComplete(params ReadOnlySpan<TutorialIndex> steps)
    {
        foreach (var step in steps)
            GetTutorialStep(step)?.AddComplete();
    }

    /// <summary>
    /// The player has had enough of the open lesson. It comes again with her next visit; a feature that was explaining itself begins
    /// without further words. The opening cannot be left.
    /// </summary>
    /// <returns>Whether she is free now.</returns>
    public bool TryLeave()
    {
        if (ActiveTutorialStep is not { CanBeLeft: true } step)
            return false;
        if (SequentialTutorial.IsNext(step.Config.Index))
        {
            LeaveSequence();
            return true;
        }
        // A speech has nothing to leave but its words.
        if (step.EndsWithAnyTap)
        {
            OnClickDisablerClicked();
            return false;
        }
        // It has stepped aside for the popup that closes now.
        if (_isPaused && PopupManager.IsAnyPopupActive())
            return true;
        Leave(step.Index);
        BreakOffOpenStep();
        step.OnGivenUp();
        return true;
    }

    /// <summary>A feature that was explaining itself begins without further words.</summary>
    public void LeaveSequence()
    {
        if (SequentialTutorial.IsNext(ActiveIndex))
            BreakOffOpenStep();
        SequentialTutorial.Finish();
    }

    /// <summary>The player did as told.</summary>
    public void CompleteOpenStep() => CloseStep(isLearned: true);

    protected override void OnCreate()
    {
        _instance = this;
        if (Settings.Get(LessonsSetting) == "off")
        {
            Enabled = false;
            return;
        }
        base.OnCreate();
        foreach (var step in TutorialStepFactory.CreateAllTutorialSteps(this))
            TutorialSteps.Add(step.Config.Index, step);
        Guide.ClickDisabler.Clicked += OnClickDisablerClicked;
        Button.AnyClicked += NotePress;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Button.AnyClicked -= NotePress;
        if (_instance == this)
            _instance = null;
    }

    private void OpenStep(TutorialStepBase step)
    {
        (ActiveTutorialStep, _holdSeconds, _isPaused, _isStale) = (step, 0, false, true);
        (_secondsOpen, _secondsLost, _secondsSincePress) = (0, 0, null);
        LogManager.Log($"Tutorial Step is opened:Tutorial_{step.Index:D}");
        NoteTopic(TopicOf(step));
        Announce(step, isActive: true, changeState: step.ChangesState, report: true);
        step.StepStarted();
    }

    /// <summary>The open step may come again, and counts as broken off in reports.</summary>
    private void BreakOffOpenStep() => CloseStep(isLearned: false);

    /// <summary>Closes the open step and undoes all that it arranged.</summary>
    private void CloseStep(bool isLearned)
    {
        if (ActiveTutorialStep is not { } step)
            return;
        (ActiveTutorialStep, LastActiveTutorial) = (null, step.Config);
        ClearStage();
        NoteTopic(TopicOf(step));
        step.StepFinished();
        if (isLearned && step.IsRecorded)
            BoardEntity.AddToCompletedTutorials(step.Index);
        // A feature's lesson may be broken off without being learned, and is told in full.
        var isTold = isLearned || step.Index is >= TutorialIndex.FeatureIcon and <= TutorialIndex.AlbumInfoButton;
        Announce(step, isActive: false, changeState: IsTutorialState(), report: isTold && step.IsReported);
    }

    /// <summary>All events teach themselves with the same steps.</summary>
    private string NameOfTaughtEvent(TutorialIndex step) =>
        step is >= TutorialIndex.FeatureIcon and <= TutorialIndex.FeatureOpenOne && SequentialTutorial.Feature is IReportHandler handler
            ? handler.GetReportName()
            : "";

    private void Announce(TutorialStepBase step, bool isActive, bool changeState, bool report)
    {
        EventBusRaiser.SaveBoard();
        EventBus<CanvasEvent.TutorialScreenStatusChange>.Raise(new(isActive, step.Config, PreserveState: !changeState));
        if (report)
            EventBus<ReportEvent.TutorialStatusChange>.Raise(
                new(isActive, step.Config.GetReportTrigger(), BoardEntity, NameOfTaughtEvent(step.Config.Index))
            );
        EventBus<BoardEvent.UpdateScrollableAreaScrollStatus>.Raise(new(!isActive));
    }

    private void ClearStage()
    {
        Guide.HideAll();
        ResetSortingLayers();
        ResetClickableStatus();
    }
}
