public sealed partial class DebugOptions
{
    private const string CalendarGroup = "32-Calendar";

    [Option(CalendarGroup)]
    public int CalendarTotalProgress { get; set; }

    /// <summary>True to change the number of days in a row instead of the total number of days.</summary>
    [Option(CalendarGroup)]
    public bool CalendarProgressChangeIsVolatile { get; set; }

    [Option(CalendarGroup, Max = 30)]
    public int DailyCalendarProgress
    {
        get => User?.DailyReward?.TotalProgress ?? 0;
        set
        {
            CalendarCheats.SetCalendarDays(value);
            CalendarCheats.SetCalendarDays(value, inARow: true);
        }
    }

    [Option(CalendarGroup)]
    public void SetCalendarProgress() => CalendarCheats.SetCalendarDays(CalendarTotalProgress, CalendarProgressChangeIsVolatile);

    [Option(CalendarGroup)]
    public void ResetDailyCalendarEntity() => CalendarCheats.ResetCalendar();
}
