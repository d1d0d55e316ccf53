namespace RibbonRoom;

// Completes steps when the player has done their action, and dismisses steps that the player skips.
public sealed partial class TutorialController
{
    private const float MinTextReadingSeconds = 0.4f;

    private void OnButtonClicked(Button button)
    {
        if (ActiveStep is not ButtonTutorialStep step)
            return;
        var closeButton = (step as ButtonSetByCallerTutorialStep)?.PopupCloseButton;
        if (closeButton != null && button.Node.IsSelfOrDescendantOf(closeButton))
        {
            DismissActiveStepAndCheckIfPopupMayClose();
            return;
        }
        if (!IsButtonThatCompletesStep(button))
            return;
        // The next step of a feature's tutorial explains what this button opens, so pressing the button completes this step at once.
        var isStepOfFeatureTutorial = FeatureTutorialSequence.IsNextStep(step.Config.Index);
        if (isStepOfFeatureTutorial)
            OnStepActionDone(step.Id);
        else
            Presenter.OnButtonPressed();
    }

    private bool IsButtonThatCompletesStep(Button button)
    {
        var target = Overlay.HandOrArrowTarget;
        if (target == null || !button.Node.IsSelfOrDescendantOf(target))
            return false;
        // An info button inside the target only explains the item, so pressing it does not complete the step.
        return button.Node == target || button.Node.Name != "InfoButton";
    }

    private void OnScreenTapped()
    {
        // Ignores taps just after the step has opened, because they were meant for the board.
        if (ActiveStep is not { EndsWithAnyTap: true } step || Presenter.SecondsSinceOpened <= MinTextReadingSeconds)
            return;
        var hasShownMoreText = Overlay.TextBox.TryShowMoreText();
        if (hasShownMoreText)
            return;
        var buttonUnderPointer = step.IsIntroStep ? null : Highlights.FindOnlyButtonUnderPointer();
        OnStepActionDone(step.Id);
        buttonUnderPointer?.Click();
    }

    /// <summary>
    /// Called when the player has done the step's action, whether the step is shown or not. An active step is completed, and its next steps
    /// are requested. The next step of a sequence can be completed before it opens.
    /// </summary>
    public void OnStepActionDone(TutorialStepId stepId)
    {
        if (ActiveStep == null && FeatureTutorialSequence.IsNextStep(stepId))
            FeatureTutorialSequence.AdvanceToNextStep();
        var step = Steps.Find(stepId);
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
        Steps.MarkCompleted([step.Id, .. step.StepsToCompleteWithThis]);
    }

    private void CompleteActiveStepAndContinue(TutorialStepBase activeStep)
    {
        CompleteActiveStep();
        activeStep.OnCompleted();
        if (FeatureTutorialSequence.IsNextStep(activeStep.Id))
            FeatureTutorialSequence.AdvanceToNextStep();
    }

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
        var isStepHiddenByPopup = Presenter.IsPaused && PopupManager.IsAnyPopupActive();
        if (isStepHiddenByPopup)
            return true;
        CancelStepAndDismissStepsOfSameTopic(step);
        return true;
    }

    private void CancelStepAndDismissStepsOfSameTopic(TutorialStepBase step)
    {
        Topics.Dismiss(step);
        CancelActiveStep();
        step.OnCanceled();
    }

    /// <summary>Ends the running feature tutorial and marks it as completed.</summary>
    public void SkipFeatureTutorial()
    {
        if (FeatureTutorialSequence.IsNextStep(ActiveTutorialStepId))
            CancelActiveStep();
        FeatureTutorialSequence.CompleteSequence();
    }

    /// <summary>Closes the active step because the player has done its action.</summary>
    public void CompleteActiveStep() => Presenter.Close(isCompleted: true);

    /// <summary>Closes the active step without completing it, so that it can open again.</summary>
    private void CancelActiveStep() => Presenter.Close(isCompleted: false);

    /// <summary>Stops the running feature tutorial, because its feature has ended.</summary>
    public void CancelFeatureTutorial()
    {
        var isSequenceStepOpen = FeatureTutorialSequence.IsNextStep(ActiveTutorialStepId);
        FeatureTutorialSequence.ClearSequence();
        if (isSequenceStepOpen)
            CancelActiveStep();
    }

    public void DismissStepsOfSameTopic(TutorialStepId stepId)
    {
        if (Steps.Find(stepId) is { } step)
            Topics.Dismiss(step);
    }
}
