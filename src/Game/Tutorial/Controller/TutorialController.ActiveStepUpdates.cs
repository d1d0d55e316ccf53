/*
 * Drives the tutorial once per frame after the board is initialized: it updates the input block,
 * opens a step if none is active, and then updates either that step or the hints. A step whose
 * target is unreachable is cancelled, and an ignored button press counts as its action.
 */
namespace RibbonRoom;

public sealed partial class TutorialController
{
    protected override void LateUpdate()
    {
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        UpdateInputBlock();
        if (ActiveStep == null)
            OpenNextStepIfReady();
        // Read again because the call above may have opened a step, which is then updated in this
        // same frame.
        if (ActiveStep is { } step)
            UpdateActiveStep(step);
        else
            Hints.Update(_isScreenChangeCompleted && !IsInputBlocked && !IsLevelUpPopupOpenOrDue);
        Overlay.ScreenCoveringButton.Node.Active = IsInputBlocked || (!Presenter.IsPaused && ActiveStep is { EndsWithAnyTap: true });
    }

    private void UpdateActiveStep(TutorialStepBase step)
    {
        Presenter.Update(_isItemDragged, IsInputBlocked);
        if (Presenter.IsTargetUnreachable)
        {
            LogManager.LogWarningAlways(
                $"Tutorial step {step.Id:D} is skipped, because the item or button that it points at is gone or covered"
            );
            CancelStepAndDismissStepsOfSameTopic(step);
        }
        else if (Presenter.HasButtonPressBeenIgnored)
            OnStepActionDone(step.Id);
    }
}
