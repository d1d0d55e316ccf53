namespace RibbonRoom;

/// <summary>
/// What screens and features may ask the tutorial, and how they report what the player has done. They use none of its other classes.
/// </summary>
internal static class Tutorials
{
    private const string EnabledSettingName = "Lessons";

    /// <summary>False if a setting has switched all steps off.</summary>
    public static bool AreEnabled
    {
        get => AppSettings.Get(EnabledSettingName) != "off";
        set => AppSettings.SettingOverridesByName[EnabledSettingName] = value ? "on" : "off";
    }

    public static TutorialStepBase? ActiveStep => Tutorial.ActiveStep;

    public static TutorialStepId ActiveStepId => ActiveStep?.Id ?? TutorialStepId.None;

    /// <summary>True if the game is paused for a step. See <see cref="TutorialStepBase.PausesGame"/>.</summary>
    public static bool IsGamePaused => GameComponent.SceneState == BoardSceneController.State.TUTORIAL;

    public static bool IsTutorialActive => IsGamePaused || ActiveStep != null;

    /// <summary>True if taps are ignored for the moment, because a step is about to open.</summary>
    public static bool IsInputBlocked => Tutorial.InputBlock.IsActive;

    /// <summary>The settings of the step that was closed last.</summary>
    public static TutorialStepConfig? LastClosedStep => Tutorial.Presenter.LastStepConfig;

    /// <summary>The feature whose tutorial is running.</summary>
    public static IFeatureWithTutorial? FeatureInTutorial => Tutorial.FeatureTutorialSequence.Feature;

    /// <summary>The main step of the running feature tutorial, or None.</summary>
    public static TutorialStepId ActiveFeatureTutorialId => Tutorial.FeatureTutorialSequence.TutorialId;

    /// <summary>True while an animation announces something new on the board, such as a timed task. No hints are shown meanwhile.</summary>
    public static bool AreHintsBlocked
    {
        set => Tutorial.Hints.AreBlocked = value;
    }

    private static TutorialController Tutorial => TutorialController.Instance;

    public static bool DoesStepExist(TutorialStepId step) => Tutorial.Steps.Contains(step);

    /// <summary>True if the step exists, and the player has neither completed it nor closed its topic twice.</summary>
    public static bool IsStepPending(TutorialStepId step) =>
        Tutorial.Steps.Find(step) is { } existingStep
        && !existingStep.IsMarkedCompleted()
        && !Tutorial.Topics.IsDisabledByPlayer(existingStep);

    /// <summary>True if the step exists but cannot open now. See <see cref="TutorialTopics.IsPostponed"/>.</summary>
    public static bool IsStepPostponed(TutorialStepId step) =>
        Tutorial.Steps.Find(step) is { } existingStep && Tutorial.Topics.IsPostponed(existingStep);

    public static bool IsStepRequested(TutorialStepId step) => Tutorial.Selector.RequestedSteps.Contains(step);

    /// <summary>True if the pause between two topics does not delay this one.</summary>
    public static bool CanTopicStart(TutorialStepId mainStep) => Tutorial.Topics.CanStart(mainStep);

    /// <inheritdoc cref="TutorialStepSelector.IsBoardStepDue"/>
    public static bool IsBoardStepDue() => Tutorial.Selector.IsBoardStepDue();

    /// <summary>True if the step shows this item above the dim background.</summary>
    public static bool IsItemHighlighted(ItemController item) => Tutorial.Highlights.Contains(item);

    /// <summary>True if a character's speech or a feature's tutorial is about to open.</summary>
    public static bool IsCharacterSpeechOrFeatureTutorialDue => Tutorial.Selector.IsCharacterSpeechOrFeatureTutorialDue;

    /// <summary>The step of the first levels that opens as soon as the home screen is idle, or None.</summary>
    public static TutorialStepId NextTutorialStepOnHomeScreen =>
        CurrentGame.PlayerLevel switch
        {
            2 when IsStepPending(TutorialStepId.SecondMakeover) && MakeoverListTutorialStep.CanAffordMakeover() =>
                TutorialStepId.SecondMakeover,
            2 when IsStepPending(TutorialStepId.PlayLevelTwo) => TutorialStepId.PlayLevelTwo,
            3 when IsStepPending(TutorialStepId.ShopButton) && !IsStepPostponed(TutorialStepId.ShopButton) => TutorialStepId.ShopButton,
            _ => TutorialStepId.None,
        };

    /// <summary>True if a step is active or about to open.</summary>
    public static bool IsAnyTutorialActiveOrDue =>
        ActiveStep != null
        || (CurrentGame.PlayerLevel == 1 && IsStepPending(IntroStepOrder.LastStep))
        || (CurrentGame.IsHomeScreenSelected && NextTutorialStepOnHomeScreen != TutorialStepId.None);

    /// <param name="target">The button or item that the step is about, if the step cannot find it itself.</param>
    public static void RequestStep(TutorialStepId step, object? target = null)
    {
        if (target != null && Tutorial.Steps.Find(step) is { IsActive: false })
            SetTargetOfStep(step, target);
        Tutorial.Selector.RequestedSteps.Add(step);
    }

    /// <summary>Requests a step before all others. If the step is already open, it points at the new button.</summary>
    public static void RequestStepPointingAtButton(TutorialStepId step, Node button)
    {
        SetTargetOfStep(step, button);
        if (ActiveStepId == step)
            Tutorial.Presenter.RequestUpdate();
        else
            Tutorial.Selector.RequestedSteps.AddAsNext(step);
    }

    public static void SetTargetOfStep(TutorialStepId step, object buttonOrItem) =>
        Tutorial.Steps.Find(step)?.SetTargetButtonOrItem(buttonOrItem);

    /// <inheritdoc cref="TutorialStepSelector.RequestNextIntroStep"/>
    public static void RequestNextIntroStep(float delaySeconds = 0) => Tutorial.Selector.RequestNextIntroStep(delaySeconds);

    /// <inheritdoc cref="TutorialStepSelector.RequestFinalIntroStepIfNext"/>
    public static void RequestFinalIntroStepIfNext() => Tutorial.Selector.RequestFinalIntroStepIfNext();

    /// <summary>Reports that the player has done what a step asks for. It does not matter whether the step is open.</summary>
    public static void NotifyOfStepActionDone(TutorialStepId step) => Tutorial.Runner.OnStepActionDone(step);

    /// <inheritdoc cref="TutorialStepRunner.DismissActiveStepAndCheckIfPopupMayClose"/>
    public static bool DismissActiveStepAndCheckIfPopupMayClose() => Tutorial.Runner.DismissActiveStepAndCheckIfPopupMayClose();

    /// <summary>Closes the step if it is open, as if the player had done its action. No other step follows.</summary>
    public static void CloseStep(TutorialStepId step)
    {
        if (ActiveStepId == step)
            Tutorial.Runner.CompleteActiveStep();
    }

    /// <summary>Keeps the steps of a topic closed until the player changes the screen.</summary>
    public static void DismissStepsOfSameTopic(TutorialStepId step)
    {
        if (Tutorial.Steps.Find(step) is { } existingStep)
            Tutorial.Topics.Dismiss(existingStep);
    }

    /// <summary>
    /// Starts a feature's tutorial. Does nothing if the tutorial is completed or running, or while a step of another feature is open.
    /// </summary>
    public static void StartFeatureTutorial(IFeatureWithTutorial feature)
    {
        var sequence = Tutorial.FeatureTutorialSequence;
        if (feature.IsTutorialCompleted || !sequence.CanBeReplacedByTutorialOf(feature))
            return;
        sequence.Start(feature.TutorialId, feature.GetTutorialStepNumbers(), feature.OnTutorialFinished, feature.TutorialTextTableName);
    }

    /// <summary>Starts a feature's tutorial without a pause, because the player has just accepted the feature's invitation.</summary>
    public static void StartFeatureTutorialWithoutPause(IFeatureWithTutorial feature)
    {
        Tutorial.Topics.SaveLastShown(feature.MainStepOfTutorialTopic);
        StartFeatureTutorial(feature);
    }

    /// <summary>Skips the feature's tutorial if it is running.</summary>
    public static void SkipFeatureTutorial(IFeatureWithTutorial feature)
    {
        if (Tutorial.FeatureTutorialSequence.IsActive && ActiveFeatureTutorialId == feature.TutorialId)
            Tutorial.Runner.SkipFeatureTutorial();
    }

    /// <inheritdoc cref="TutorialStepRunner.CancelFeatureTutorial"/>
    public static void CancelFeatureTutorial() => Tutorial.Runner.CancelFeatureTutorial();

    public static void MarkStepCompleted(TutorialStepId step) => CurrentGame.Player!.CompleteTutorialStep(step);
}
