public sealed partial class DPOptions
{
    private const string Calendar = "32-Calendar";

    [Option(Calendar)]
    public int CalendarTotalProgress { get; set; }

    /// <summary>Sets the days in a row, not those of all time.</summary>
    [Option(Calendar)]
    public bool CalendarProgressChangeIsVolatile { get; set; }

    [Option(Calendar, Max = 30)]
    public int DailyCalendarProgress
    {
        get => User?.DailyReward?.TotalProgress ?? 0;
        set
        {
            CalendarCheats.SetCalendarDays(value);
            CalendarCheats.SetCalendarDays(value, inARow: true);
        }
    }

    [Option(Calendar)]
    public void SetCalendarProgress() =>
        Raise(new DpDebuggerEvent.SetCalendarProgress(CalendarTotalProgress, CalendarProgressChangeIsVolatile));

    [Option(Calendar)]
    public void ResetDailyCalendarEntity() => CalendarCheats.ResetCalendar();
}

public static partial class DpDebuggerEvent
{
    public record struct SetCalendarProgress(int Progress, bool Volatile) : IEvent;
}

public sealed partial class DpDebuggerController : IEventReceiver<DpDebuggerEvent.SetCalendarProgress>
{
    public void OnEvent(DpDebuggerEvent.SetCalendarProgress e) => CalendarCheats.SetCalendarDays(e.Progress, e.Volatile);
}
