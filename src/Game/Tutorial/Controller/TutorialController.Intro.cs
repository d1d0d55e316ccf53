using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Requests the steps of the intro, which follow each other.
public sealed partial class TutorialController
{
    /// <param name="delaySeconds">The seconds in which the player can only watch.</param>
    public void RequestNextIntroStep(float delaySeconds = 0)
    {
        if (Steps.IsEmpty || ActiveStep != null)
            return;
        if (IntroSteps.SkipToNextStep() is not TutorialStepBase { IsRequiredScreenShown: true } nextStep)
            return;
        RequestedSteps.AddAsNext(nextStep.Id);
        _secondsBeforeNextStep = Math.Max(_secondsBeforeNextStep, delaySeconds);
        BlockInput(_secondsBeforeNextStep);
    }

    public void OnMakeoverListOpened()
    {
        if (Steps.IsEmpty)
            return;
        var nextIntroStep = IntroSteps.SkipToNextStep();
        if (nextIntroStep?.Id is not (MakeoverButton or FirstMakeover))
            return;
        OnStepActionDone(MakeoverButton);
        Steps.MarkCompleted(MakeoverButton);
        RequestNextIntroStep();
    }

    /// <summary>
    /// Requests the intro step that sends the player back to the board, if it is next. Called when the popup that delayed the step has
    /// closed.
    /// </summary>
    public void RequestFinalIntroStepIfNext()
    {
        var nextIntroStep = IntroSteps.SkipToNextStep();
        if (nextIntroStep?.Id == IntroStepOrder.LastStep)
            RequestNextIntroStep();
    }
}
