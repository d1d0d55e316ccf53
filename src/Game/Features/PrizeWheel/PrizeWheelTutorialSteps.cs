namespace RibbonRoom;

/// <summary>Opens the prize wheel from its icon at home.</summary>
public sealed class PrizeWheelIconStep() : ButtonStep(() => Icon?.ButtonNode, PointerKind.ArrowFromTheSide)
{
    private static HomeUIController Home => SceneController.Instance!.HomeScreenService!.HomeUIController;
    private static BaseHomeIcon? Icon => Home.GetHomeIcons<PrizeWheelIcon>().FirstOrDefault();

    public override void OnOpened() => Home.ScrollToHomeIcon(Icon!);

    protected override bool HasTarget() =>
        TargetButton is { IsActiveInTree: true } && PrizeWheelHandler.Current?.GetNextSpin() is { PaymentKind: SpinPaymentKind.Nothing };
}

/// <summary>Stops the wheel. The hand comes only for a player who has watched it turn for a while.</summary>
public sealed class PrizeWheelStopStep() : AssignedButtonStep(PointerKind.Hand)
{
    private const float HintDelaySeconds = 5;

    private double _hintTime;

    /// <summary>The wheel turns until it is stopped.</summary>
    public override bool CanBeDismissed => false;

    public override void SetTarget(object target)
    {
        // A wheel that waits to be paid for has no stop button, and must keep its way out.
        if (target is not PrizeWheelPopup { IsSpinning: true } wheel)
            return;
        wheel.ShowOnlyStopButton();
        _hintTime = Time.GameSeconds + HintDelaySeconds;
        base.SetTarget(wheel.StopButton);
    }

    /// <summary>It opens with the wheel, and steps aside at once until then.</summary>
    public override bool CanBeShownNow() => (!IsActive || Time.GameSeconds >= _hintTime) && base.CanBeShownNow();
}
