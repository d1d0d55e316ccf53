namespace RibbonRoom;

/// <summary>A tutorial step that opens the prize wheel from its icon on the home screen.</summary>
public sealed class PrizeWheelIconTutorialStep() : ButtonTutorialStep(() => WheelHomeIcon?.ButtonNode, TutorialPointerKind.ArrowFromTheSide)
{
    private static HomeUIController HomeUI => SceneController.Instance!.HomeScreenService!.HomeUIController;
    private static BaseHomeIcon? WheelHomeIcon => HomeUI.GetHomeIcons<PrizeWheelIcon>().FirstOrDefault();

    public override void OnOpened() => HomeUI.ScrollToHomeIcon(WheelHomeIcon!);

    protected override bool HasTargetOnScreen() =>
        TargetButton is { IsActiveInTree: true } && PrizeWheelHandler.Current?.GetNextSpin() is { PaymentKind: SpinPaymentKind.Nothing };
}

/// <summary>A tutorial step that stops the wheel. The hand appears only if the player has not pressed stop for a while.</summary>
public sealed class PrizeWheelStopTutorialStep() : AssignedButtonTutorialStep(TutorialPointerKind.Hand)
{
    private const float HintDelaySeconds = 5;

    private double _hintTime;

    /// <summary>The step ends only when the wheel is stopped.</summary>
    public override bool CanBeDismissed => false;

    public override void SetTarget(object target)
    {
        // If the spin must be paid for first, the wheel is not turning yet and the popup has no stop button. It must then keep its close
        // button, so the step does not begin.
        if (target is not PrizeWheelPopup { IsSpinning: true } wheel)
            return;
        wheel.ShowOnlyStopButton();
        _hintTime = Time.GameSeconds + HintDelaySeconds;
        base.SetTarget(wheel.StopButton);
    }

    /// <summary>
    /// The step becomes active when the wheel starts to turn, but its hand stays hidden until the delay for the hint has passed.
    /// </summary>
    public override bool CanBeShownNow() => (!IsActive || Time.GameSeconds >= _hintTime) && base.CanBeShownNow();
}
