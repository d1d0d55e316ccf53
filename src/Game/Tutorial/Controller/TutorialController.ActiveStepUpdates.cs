namespace RibbonRoom;

// The frame of the tutorial: it keeps the open step's guide true to the board, and sees to it that the player always has a way on.
public sealed partial class TutorialController
{
    private const float StuckStepTimeoutSeconds = 2,
        StepCheckIntervalSeconds = 0.25f;
    private const float MinReadingSeconds = 0.4f;

    private bool _needsUpdate,
        _isPaused;
    private float _secondsSinceOpened,
        _secondsWithoutTarget,
        _secondsSinceStepCheck;
    private float? _secondsSinceButtonPress;

    /// <summary>Has the open step arrange itself anew, as soon as no item is in the player's hand.</summary>
    public void RequestStepUpdate() => _needsUpdate = true;

    protected override void LateUpdate()
    {
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        UpdateInputBlock();
        if (ActiveStep == null)
            OpenSequenceStepIfReady();
        if (ActiveStep == null)
            OpenRequestedStepIfReady();
        if (ActiveStep is { } step)
            UpdateActiveStep(step);
        else
            UpdateHints(_isScreenChangeCompleted && !IsInputBlocked && !IsLevelUpActive);
        Guide.FullScreenButton.Node.Active = IsInputBlocked || (!_isPaused && ActiveStep is { EndsWithAnyTap: true });
    }

    private void UpdateActiveStep(TutorialStepBase step)
    {
        _secondsSinceOpened += Time.DeltaSeconds;
        SetStepPaused(step, !step.CanBeShownNow());
        var canUpdateGuide = _needsUpdate && !_isPaused && !_isItemDragged;
        if (canUpdateGuide && (step.IsIntroStep || step.IsReadyToOpen()))
            ShowStepGuide(step);
        // Nothing can be reached while a tester's panel has the pointer to itself.
        if (Pointer.IsBlocked || Pointer.ExclusiveNode != null || Pointer.IsDown || IsInputBlocked)
            return;
        _secondsSinceStepCheck += Time.DeltaSeconds;
        if (_secondsSinceStepCheck < StepCheckIntervalSeconds)
            return;
        _secondsSinceStepCheck = 0;
        EndStepIfTimedOut(step);
    }

    private void EndStepIfTimedOut(TutorialStepBase step)
    {
        CheckStepTarget(step);
        _secondsSinceButtonPress += StepCheckIntervalSeconds;
        if (_secondsWithoutTarget > StuckStepTimeoutSeconds)
        {
            LogManager.LogWarningAlways($"Tutorial step {step.Id:D} is given up: it has nothing left to point at");
            DismissTopicOfStep(step.Id);
            CancelActiveStep();
            step.OnCancelled();
        }
        // The player did as told, and whatever came of it did not say so.
        else if (_secondsSinceButtonPress > StuckStepTimeoutSeconds)
            OnStepActionDone(step.Id);
    }

    private void ShowStepGuide(TutorialStepBase step)
    {
        _needsUpdate = false;
        LowerRaisedObjects();
        Guide.ShowDimBackground(step.Config);
        step.ShowGuide();
    }

    private void CheckStepTarget(TutorialStepBase step)
    {
        var isReady = step.IsReadyToOpen();
        var needsTarget = !_isPaused && !step.EndsWithAnyTap;
        if (isReady && (!needsTarget || IsGuideTargetReachable()))
        {
            _secondsWithoutTarget = 0;
            return;
        }
        _secondsWithoutTarget += StepCheckIntervalSeconds;
        // What it pointed at may have gone and left its place to something else.
        if (isReady && !IsBoardBusy())
            _needsUpdate = true;
    }

    private bool IsGuideTargetReachable()
    {
        var target = Guide.Target;
        if (target == null || !target.IsActiveInTree)
            return false;
        var nodeAtTarget = Pointer.HitTest(Camera.WorldToScreen(target.WorldRect.Center));
        return nodeAtTarget?.IsSelfOrDescendantOf(target) == true;
    }

    /// <summary>A step steps aside for a popup that is not part of it, and comes back afterwards.</summary>
    private void SetStepPaused(TutorialStepBase step, bool paused)
    {
        if (paused == _isPaused)
            return;
        _isPaused = paused;
        _needsUpdate = true;
        if (paused)
            ClearStepGuide();
        else if (step.PausesGame)
            EventBus<CanvasEvents.TutorialScreenChanged>.Raise(new(IsTutorialActive: true, step.Config));
    }

    private void OnButtonClicked(Button button)
    {
        if (ActiveStep is not ButtonStep step)
            return;
        var closeButton = (step as AssignedButtonStep)?.CloseButton;
        if (closeButton != null && button.Node.IsSelfOrDescendantOf(closeButton))
        {
            TryDismissActiveStep();
            return;
        }
        var target = Guide.Target;
        if (target == null || !button.Node.IsSelfOrDescendantOf(target))
            return;
        // She only asks what is in it.
        if (button.Node != target && button.Node.Name == "InfoButton")
            return;
        // The next step of a sequence is about what the press brings.
        if (TutorialSequence.IsNextStep(step.Config.Index))
            OnStepActionDone(step.Id);
        else
            _secondsSinceButtonPress ??= 0;
    }

    /// <summary>A button that is lit for itself takes the tap that ends the words about it. Of a whole row, nobody has chosen yet.</summary>
    private Button? FindRaisedButtonUnderPointer()
    {
        Guide.FullScreenButton.Node.Active = false;
        var hit = Pointer.HitTest(Pointer.Position);
        Guide.FullScreenButton.Node.Active = true;
        var button = hit?.GetComponentInParents<Button>();
        if (button == null || !button.Enabled)
            return null;
        return IsOnlyButtonInRaisedNodes(button) ? button : null;
    }

    private void OnFullScreenButtonClicked()
    {
        // A tap that was meant for the board must not wipe away a text nobody has read.
        if (ActiveStep is not { EndsWithAnyTap: true } step || _secondsSinceOpened <= MinReadingSeconds)
            return;
        var hasShownMoreText = Guide.TextBox.TryShowMoreText();
        if (hasShownMoreText)
            return;
        var buttonUnderPointer = step.IsIntroStep ? null : FindRaisedButtonUnderPointer();
        OnStepActionDone(step.Id);
        buttonUnderPointer?.Click();
    }
}
