namespace RibbonRoom;

// Opens the steps of the intro.
public sealed partial class TutorialController
{
    public const TutorialStepId FinalIntroStep = IntroStepOrder.LastStep;

    /// <inheritdoc cref="IntroStepOrder.SkipToNextStep"/>
    public TutorialStepBase? SkipToNextIntroStep() => (TutorialStepBase?)_introSteps.SkipToNextStep();

    /// <param name="delaySeconds">The seconds in which the player can only watch.</param>
    public void RequestNextIntroStep(float delaySeconds = 0)
    {
        if (Steps.IsEmpty || ActiveStep != null)
            return;
        var nextStep = SkipToNextIntroStep();
        if (nextStep == null || !nextStep.IsRequiredScreenShown)
            return;
        RequestedSteps.AddAsNext(nextStep.Id);
        _secondsBeforeNextStep = Math.Max(_secondsBeforeNextStep, delaySeconds);
        BlockInput(_secondsBeforeNextStep);
    }

    /// <inheritdoc cref="IntroStepOrder.SkipStepsUntil"/>
    public void SkipIntroSteps(TutorialStepId lastSkippedStep) => _introSteps.SkipStepsUntil(lastSkippedStep);
}
