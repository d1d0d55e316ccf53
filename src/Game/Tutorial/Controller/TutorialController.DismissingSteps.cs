namespace RibbonRoom;

public sealed partial class TutorialController
{
    /// <summary>
    /// Closes the active step because the player wants to skip it. The step can open again. Intro steps cannot be dismissed.
    /// </summary>
    /// <returns>
    /// True if the same key press or click may also close the popup that showed the step, because the step is closed or hidden.
    /// </returns>
    public bool DismissActiveStepAndCheckIfPopupMayClose()
    {
        if (ActiveStep is not { CanBeDismissed: true } step)
            return false;
        if (FeatureTutorialSequence.IsNextStep(step.Config.Index))
        {
            SkipFeatureTutorial();
            return true;
        }
        if (step.EndsWithAnyTap)
        {
            OnScreenTapped();
            return false;
        }
        var isStepHiddenByPopup = _isStepPaused && PopupManager.IsAnyPopupActive();
        if (isStepHiddenByPopup)
            return true;
        CancelStepAndDismissTopic(step);
        return true;
    }

    private void CancelStepAndDismissTopic(TutorialStepBase step)
    {
        DismissStepTopic(step.Id);
        CancelActiveStep();
        step.OnCancelled();
    }

    /// <summary>Ends the running feature tutorial and marks it as completed.</summary>
    public void SkipFeatureTutorial()
    {
        if (FeatureTutorialSequence.IsNextStep(ActiveTutorialStepId))
            CancelActiveStep();
        FeatureTutorialSequence.CompleteSequence();
    }
}
