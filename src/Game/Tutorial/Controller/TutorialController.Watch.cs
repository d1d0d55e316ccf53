namespace RibbonRoom;

// The frame of the tutorial: it keeps the open step's guide true to the board, and sees to it that the player always has a way on.
public sealed partial class TutorialController
{
    private const float PatienceSeconds = 2,
        LookSeconds = 0.25f;
    private const float ReadingSeconds = 0.4f;

    private bool _isStale,
        _isPaused;
    private float _secondsOpen,
        _secondsLost,
        _secondsSinceLook;
    private float? _secondsSincePress;

    /// <summary>Has the open step arrange itself anew, as soon as no item is in the player's hand.</summary>
    public void UpdateStep() => _isStale = true;

    protected override void LateUpdate()
    {
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        CountDownHold();
        if (ActiveTutorialStep == null)
            OpenStepOfSequence();
        if (ActiveTutorialStep == null)
            OpenRequestedStep();
        if (ActiveTutorialStep is { } step)
            Attend(step);
        else
            GiveHints(_cameraChangeProcessed && !IsHolding && !IsLevelUpActive);
        Guide.ClickDisabler.Node.Active = IsHolding || (!_isPaused && ActiveTutorialStep is { EndsWithAnyTap: true });
    }

    private void Attend(TutorialStepBase step)
    {
        _secondsOpen += Time.Delta;
        SetPaused(step, !step.IsOnStage());
        if (_isStale && !_isPaused && !_hasDraggingItem && (step.IsLinear || step.IsReadyToOpen()))
            Arrange(step);
        // Nothing can be reached while a tester's panel has the pointer to itself.
        if (Pointer.Blocked || Pointer.Monopolist != null || Pointer.IsDown || IsHolding || (_secondsSinceLook += Time.Delta) < LookSeconds)
            return;

        _secondsSinceLook = 0;
        _secondsLost = HasWayOn(step) ? 0 : _secondsLost + LookSeconds;
        _secondsSincePress += LookSeconds;
        if (_secondsLost > PatienceSeconds)
        {
            LogManager.LogWarningToAll($"Tutorial step {step.Index:D} is given up: it has nothing left to point at");
            Leave(step.Index);
            BreakOffOpenStep();
            step.OnGivenUp();
        }
        // The player did as told, and whatever came of it did not say so.
        else if (_secondsSincePress > PatienceSeconds)
            Finish(step.Index);
    }

    private void Arrange(TutorialStepBase step)
    {
        _isStale = false;
        ResetSortingLayers();
        Guide.ShowBackground(step.Config);
        step.Arrange();
    }

    private bool HasWayOn(TutorialStepBase step)
    {
        if (!step.IsReadyToOpen())
            return false;
        if (_isPaused || step.EndsWithAnyTap)
            return true;
        if (
            Guide.Target is { IsActiveInTree: true } target
            && Pointer.HitTest(Camera.ToScreen(target.WorldRect.Center))?.IsWithin(target) == true
        )
            return true;
        // What it pointed at may have gone and left its place to something else.
        _isStale |= !IsBoardBusy();
        return false;
    }

    /// <summary>A step steps aside for a popup that is not part of it, and comes back afterwards.</summary>
    private void SetPaused(TutorialStepBase step, bool paused)
    {
        if (paused == _isPaused)
            return;
        (_isPaused, _isStale) = (paused, true);
        if (paused)
            ClearStage();
        else if (step.ChangesState)
            EventBus<CanvasEvent.TutorialScreenStatusChange>.Raise(new(IsTutorialActive: true, step.Config));
    }

    private void NotePress(Button button)
    {
        if (ActiveTutorialStep is HandedButtonStep { CloseButton: { } close } && button.Node.IsWithin(close))
        {
            TryLeave();
            return;
        }
        if (ActiveTutorialStep is not ButtonStep step || Guide.Target is not { } target || !button.Node.IsWithin(target))
            return;
        // She only asks what is in it.
        if (button.Node != target && button.Node.Name == "InfoButton")
            return;
        // The next step of a sequence is about what the press brings.
        if (SequentialTutorial.IsNext(step.Config.Index))
            Finish(step.Index);
        else
            _secondsSincePress ??= 0;
    }

    /// <summary>A button that is lit for itself takes the tap that ends the words about it. Of a whole row, nobody has chosen yet.</summary>
    private Button? FindLitButton()
    {
        Guide.ClickDisabler.Node.Active = false;
        var hit = Pointer.HitTest(Pointer.Position);
        Guide.ClickDisabler.Node.Active = true;
        return hit?.GetInParents<Button>() is { Enabled: true } button && IsRaisedAlone(button) ? button : null;
    }

    private void OnClickDisablerClicked()
    {
        // A tap that was meant for the board must not wipe away a text nobody has read.
        if (ActiveTutorialStep is not { EndsWithAnyTap: true } step || _secondsOpen <= ReadingSeconds || Guide.TextBox.TryAdvance())
            return;
        var lit = step.IsLinear ? null : FindLitButton();
        Finish(step.Index);
        lit?.Click();
    }
}
