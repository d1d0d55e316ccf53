namespace RibbonRoom;

/// <summary>The strip icon of an event with a currency of its own: its badge counts what there is to spend.</summary>
public abstract class EnergyEventIcon : RecurringEventIcon
{
    public NotificationBadge CurrencyBadge = null!;

    private int _flyingCurrency;

    /// <summary>What the player has, and the badge does not show yet.</summary>
    protected virtual int HiddenCurrencyAmount => _flyingCurrency;

    private IEventCurrencyHandler CurrencyHandler => (IEventCurrencyHandler)Handler;

    public override void UpdateUI() => UpdateCurrencyBadge();

    protected override void UpdateTick()
    {
        base.UpdateTick();
        UpdateCurrencyBadge();
    }

    /// <summary>No points fly here.</summary>
    protected override void AnimatePoints(int points, int hitStrength) => UpdateUI();

    /// <summary>New currency shows itself and flies into the badge.</summary>
    protected void ShowGainedCurrency(int amount, Vector2 from, float riseHeight, Action? onLanded)
    {
        _flyingCurrency += amount;
        GainedCurrencyFlight.FlyToIcon(this, CurrencyHandler.GetEventCurrencySprite(), amount, from, riseHeight, CurrencyBadge.Node, () =>
        {
            _flyingCurrency -= amount;
            onLanded?.Invoke();
        });
    }

    /// <summary>At the end nothing can be spent any more: what is left is exchanged with the farewell.</summary>
    private void UpdateCurrencyBadge() =>
        CurrencyBadge.ShowCount(IsFinished ? 0 : Math.Max(0, CurrencyHandler.GetEventCurrencyAmount() - HiddenCurrencyAmount));
}
