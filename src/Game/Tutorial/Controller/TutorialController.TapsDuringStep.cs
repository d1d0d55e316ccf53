namespace RibbonRoom;

// Completes or dismisses the active step when the player taps the screen or presses a button.
public sealed partial class TutorialController
{
    private const float MinTextReadingSeconds = 0.4f;

    private float? _secondsSinceButtonPress;

    private void OnButtonClicked(Button button)
    {
        if (ActiveStep is not ButtonTutorialStep step)
            return;
        var closeButton = (step as AssignedButtonTutorialStep)?.PopupCloseButton;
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
            CompleteStepLaterIfNoEventDoes();
    }

    private bool IsButtonThatCompletesStep(Button button)
    {
        var target = Overlay.HandOrArrowTarget;
        if (target == null || !button.Node.IsSelfOrDescendantOf(target))
            return false;
        // An info button inside the target only explains the item, so pressing it does not complete the step.
        return button.Node == target || button.Node.Name != "InfoButton";
    }

    private void CompleteStepLaterIfNoEventDoes() => _secondsSinceButtonPress ??= 0;

    private void OnScreenTapped()
    {
        // Ignores taps just after the step has opened, because they were meant for the board.
        if (ActiveStep is not { EndsWithAnyTap: true } step || _secondsSinceStepOpened <= MinTextReadingSeconds)
            return;
        var hasShownMoreText = Overlay.TextBox.TryShowMoreText();
        if (hasShownMoreText)
            return;
        var buttonUnderPointer = step.IsIntroStep ? null : FindHighlightedButtonUnderPointer();
        OnStepActionDone(step.Id);
        buttonUnderPointer?.Click();
    }

    /// <summary>
    /// Returns the button under the pointer if it is the only one above the dim background. If there are several such buttons, returns
    /// null, because the player has not chosen one yet.
    /// </summary>
    private Button? FindHighlightedButtonUnderPointer()
    {
        Overlay.ScreenCoveringButton.Node.Active = false;
        var hit = Pointer.HitTest(Pointer.Position);
        Overlay.ScreenCoveringButton.Node.Active = true;
        var button = hit?.GetComponentInParents<Button>();
        if (button == null || !button.Enabled)
            return null;
        return IsOnlyHighlightedButton(button) ? button : null;
    }
}
