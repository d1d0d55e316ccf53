namespace RibbonRoom;

/// <summary>The screens' side of the tutorial: asks what is still to be taught, and tells what the player did.</summary>
internal static class Lessons
{
    /// <summary>True while the step is scripted and the player has not been through it.</summary>
    public static bool IsPending(TutorialIndex step) =>
        TutorialController.Instance.HasStep(step) && !CurrentGame.Player!.IsTutorialStepCompleted(step);

    /// <summary>The lesson that begins as soon as the home screen has come to rest, if there is one.</summary>
    public static TutorialIndex DueAtHome =>
        CurrentGame.PlayerLevel switch
        {
            2 when IsPending(TutorialIndex.SecondMakeover) && MakeoverListStep.CanAffordMakeover() => TutorialIndex.SecondMakeover,
            2 when IsPending(TutorialIndex.PlayLevelTwo) => TutorialIndex.PlayLevelTwo,
            3 when IsPending(TutorialIndex.ShopButton) => TutorialIndex.ShopButton,
            _ => CurrentGame.Features?.GetHandlers<IHomeLessonHandler>().Find(each => IsPending(each.HomeLesson))?.HomeLesson
                ?? TutorialIndex.None,
        };

    /// <summary>One is under way or about to begin, and a player who goes on meanwhile would miss it.</summary>
    public static bool AreWaiting =>
        TutorialController.Instance.IsActiveTutorialExists()
        || (CurrentGame.PlayerLevel == 1 && IsPending(TutorialController.LastLinearStep))
        || (CurrentGame.IsHomeChosen && DueAtHome != TutorialIndex.None);

    /// <param name="about">The button or item that it is about, where the step can't find that itself.</param>
    public static void Start(TutorialIndex step, object? about = null) => TutorialController.Instance.Ask(step, about);

    public static void Finish(TutorialIndex step) => TutorialController.Instance.Finish(step);

    /// <summary>
    /// Begins a feature's sequence of steps. May be called on every occasion: it does nothing for a player who has been through it or is
    /// in it, nor while another feature is explaining itself.
    /// </summary>
    public static void Teach(ITutorialHandler feature)
    {
        if (!feature.IsTutorialCompleted && TutorialController.Instance.SequentialTutorial.MayGiveWayTo(feature))
            TutorialController.Instance.SequentialTutorial.Start(
                feature.TutorialIndex,
                feature.GetSequentialTutorialIndexes(),
                feature.OnTutorialFinished,
                feature.TutorialTextTable
            );
    }

    /// <summary>The same for who is reading the feature's invitation: having said yes, she does not wait for her lesson.</summary>
    public static void Invite(ITutorialHandler feature)
    {
        TutorialController.Instance.NoteTopic(feature.Topic);
        Teach(feature);
    }

    /// <summary>The player turns away from a feature that may still be explaining itself.</summary>
    public static void Leave(ITutorialHandler feature)
    {
        var tutorial = TutorialController.Instance;
        if (tutorial.SequentialTutorial.IsActive && tutorial.SequentialMainIndex == feature.TutorialIndex)
            tutorial.LeaveSequence();
    }

    public static void Skip(TutorialIndex step) => CurrentGame.Player!.AddToCompletedTutorials(step);
}
