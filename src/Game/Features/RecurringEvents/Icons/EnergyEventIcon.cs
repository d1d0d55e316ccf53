namespace RibbonRoom;

/// <summary>The strip icon of an event with a currency of its own: its badge counts what there is to spend.</summary>
public abstract class EnergyEventIcon : RecurringEventIcon
{
    public NotificationBadge CurrencyBadge = null!;

    private int _flying;

    /// <summary>What the player has, and the badge does not show yet.</summary>
    protected virtual int Unseen => _flying;

    private IEventCurrencyHandler Currency => (IEventCurrencyHandler)Handler;

    public override void UpdateUI() => ShowCurrency();

    protected override void UpdateTick()
    {
        base.UpdateTick();
        ShowCurrency();
    }

    /// <summary>No points fly here.</summary>
    protected override void CountUp(int points, int impact) => UpdateUI();

    /// <summary>New currency shows itself and flies into the badge.</summary>
    protected void Gain(int amount, Vector2 from, float rise, Action? landed)
    {
        _flying += amount;
        RecurringEventCurrencyGain.Start(this, Currency.GetEventCurrencySprite(), amount, from, rise, CurrencyBadge.Node, () =>
        {
            _flying -= amount;
            landed?.Invoke();
        });
    }

    /// <summary>At the end nothing can be spent any more: what is left is exchanged with the farewell.</summary>
    private void ShowCurrency() => CurrencyBadge.ShowCount(IsFinished ? 0 : Math.Max(0, Currency.GetEventCurrencyAmount() - Unseen));
}
