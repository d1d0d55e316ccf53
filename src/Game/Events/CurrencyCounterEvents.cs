namespace RibbonRoom;

/// <summary>Events with which flying currency finds its counter and animates it.</summary>
public static partial class CurrencyCounterEvents
{
    public record struct PlayCounterArrivalAnimation(bool IsOnHomeScreen, CounterKind Type) : IEvent;

    public record struct FindCounterIcon(CounterKind Type, Action<Node?> IconFoundCallback) : IEvent;
}
