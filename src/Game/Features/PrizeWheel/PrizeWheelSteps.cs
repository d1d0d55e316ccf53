namespace RibbonRoom;

/// <summary>Opens the prize wheel from its icon at home.</summary>
public sealed class PrizeWheelIconStep() : ButtonStep(() => Icon?.ButtonRectTransform, GuideKind.ArrowFromTheSide)
{
    private static HomeUIController Home => SceneController.Instance!.MetaContextService!.HomeUIController;
    private static BaseHomeIcon? Icon => Home.GetHomeIcons<PrizeWheelIcon>().FirstOrDefault();

    public override void StepStarted() => Home.FocusToHomeIcon(Icon!);

    protected override bool HasTarget() =>
        Button is { IsActiveInTree: true } && PrizeWheelHandler.Current?.GetOffer() is { Price: SpinPrice.Nothing };
}

/// <summary>Stops the wheel. The hand comes only for a player who has watched it turn for a while.</summary>
public sealed class PrizeWheelStopStep() : HandedButtonStep(GuideKind.Hand)
{
    private const float WatchingSeconds = 5;

    private double _dueAt;

    /// <summary>The wheel turns until it is stopped.</summary>
    public override bool CanBeLeft => false;

    public override void Take(object target)
    {
        // A wheel that waits to be paid for has no stop button, and must keep its way out.
        if (target is not PrizeWheelPopup { IsSpinning: true } wheel)
            return;
        wheel.ArrangeTutorial();
        _dueAt = Time.Now + WatchingSeconds;
        base.Take(wheel.StopButton);
    }

    /// <summary>It opens with the wheel, and steps aside at once until then.</summary>
    public override bool IsOnStage() => (!IsActive || Time.Now >= _dueAt) && base.IsOnStage();
}
