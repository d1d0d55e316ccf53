namespace RibbonRoom;

/// <summary>The task strip icon of an event with its own currency. The badge shows how much the player can spend.</summary>
public abstract class OwnCurrencyEventIcon : RecurringEventTaskStripIcon
{
    public NotificationBadge CurrencyBadge = null!;

    private int _flyingCurrencyAmount;

    /// <summary>The amount that is still flying to the icon.</summary>
    protected virtual int CurrencyAmountNotYetShown => _flyingCurrencyAmount;

    private IEventWithOwnCurrency EventWithOwnCurrency => (IEventWithOwnCurrency)Handler;

    public override void UpdateEventIcon() => UpdateCurrencyBadge();

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        UpdateCurrencyBadge();
    }

    /// <summary>Only updates the badge, because these events have a currency instead of points.</summary>
    protected override void AnimateProgressToPoints(int points, int hitStrength) => UpdateEventIcon();

    /// <summary>Shows newly gained currency and flies it to the badge.</summary>
    protected void FlyGainedCurrencyToIcon(int currencyAmount, Vector2 from, float riseHeight, Action? onLanded)
    {
        _flyingCurrencyAmount += currencyAmount;
        EventCurrencyFlight.FlyToIcon(
            this,
            EventWithOwnCurrency.GetEventCurrencySprite(),
            currencyAmount,
            from,
            riseHeight,
            CurrencyBadge.Node,
            () =>
            {
                _flyingCurrencyAmount -= currencyAmount;
                onLanded?.Invoke();
            }
        );
    }

    /// <summary>
    /// Updates the number on the badge. After the event it is hidden, because the remaining currency is exchanged for rewards.
    /// </summary>
    private void UpdateCurrencyBadge() =>
        CurrencyBadge.ShowCount(
            IsEventFinished ? 0 : Math.Max(0, EventWithOwnCurrency.GetEventCurrencyAmount() - CurrencyAmountNotYetShown)
        );
}
