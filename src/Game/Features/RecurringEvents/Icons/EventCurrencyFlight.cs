namespace RibbonRoom;

/// <summary>Shows newly gained currency of an event above the task strip, and then flies it to the event's icon.</summary>
public sealed class EventCurrencyFlight : Component
{
    public Picture CurrencyPicture = null!;
    public Label AmountText = null!;

    public float AmountDisplaySeconds = 0.45f;

    private TaskStripController? _taskStrip;
    private Action? _onDestroyed;

    /// <summary>Starts a flight. Until it has ended, the task strip keeps the icon in view and can't be scrolled.</summary>
    /// <param name="riseHeight">How far the currency first rises, in world units.</param>
    /// <param name="onEnded">Called exactly once, even if the flight can't start or is interrupted.</param>
    public static void FlyToIcon(
        RecurringEventTaskStripIcon icon,
        Sprite? sprite,
        int currencyAmount,
        Vector2 from,
        float riseHeight,
        Node target,
        Action onEnded
    )
    {
        if (RewardLayer.LayerNode is not { } rewardLayer)
        {
            onEnded();
            return;
        }
        var flight = ViewFactory.Create<EventCurrencyFlight>(nameof(EventCurrencyFlight), rewardLayer);
        flight._onDestroyed = onEnded;
        flight.CurrencyPicture.Sprite = sprite;
        flight.AmountText.Text = $"+{currencyAmount}";
        flight._taskStrip = icon.Node.GetComponentInParents<TaskStripController>();
        flight._taskStrip?.StartTemporaryScrollToEntry(icon.Node);
        flight.ShowAmountAndFlyToTarget(from, riseHeight, target).FireAndForget();
    }

    protected override void OnDestroy()
    {
        _taskStrip?.EndTemporaryScrollToEntry();
        var onDestroyed = _onDestroyed;
        _onDestroyed = null;
        Log.RunAndLogErrors(onDestroyed);
        base.OnDestroy();
    }

    private async Task ShowAmountAndFlyToTarget(Vector2 from, float riseHeight, Node target)
    {
        await RiseFromItem(from, riseHeight);
        await Async.Delay(AmountDisplaySeconds, DestroyToken);
        // If a popup has opened in the meantime, it covers the icon, so the currency disappears without flying there.
        var isIconCovered = PopupManager.IsAnyPopupActive();
        if (!isIconCovered)
            await FlyIntoTarget(target);
        Node.Destroy();
    }

    private Task RiseFromItem(Vector2 from, float riseHeight)
    {
        const float riseSeconds = 0.35f;
        Node.WorldPosition = from;
        Node.SetScale(0.3f);
        _ = Node.ScaleTo(1, riseSeconds).SetEase(Ease.OutBack);
        return Node.Move(from + new Vector2(0, riseHeight), riseSeconds).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
    }

    private async Task FlyIntoTarget(Node target)
    {
        const float flightSeconds = 0.4f;
        _ = Node.ScaleTo(0.35f, flightSeconds).SetEase(Ease.InQuad);
        if (target.IsAlive())
            await Node.Move(target.WorldPosition, flightSeconds).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        if (target.IsAlive())
        {
            VisualEffects.Play("HitBurst", target.WorldPosition);
            SoundEffects.Play(SoundController.Sounds.SeasonPassIconHit);
        }
    }
}
