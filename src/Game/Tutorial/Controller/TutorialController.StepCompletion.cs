namespace RibbonRoom;

// What the rest of the game asks to be taught, and what the player has done.
public sealed partial class TutorialController
{
    /// <summary>Asks for a step, with what it is about.</summary>
    public void RequestStepForTarget(TutorialStepId stepId, object? target = null)
    {
        if (FindStep(stepId) is not { } step)
            return;
        if (target != null && !step.IsActive)
            step.SetTarget(target);
        RequestSteps(stepId);
    }

    /// <summary>
    /// She has done what the step is about, taught or not. If it is open it ends as learned, and what follows it is asked for. The next of
    /// a sequence may be learned before it opens.
    /// </summary>
    public void OnStepActionDone(TutorialStepId stepId)
    {
        if (ActiveStep == null && TutorialSequence.IsNextStep(stepId))
            TutorialSequence.AdvanceToNextStep();
        var step = FindStep(stepId);
        if (step == null)
            return;
        // She may be ahead of the words.
        if (step.CompletesWithoutBeingShown && step.StepsCompletedWithThis.Contains(ActiveTutorialStepId))
            CompleteActiveStep();
        if (step.IsActive)
            CompleteActiveStepAndContinue(step);
        if (step.CompletesWithoutBeingShown)
            MarkStepsCompleted([stepId, .. step.StepsCompletedWithThis]);
    }

    private void CompleteActiveStepAndContinue(TutorialStepBase activeStep)
    {
        CompleteActiveStep();
        activeStep.OnCompleted();
        if (TutorialSequence.IsNextStep(activeStep.Id))
            TutorialSequence.AdvanceToNextStep();
    }
}
