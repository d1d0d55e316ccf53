// Events with which flying currency finds and animates its counter.
namespace RibbonRoom.CurrencyCounterEvents;

public record struct PlayCurrencyArrivalAnimation(bool IsOnHomeScreen, CounterKind Currency) : IBusEvent;

public record struct RequestCurrencyCounterIcon(CounterKind Currency, Action<Node?> IconFoundCallback) : IBusEvent;
