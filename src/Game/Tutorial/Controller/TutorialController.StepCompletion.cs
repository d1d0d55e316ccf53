namespace RibbonRoom;

// Completes steps when the player has done their action.
public sealed partial class TutorialController
{
    /// <summary>
    /// Called when the player has done the step's action, whether the step is shown or not. An active step is completed, and its next steps
    /// are requested. The next step of a sequence can be completed before it opens.
    /// </summary>
    public void OnStepActionDone(TutorialStepId stepId)
    {
        if (ActiveStep == null && FeatureTutorialSequence.IsNextStep(stepId))
            FeatureTutorialSequence.AdvanceToNextStep();
        var step = FindStep(stepId);
        if (step == null)
            return;
        if (step.IsActive)
            CompleteActiveStepAndContinue(step);
        if (step.CanCompleteWithoutBeingShown)
            MarkStepAndStepsLeadingToItCompleted(step);
    }

    private void MarkStepAndStepsLeadingToItCompleted(TutorialStepBase step)
    {
        var doesActiveStepLeadToThisOne = step.StepsToCompleteWithThis.Contains(ActiveTutorialStepId);
        if (doesActiveStepLeadToThisOne)
            CompleteActiveStep();
        MarkStepsCompleted([step.Id, .. step.StepsToCompleteWithThis]);
    }

    private void CompleteActiveStepAndContinue(TutorialStepBase activeStep)
    {
        CompleteActiveStep();
        activeStep.OnCompleted();
        if (FeatureTutorialSequence.IsNextStep(activeStep.Id))
            FeatureTutorialSequence.AdvanceToNextStep();
    }
}
