namespace RibbonRoom;

/// <summary>Events that flying currency uses to find its counter on the screen and to animate the counter.</summary>
public static partial class CurrencyCounterEvents
{
    public record struct PlayCurrencyArrivalAnimation(bool IsOnHomeScreen, CounterKind Currency) : IEvent;

    public record struct FindCurrencyCounterIcon(CounterKind Currency, Action<Node?> IconFoundCallback) : IEvent;
}
