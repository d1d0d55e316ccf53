namespace RibbonRoom;

public sealed partial class TutorialController
{
    private const float StuckStepTimeoutSeconds = 2,
        StepCheckIntervalSeconds = 0.25f;
    private const float MinTextReadingSeconds = 0.4f;

    private bool _needsStepUpdate,
        _isStepPaused;
    private float _secondsSinceStepOpened,
        _secondsWithoutReachableTarget,
        _secondsSinceStepCheck;
    private float? _secondsSinceButtonPress;

    /// <summary>Draws the active step's guide again as soon as the player is not dragging an item.</summary>
    public void RequestStepUpdate() => _needsStepUpdate = true;

    protected override void LateUpdate()
    {
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        UpdateInputBlock();
        if (ActiveStep == null)
            OpenFeatureTutorialStepIfReady();
        if (ActiveStep == null)
            OpenRequestedStepIfReady();
        if (ActiveStep is { } step)
            UpdateActiveStep(step);
        else
            UpdateHints(_isScreenChangeCompleted && !IsInputBlocked && !IsLevelUpPopupOpenOrDue);
        Overlay.ScreenCoveringButton.Node.Active = IsInputBlocked || (!_isStepPaused && ActiveStep is { EndsWithAnyTap: true });
    }

    private void UpdateActiveStep(TutorialStepBase step)
    {
        _secondsSinceStepOpened += Time.DeltaSeconds;
        SetStepPaused(step, !step.CanBeShownNow());
        var canUpdateInstructions = _needsStepUpdate && !_isStepPaused && !_isItemDragged;
        if (canUpdateInstructions && (step.IsIntroStep || step.IsConditionMetAndTargetOnScreen()))
        {
            _needsStepUpdate = false;
            ShowStepInstructions(step);
        }
        // While a tester's panel takes all pointer input, the player cannot reach the step's target.
        if (Pointer.IsBlocked || Pointer.OnlyNodeReceivingInput != null || Pointer.IsDown || IsInputBlocked)
            return;
        _secondsSinceStepCheck += Time.DeltaSeconds;
        if (_secondsSinceStepCheck < StepCheckIntervalSeconds)
            return;
        _secondsSinceStepCheck = 0;
        EndStepIfTimedOut(step);
    }

    private void EndStepIfTimedOut(TutorialStepBase step)
    {
        CountSecondsWithoutTargetAndRequestStepUpdate(step);
        var wasButtonOfStepPressed = _secondsSinceButtonPress != null;
        if (wasButtonOfStepPressed)
            _secondsSinceButtonPress += StepCheckIntervalSeconds;
        if (_secondsWithoutReachableTarget > StuckStepTimeoutSeconds)
        {
            LogManager.LogWarningAlways(
                $"Tutorial step {step.Id:D} is skipped, because the item or button that it points at is gone or covered"
            );
            CancelStepAndDismissTopic(step);
        }
        // Completes the step here if no event has completed it after the press of its button.
        else if (_secondsSinceButtonPress > StuckStepTimeoutSeconds)
            OnStepActionDone(step.Id);
    }

    private void ShowStepInstructions(TutorialStepBase step)
    {
        RemoveHighlighting();
        Overlay.ShowDimBackground(step.Config);
        step.ShowInstructions();
    }

    private void CountSecondsWithoutTargetAndRequestStepUpdate(TutorialStepBase step)
    {
        var isReady = step.IsConditionMetAndTargetOnScreen();
        var canContinueWithoutTarget = _isStepPaused || step.EndsWithAnyTap;
        if (isReady && (canContinueWithoutTarget || IsTargetOfStepReachable()))
        {
            _secondsWithoutReachableTarget = 0;
            return;
        }
        _secondsWithoutReachableTarget += StepCheckIntervalSeconds;
        var mayTargetHaveBeenReplaced = isReady && !IsBoardBusy();
        if (mayTargetHaveBeenReplaced)
            RequestStepUpdate();
    }

    private bool IsTargetOfStepReachable()
    {
        var target = Overlay.HandOrArrowTarget;
        if (target == null || !target.IsActiveInTree)
            return false;
        var nodeAtTarget = Pointer.HitTest(Camera.WorldToScreen(target.WorldRect.Center));
        return nodeAtTarget?.IsSelfOrDescendantOf(target) == true;
    }

    /// <summary>Hides the step's guide while a popup is open that is not part of the step, and shows the guide again afterwards.</summary>
    private void SetStepPaused(TutorialStepBase step, bool paused)
    {
        if (paused == _isStepPaused)
            return;
        _isStepPaused = paused;
        _needsStepUpdate = true;
        if (paused)
            HideStepInstructions();
        else if (step.PausesGame)
            EventBus<ScreenEvents.TutorialStepToggled>.Raise(new(IsTutorialActive: true, step.Config));
    }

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
}
