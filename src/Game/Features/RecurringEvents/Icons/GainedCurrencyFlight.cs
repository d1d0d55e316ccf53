namespace RibbonRoom;

/// <summary>Currency that the board has just brought: it grows over the strip with its amount, and flies into the event's icon.</summary>
public sealed class GainedCurrencyFlight : Component
{
    public Picture CurrencyPicture = null!;
    public Label AmountText = null!;

    public float ShowSeconds = 0.45f;

    private TaskStripController? _taskStrip;
    private Action? _onLanded;

    /// <summary>The strip shows the icon, and takes no taps until the flight has ended.</summary>
    /// <param name="icon">The event's icon.</param>
    /// <param name="sprite">The currency's picture.</param>
    /// <param name="amount">How much came.</param>
    /// <param name="from">Its place in the world.</param>
    /// <param name="riseHeight">How far it goes up from there to show itself, in world units.</param>
    /// <param name="target">What it flies into.</param>
    /// <param name="onLanded">Runs exactly once, also when the flight can't start or is cut short.</param>
    public static void FlyToIcon(
        RecurringEventIcon icon,
        Sprite? sprite,
        int amount,
        Vector2 from,
        float riseHeight,
        Node target,
        Action onLanded
    )
    {
        if (RewardLayer.LayerNode is not { } sheet)
        {
            onLanded();
            return;
        }
        var flight = Views.Create<GainedCurrencyFlight>(nameof(GainedCurrencyFlight), sheet);
        flight._onLanded = onLanded;
        flight.CurrencyPicture.Sprite = sprite;
        flight.AmountText.Text = $"+{amount}";
        flight._taskStrip = icon.Node.GetComponentInParents<TaskStripController>();
        flight._taskStrip?.StartTemporaryFocus(icon.Node);
        flight.ShowAndFly(from, riseHeight, target).FireAndForget();
    }

    protected override void OnDestroy()
    {
        _taskStrip?.EndTemporaryFocus();
        var landed = _onLanded;
        _onLanded = null;
        Log.RunAndLogErrors(landed);
        base.OnDestroy();
    }

    private async Task ShowAndFly(Vector2 from, float riseHeight, Node target)
    {
        Node.WorldPosition = from;
        Node.SetScale(0.3f);
        _ = Node.ScaleTo(1, 0.35f).SetEase(Ease.OutBack);
        await Node.Move(from + new Vector2(0, riseHeight), 0.35f).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
        await Async.Delay(ShowSeconds, DestroyToken);
        // A popup that has opened meanwhile hides the icon.
        if (PopupManager.IsAnyPopupActive())
        {
            Node.Destroy();
            return;
        }
        _ = Node.ScaleTo(0.35f, 0.4f).SetEase(Ease.InQuad);
        if (target.IsAlive())
            await Node.Move(target.WorldPosition, 0.4f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        if (target.IsAlive())
        {
            Effects.Play("HitBurst", target.WorldPosition);
            SoundEffects.Play(SoundController.Sounds.SeasonPassIconHit);
        }
        Node.Destroy();
    }
}
