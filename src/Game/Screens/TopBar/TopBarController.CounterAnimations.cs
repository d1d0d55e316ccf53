/*
 * Plays the feedback on a counter when a reward reaches it. The event makes the currency's icon
 * shrink and spring back, while PlayCurrencyArrivalAnimation pulses the whole counter through an
 * animation that AddCurrencyArrivalAnimation has stored for the currency.
 */
namespace RibbonRoom;

public abstract partial class TopBarController
{
    public void OnEvent(CurrencyCounterEvents.PlayCurrencyArrivalAnimation e)
    {
        // A running pulse isn't interrupted, since a new tween would take the half-shrunk scale as
        // the one to return to.
        if (e.IsOnHomeScreen != IsOnHomeScreen || e.Currency == CounterKind.XP || _counterIconPulseTween is { IsRunning: true })
            return;
        var icon = FindCounterIcon(e.Currency);
        if (icon != null)
            _counterIconPulseTween = icon.ScaleTo(CounterIconPulseScale, CounterIconPulseSeconds).SetLoops(2, yoyo: true);
    }

    protected Node? FindCounterIcon(CounterKind currency) =>
        currency switch
        {
            CounterKind.Gem => GemImage.Node,
            CounterKind.Coin => CoinImage.Node,
            CounterKind.Energy => EnergyImage.Node,
            CounterKind.XP => XPBarNode,
            _ => null,
        };

    /// <summary>
    /// With 3, the stars play for the first, fourth and seventh arrival of a flight.
    /// </summary>
    protected virtual int GetCurrencyArrivalsPerStarBurst(CounterKind currency) => 3;

    private void AddCurrencyArrivalAnimation(CounterKind currency, Node counter) =>
        _arrivalAnimationsByCurrency.TryAdd(
            currency,
            new CurrencyArrivalAnimation(StarBurstViewName, CounterPulseAnimation, counter, GetCurrencyArrivalsPerStarBurst(currency))
        );

    private void PlayCurrencyArrivalAnimation(CounterKind currency, CounterHit hitCounter)
    {
        if (hitCounter == (IsOnHomeScreen ? CounterHit.AtHome : CounterHit.OnBoard))
            _arrivalAnimationsByCurrency.GetValueOrDefault(currency)?.PlayPulse();
    }
}
