namespace RibbonRoom;

/// <summary>Events that flying currency uses to find its counter on the screen and to animate the counter.</summary>
public static partial class CurrencyCounterEvents
{
    public record struct PlayCounterArrivalAnimation(bool IsOnHomeScreen, CounterKind Type) : IEvent;

    public record struct FindCounterIcon(CounterKind Type, Action<Node?> IconFoundCallback) : IEvent;
}
