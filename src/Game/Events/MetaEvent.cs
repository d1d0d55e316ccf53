namespace Tavrel;

/// <summary>What happens on the home screen and in the calendar.</summary>
public static partial class MetaEvent
{
    public record struct DayChanged(DateAndTimeHandler.DayChange DayChange) : IEvent;
    public record struct DayChangedUTC(DateAndTimeHandler.DayChange DayChange, bool IsWeekChange) : IEvent;
}
