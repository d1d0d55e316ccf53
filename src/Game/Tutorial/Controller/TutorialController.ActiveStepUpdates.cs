namespace RibbonRoom;

public sealed partial class TutorialController
{
    private const float StuckStepTimeoutSeconds = 2,
        StepCheckIntervalSeconds = 0.25f;

    private bool _needsStepUpdate,
        _isStepPaused;
    private float _secondsSinceStepOpened,
        _secondsWithoutReachableTarget,
        _secondsSinceStepCheck;

    /// <summary>Draws the active step's guide again as soon as the player is not dragging an item.</summary>
    public void RequestStepUpdate() => _needsStepUpdate = true;

    protected override void LateUpdate()
    {
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        UpdateInputBlock();
        if (ActiveStep == null)
            OpenNextStepIfReady();
        if (ActiveStep is { } step)
            UpdateActiveStep(step);
        else
            Hints.Update(_isScreenChangeCompleted && !IsInputBlocked && !IsLevelUpPopupOpenOrDue);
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
        // The step cannot time out while the player cannot reach its target, for example because a tester's panel takes all pointer input.
        if (Pointer.IsBlocked || Pointer.OnlyNodeReceivingInput != null || Pointer.IsDown || IsInputBlocked)
            return;
        _secondsSinceStepCheck += Time.DeltaSeconds;
        if (_secondsSinceStepCheck < StepCheckIntervalSeconds)
            return;
        _secondsSinceStepCheck = 0;
        EndStepIfTimedOut(step);
    }

    private void ShowStepInstructions(TutorialStepBase step)
    {
        Highlights.RemoveAll();
        Overlay.ShowDimBackground(step.Config);
        step.ShowInstructions();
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
            EventBus<ScreenEvents.TutorialStepStartedOrEnded>.Raise(new(IsTutorialActive: true, step.Config));
    }
}
