/*
 * Gives a counter two kinds of feedback when rewards arrive. PulseCounterIcon briefly scales the
 * icon alone, while PlayCurrencyArrivalAnimation pulses the counter node through its
 * CurrencyArrivalAnimation. That object must have been added with AddCurrencyArrivalAnimation; a
 * currency without one is skipped.
 */
namespace RibbonRoom;

public abstract partial class TopBarController
{
    public void PulseCounterIcon(CounterKind currency)
    {
        if (currency == CounterKind.XP || _counterIconPulseTween is { IsRunning: true })
            return;
        var icon = FindCounterIcon(currency);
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

    protected virtual int GetLandedPiecesPerStarBurst(CounterKind currency) => 3;

    /// <summary>
    /// TryAdd keeps the first animation of a currency if the bar is initialized again. A later one
    /// could capture the scale of a counter in mid-pulse as its default.
    /// </summary>
    private void AddCurrencyArrivalAnimation(CounterKind currency, Node counter) =>
        _arrivalAnimationsByCurrency.TryAdd(
            currency,
            new CurrencyArrivalAnimation(StarBurstViewName, CounterPulseAnimation, counter, GetLandedPiecesPerStarBurst(currency))
        );

    private void PlayCurrencyArrivalAnimation(CounterKind currency, CounterHit hitCounter)
    {
        // The home bar reacts only to AtHome and a board's bar only to OnBoard, so a hit doesn't
        // pulse the counter on the other screen.
        if (hitCounter == (IsOnHomeScreen ? CounterHit.AtHome : CounterHit.OnBoard))
            _arrivalAnimationsByCurrency.GetValueOrDefault(currency)?.PlayPulse();
    }
}

/// <summary>Animates a currency counter each time a flying reward reaches it.</summary>
public sealed class CurrencyArrivalAnimation(string starParticles, AnimationPreset scaleUpDownLoop, Node counter, int arrivalsPerStarBurst)
{
    /// <summary>The maximum time between two arrivals of the same flight. A later reward counts as the first of a new flight.</summary>
    private const float MaxSecondsBetweenArrivalsOfSameFlight = 0.5f;

    private readonly Vector2 _defaultScale = counter.Scale;
    private TweenSequence? _pulseSequence;
    private int _arrivedPieceCount;
    private double _lastArrivalGameSeconds;

    public void PlayPulse()
    {
        // With 3 arrivals per burst, pieces 0.1 seconds apart play stars at the first and the
        // fourth. A pause of 0.6 seconds makes the next piece the first again.
        if (Time.GameSeconds - _lastArrivalGameSeconds > MaxSecondsBetweenArrivalsOfSameFlight)
            _arrivedPieceCount = 0;
        _lastArrivalGameSeconds = Time.GameSeconds;
        if (_arrivedPieceCount % arrivalsPerStarBurst == 0)
            VisualEffects.PlayInFrontOf(starParticles, counter);
        _arrivedPieceCount++;
        // This also resets the scale. Otherwise the new pulse would start from a counter that is
        // still scaled by the old one.
        StopPulse();
        _pulseSequence = scaleUpDownLoop.StartAnimation(counter);
    }

    public void StopPulse()
    {
        _pulseSequence?.Kill();
        _pulseSequence = null;
        counter.Scale = _defaultScale;
    }
}
