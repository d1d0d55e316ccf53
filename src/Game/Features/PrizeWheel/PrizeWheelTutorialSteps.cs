namespace RibbonRoom;

public sealed class PrizeWheelIconTutorialStep() : ButtonTutorialStep(() => WheelHomeIcon?.ButtonNode, TutorialHandOrArrow.ArrowFromTheSide)
{
    private static HomeIcons HomeIcons => CurrentGame.HomeUI!.Icons;
    private static BaseHomeIcon? WheelHomeIcon => HomeIcons.GetHomeIcons<PrizeWheelIcon>().FirstOrDefault();

    public override void OnOpened() => HomeIcons.IconColumns.ScrollToIcon(WheelHomeIcon!);

    protected override bool HasTargetOnScreen() =>
        TargetButton is { IsActiveInTree: true } && PrizeWheelHandler.Current?.GetNextSpin() is { PaymentKind: SpinPaymentKind.Nothing };
}

/// <summary>A tutorial step that stops the wheel. The hand appears only after a while.</summary>
public sealed class PrizeWheelStopTutorialStep() : ButtonSetByCallerTutorialStep(TutorialHandOrArrow.Hand)
{
    private const float HintDelaySeconds = 5;

    private double _hintStartsAtGameSeconds;

    /// <summary>The step ends only when the wheel is stopped.</summary>
    public override bool CanBeDismissed => false;

    public override void SetTargetButtonOrItem(object target)
    {
        // The stop button exists only while the wheel spins. Before that, the player may have to pay for the spin, and must still be able
        // to close the popup.
        if (target is not PrizeWheelPopup { IsSpinning: true } wheel)
            return;
        wheel.ShowOnlyStopButton();
        _hintStartsAtGameSeconds = Time.GameSeconds + HintDelaySeconds;
        base.SetTargetButtonOrItem(wheel.StopButton);
    }

    /// <summary>The hand stays hidden until the delay for the hint has passed.</summary>
    public override bool CanBeShownNow() => (!IsActive || Time.GameSeconds >= _hintStartsAtGameSeconds) && base.CanBeShownNow();
}
