namespace RibbonRoom;

// Ends a step if the player cannot reach its target, or if no event has completed it after the press of its button.
public sealed partial class TutorialController
{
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
            CancelStepAndDismissStepsOfSameTopic(step);
        }
        // Completes the step here if no event has completed it after the press of its button.
        else if (_secondsSinceButtonPress > StuckStepTimeoutSeconds)
            OnStepActionDone(step.Id);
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
        var mayTargetHaveBeenReplaced = isReady && !ScreenIdleCheck.IsBoardBusy;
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
}
