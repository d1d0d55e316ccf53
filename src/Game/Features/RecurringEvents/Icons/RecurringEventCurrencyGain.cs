namespace RibbonRoom;

/// <summary>Currency that the board has just brought: it grows over the strip with its amount, and flies into the event's icon.</summary>
public sealed class RecurringEventCurrencyGain : Component
{
    public Picture Image = null!;
    public Label AmountText = null!;

    public float ShowSeconds = 0.45f;

    private BoardScrollableAreaController? _strip;
    private Action? _landed;

    /// <summary>The strip shows the icon, and takes no taps until the flight has ended.</summary>
    /// <param name="icon">The event's icon.</param>
    /// <param name="sprite">The currency's picture.</param>
    /// <param name="amount">How much came.</param>
    /// <param name="from">Its place in the world.</param>
    /// <param name="rise">How far it goes up from there to show itself, in world units.</param>
    /// <param name="target">What it flies into.</param>
    /// <param name="landed">Runs exactly once, also when the flight can't start or is cut short.</param>
    public static void Start(RecurringEventIcon icon, Sprite? sprite, int amount, Vector2 from, float rise, Node target, Action landed)
    {
        if (RewardLayer.Area is not { } sheet)
        {
            landed();
            return;
        }
        var flight = Views.Create<RecurringEventCurrencyGain>(nameof(RecurringEventCurrencyGain), sheet);
        flight._landed = landed;
        (flight.Image.Sprite, flight.AmountText.Text) = (sprite, $"+{amount}");
        flight._strip = icon.Node.GetInParents<BoardScrollableAreaController>();
        flight._strip?.Visit(icon.Node);
        flight.Fly(from, rise, target).Forget();
    }

    protected override void OnDestroy()
    {
        _strip?.EndVisit();
        var landed = _landed;
        _landed = null;
        Log.Guard(landed);
        base.OnDestroy();
    }

    private async Task Fly(Vector2 from, float rise, Node target)
    {
        Node.WorldPosition = from;
        Node.SetScale(0.3f);
        _ = Node.ScaleTo(1, 0.35f).With(Ease.OutBack);
        await Node.Move(from + new Vector2(0, rise), 0.35f).With(Ease.OutCubic).Wait(Life);
        await Async.Delay(ShowSeconds, Life);
        // A popup that has opened meanwhile hides the icon.
        if (PopupManager.IsAnyPopupActive())
        {
            Node.Destroy();
            return;
        }
        _ = Node.ScaleTo(0.35f, 0.4f).With(Ease.InQuad);
        if (target.IsAlive())
            await Node.Move(target.WorldPosition, 0.4f).With(Ease.InBack).Wait(Life);
        if (target.IsAlive())
        {
            Effects.Play("HitBurst", target.WorldPosition);
            SoundRaiser.Raise(SoundController.Sounds.SeasonPassIconHit);
        }
        Node.Destroy();
    }
}
