namespace RibbonRoom;

/// <summary>Runs the active step until the player has done its action or dismisses it.</summary>
public sealed class TutorialStepRunner(
    TutorialStepCollection steps,
    TutorialTopics topics,
    FeatureTutorialSequence featureTutorial,
    TutorialStepPresenter presenter,
    TutorialOverlay overlay,
    TutorialHighlights highlights
)
{
    private const float MinTextReadingSeconds = 0.4f;

    private TutorialStepBase? ActiveStep => presenter.ActiveStep;

    private bool IsStepOfFeatureTutorialOpen => ActiveStep is { } step && featureTutorial.IsNextStep(step.Id);

    public void Update(TutorialStepBase activeStep, bool isItemDragged, bool isInputBlocked)
    {
        presenter.Update(isItemDragged, isInputBlocked);
        if (presenter.IsTargetUnreachable)
        {
            LogManager.LogWarningAlways(
                $"Tutorial step {activeStep.Id:D} is skipped, because the item or button that it points at is gone or covered"
            );
            CancelStepAndDismissStepsOfSameTopic(activeStep);
        }
        else if (presenter.HasButtonPressBeenIgnored)
            OnStepActionDone(activeStep.Id);
    }

    public void OnButtonClicked(Button button)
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
        var isStepOfFeatureTutorial = featureTutorial.IsNextStep(step.Id);
        if (isStepOfFeatureTutorial)
            OnStepActionDone(step.Id);
        else
            presenter.OnButtonPressed();
    }

    private bool IsButtonThatCompletesStep(Button button)
    {
        var target = overlay.HandOrArrowTarget;
        if (target == null || !button.Node.IsSelfOrDescendantOf(target))
            return false;
        // An info button inside the target only explains the item, so pressing it does not complete the step.
        return button.Node == target || button.Node.Name != "InfoButton";
    }

    public void OnScreenTapped()
    {
        // Ignores taps just after the step has opened, because they were meant for the board.
        if (ActiveStep is not { EndsWithAnyTap: true } step || presenter.SecondsSinceOpened <= MinTextReadingSeconds)
            return;
        var hasShownMoreText = overlay.TextBox.TryShowMoreText();
        if (hasShownMoreText)
            return;
        var buttonUnderPointer = step.IsIntroStep ? null : highlights.FindOnlyButtonUnderPointer();
        OnStepActionDone(step.Id);
        buttonUnderPointer?.Click();
    }

    /// <summary>
    /// Called when the player has done the step's action, whether the step is shown or not. An active step is completed, and its next steps
    /// are requested. The next step of a sequence can be completed before it opens.
    /// </summary>
    public void OnStepActionDone(TutorialStepId stepId)
    {
        if (ActiveStep == null && featureTutorial.IsNextStep(stepId))
            featureTutorial.AdvanceToNextStep();
        var step = steps.Find(stepId);
        if (step == null)
            return;
        var wasActive = step.IsActive;
        if (wasActive)
            CompleteActiveStepAndContinue(step);
        if (!step.CanCompleteWithoutBeingShown)
            return;
        MarkStepAndStepsLeadingToItCompleted(step);
        if (!wasActive)
            step.OnCompletedWithoutBeingShown();
    }

    private void MarkStepAndStepsLeadingToItCompleted(TutorialStepBase step)
    {
        var doesActiveStepLeadToThisOne = ActiveStep is { } activeStep && step.StepsToCompleteWithThis.Contains(activeStep.Id);
        if (doesActiveStepLeadToThisOne)
            CompleteActiveStep();
        steps.MarkCompleted([step.Id, .. step.StepsToCompleteWithThis]);
    }

    private void CompleteActiveStepAndContinue(TutorialStepBase activeStep)
    {
        CompleteActiveStep();
        activeStep.OnCompleted();
        if (featureTutorial.IsNextStep(activeStep.Id))
            featureTutorial.AdvanceToNextStep();
    }

    /// <summary>
    /// Closes the active step because the player wants to skip it. It can open again until its topic was closed twice. Intro steps cannot
    /// be dismissed.
    /// </summary>
    /// <returns>
    /// True if the same key press or click may also close the popup that showed the step, because the step is closed or hidden.
    /// </returns>
    public bool DismissActiveStepAndCheckIfPopupMayClose()
    {
        if (ActiveStep is not { CanBeDismissed: true } step)
            return false;
        if (featureTutorial.IsNextStep(step.Id))
        {
            SkipFeatureTutorial();
            return true;
        }
        if (step.EndsWithAnyTap)
        {
            OnScreenTapped();
            return false;
        }
        var isStepHiddenByPopup = presenter.IsPaused && PopupManager.IsAnyPopupActive();
        if (isStepHiddenByPopup)
            return true;
        topics.SaveClosing(step);
        CancelStepAndDismissStepsOfSameTopic(step);
        return true;
    }

    private void CancelStepAndDismissStepsOfSameTopic(TutorialStepBase step)
    {
        topics.Dismiss(step);
        CancelActiveStep();
        step.OnCanceled();
        // Popups that had to wait for the step can open now.
        PopupManager.RequestCheckForDuePopups();
    }

    /// <summary>Ends the running feature tutorial and marks it as completed.</summary>
    public void SkipFeatureTutorial()
    {
        if (IsStepOfFeatureTutorialOpen)
            CancelActiveStep();
        featureTutorial.CompleteSequence();
    }

    /// <summary>Stops the running feature tutorial, because its feature has ended.</summary>
    public void CancelFeatureTutorial()
    {
        var wasStepOpen = IsStepOfFeatureTutorialOpen;
        featureTutorial.ClearSequence();
        if (wasStepOpen)
            CancelActiveStep();
    }

    /// <summary>Closes the active step because the player has done its action.</summary>
    public void CompleteActiveStep() => presenter.Close(isCompleted: true);

    /// <summary>Closes the active step without completing it, so that it can open again.</summary>
    public void CancelActiveStep() => presenter.Close(isCompleted: false);
}
