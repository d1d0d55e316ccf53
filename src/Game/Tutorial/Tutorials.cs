namespace RibbonRoom;

/// <summary>The methods with which screens query the tutorial and report what the player has done.</summary>
internal static class Tutorials
{
    /// <summary>True if the step exists and the player has not completed it.</summary>
    public static bool IsStepPending(TutorialStepId step) =>
        TutorialController.Instance.Steps.Contains(step) && !CurrentGame.Player!.IsTutorialStepCompleted(step);

    /// <summary>The step that opens as soon as the home screen is idle, or None.</summary>
    public static TutorialStepId NextTutorialStepOnHomeScreen =>
        CurrentGame.PlayerLevel switch
        {
            2 when IsStepPending(TutorialStepId.SecondMakeover) && MakeoverListTutorialStep.CanAffordMakeover() =>
                TutorialStepId.SecondMakeover,
            2 when IsStepPending(TutorialStepId.PlayLevelTwo) => TutorialStepId.PlayLevelTwo,
            3 when IsStepPending(TutorialStepId.ShopButton) && PopupManager.AutoPopupRules.CanIconTutorialStart =>
                TutorialStepId.ShopButton,
            _ => NextFeatureTutorialStepOnHomeScreen,
        };

    /// <summary>The tutorial of the next feature whose icon must be explained, or None. After a discovery box, it waits.</summary>
    public static TutorialStepId NextFeatureTutorialStepOnHomeScreen
    {
        get
        {
            if (!PopupManager.AutoPopupRules.CanIconTutorialStart)
                return TutorialStepId.None;
            var features = CurrentGame.Features?.GetHandlers<IFeatureWithHomeScreenTutorial>();
            var nextFeature = features?.Find(feature => feature.IsActive && IsStepPending(feature.TutorialStepOnHomeScreen));
            return nextFeature?.TutorialStepOnHomeScreen ?? TutorialStepId.None;
        }
    }

    /// <summary>True if a step is active or about to open.</summary>
    public static bool IsAnyTutorialActiveOrDue =>
        TutorialController.Instance.HasActiveStep()
        || (CurrentGame.PlayerLevel == 1 && IsStepPending(IntroStepOrder.LastStep))
        || (CurrentGame.IsHomeScreenSelected && NextTutorialStepOnHomeScreen != TutorialStepId.None);

    /// <param name="target">The button or item that the step is about, if the step cannot find it itself.</param>
    public static void RequestStep(TutorialStepId step, object? target = null)
    {
        var tutorial = TutorialController.Instance;
        if (target != null && tutorial.Steps.Find(step) is { IsActive: false } stepWithTarget)
            stepWithTarget.SetTargetButtonOrItem(target);
        tutorial.RequestedSteps.Add(step);
    }

    public static void NotifyOfStepActionDone(TutorialStepId step) => TutorialController.Instance.OnStepActionDone(step);

    /// <summary>
    /// Starts a feature's tutorial. Does nothing if the tutorial is completed or running, or while a step of another feature is open.
    /// </summary>
    public static void StartFeatureTutorial(IFeatureWithTutorial feature)
    {
        var sequence = TutorialController.Instance.FeatureTutorialSequence;
        if (feature.IsTutorialCompleted || !sequence.CanBeReplacedByTutorialOf(feature))
            return;
        sequence.Start(feature.TutorialId, feature.GetTutorialStepNumbers(), feature.OnTutorialFinished, feature.TutorialTextTableName);
    }

    /// <summary>Starts a feature's tutorial without a pause, because the player has just accepted the feature's invitation.</summary>
    public static void StartFeatureTutorialWithoutPause(IFeatureWithTutorial feature)
    {
        TutorialController.Instance.Topics.SaveLastShown(feature.MainStepOfTutorialTopic);
        StartFeatureTutorial(feature);
    }

    /// <summary>Skips the feature's tutorial if it is running.</summary>
    public static void SkipFeatureTutorial(IFeatureWithTutorial feature)
    {
        var tutorial = TutorialController.Instance;
        if (tutorial.FeatureTutorialSequence.IsActive && tutorial.ActiveFeatureTutorialId == feature.TutorialId)
            tutorial.SkipFeatureTutorial();
    }

    public static void MarkStepCompleted(TutorialStepId step) => CurrentGame.Player!.CompleteTutorialStep(step);
}
