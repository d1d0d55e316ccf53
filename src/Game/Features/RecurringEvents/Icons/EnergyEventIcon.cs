namespace VevazAzovaz.RecurringEvents;

/// <summary>The strip icon of an event with a currency of its own: its badge counts what there is to spend.</summary>
public abstract class EnergyEventIcon : RecurringEventIcon, IEventReceiver<RecurringEvent.EventCurrencyChanged>
{
    public NotificationBadge CurrencyBadge = null!;

    private int _shown;

    private IEventCurrencyHandler Currency => (IEventCurrencyHandler)Handler;

    public override void UpdateUI() => ShowCurrency(Currency.GetEventCurrencyAmount());

    /// <summary>What the board brings is shown by a flight.</summary>
    public void OnEvent(RecurringEvent.EventCurrencyChanged e)
    {
        if (e.ID == Handler.ID && e.UpdateBoardIcon)
            ShowCurrency(e.EventCurrency);
    }

    /// <summary>No points fly here.</summary>
    protected override void CurrencyHitIconAnimationFirstItemHit(int updateText, int impactLevel) => UpdateUI();

    /// <summary>Nothing can be spent any more: what is left is exchanged with the farewell.</summary>
    protected override void SetFinishedIcon()
    {
        base.SetFinishedIcon();
        CurrencyBadge.StopNotification();
    }

    /// <summary>New currency shows itself and flies into the badge.</summary>
    protected void Gain(int amount, Vector2 from, float rise, Action? landed) =>
        RecurringEventCurrencyGain.Start(this, Currency.GetEventCurrencySprite(), amount, from, rise, CurrencyBadge.Node, () =>
        {
            // The round may have ended, and the icon with it.
            if (!IsDestroyed)
                ShowCurrency(_shown + amount);
            landed?.Invoke();
        });

    private void ShowCurrency(int count)
    {
        _shown = count;
        CurrencyBadge.ShowCount(IsFinished ? 0 : count);
    }
}
