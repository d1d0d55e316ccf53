namespace RibbonRoom;

/// <summary>The screens' side of the tutorial: asks what is still to be taught, and tells what the player did.</summary>
internal static class Lessons
{
    /// <summary>True while the step is scripted and the player has not been through it.</summary>
    public static bool IsPending(TutorialStepId step) =>
        TutorialController.Instance.HasStep(step) && !CurrentGame.Player!.IsTutorialStepCompleted(step);

    /// <summary>The lesson that begins as soon as the home screen has come to rest, if there is one.</summary>
    public static TutorialStepId NextHomeTutorial =>
        CurrentGame.PlayerLevel switch
        {
            2 when IsPending(TutorialStepId.SecondMakeover) && MakeoverListStep.CanAffordMakeover() => TutorialStepId.SecondMakeover,
            2 when IsPending(TutorialStepId.PlayLevelTwo) => TutorialStepId.PlayLevelTwo,
            3 when IsPending(TutorialStepId.ShopButton) => TutorialStepId.ShopButton,
            _ => NextHomeTutorialOfFeature,
        };

    private static TutorialStepId NextHomeTutorialOfFeature
    {
        get
        {
            var features = CurrentGame.Features?.GetHandlers<IHomeTutorialHandler>();
            var nextFeature = features?.Find(feature => IsPending(feature.HomeTutorialStep));
            return nextFeature?.HomeTutorialStep ?? TutorialStepId.None;
        }
    }

    /// <summary>One is under way or about to begin, and a player who goes on meanwhile would miss it.</summary>
    public static bool IsAnyActiveOrDue =>
        TutorialController.Instance.HasActiveStep()
        || (CurrentGame.PlayerLevel == 1 && IsPending(TutorialController.LastIntroStep))
        || (CurrentGame.IsHomeScreenSelected && NextHomeTutorial != TutorialStepId.None);

    /// <param name="target">The button or item that it is about, where the step can't find that itself.</param>
    public static void RequestStep(TutorialStepId step, object? target = null) =>
        TutorialController.Instance.RequestStepForTarget(step, target);

    public static void NotifyStepDone(TutorialStepId step) => TutorialController.Instance.OnStepActionDone(step);

    /// <summary>
    /// Begins a feature's sequence of steps. May be called on every occasion: it does nothing for a player who has been through it or is
    /// in it, nor while another feature is explaining itself.
    /// </summary>
    public static void StartFeatureTutorial(ITutorialHandler feature)
    {
        var sequence = TutorialController.Instance.TutorialSequence;
        if (feature.IsTutorialCompleted || !sequence.CanBeReplacedBy(feature))
            return;
        sequence.Start(feature.MainTutorialStep, feature.GetTutorialStepNumbers(), feature.OnTutorialFinished, feature.TutorialTextTable);
    }

    /// <summary>The same for who is reading the feature's invitation: having said yes, she does not wait for her lesson.</summary>
    public static void StartFeatureTutorialWithoutPause(ITutorialHandler feature)
    {
        TutorialController.Instance.SaveLastTopic(feature.TutorialTopic);
        StartFeatureTutorial(feature);
    }

    /// <summary>The player turns away from a feature that may still be explaining itself.</summary>
    public static void SkipFeatureTutorial(ITutorialHandler feature)
    {
        var tutorial = TutorialController.Instance;
        if (tutorial.TutorialSequence.IsActive && tutorial.SequenceMainStep == feature.MainTutorialStep)
            tutorial.SkipSequence();
    }

    public static void MarkCompleted(TutorialStepId step) => CurrentGame.Player!.CompleteTutorialStep(step);
}
