public sealed partial class DebugOptions
{
    private const string Calendar = "32-Calendar";

    [Option(Calendar)]
    public int CalendarTotalProgress { get; set; }

    /// <summary>Sets the days in a row, not those of all time.</summary>
    [Option(Calendar)]
    public bool CalendarProgressChangeIsVolatile { get; set; }

    /// <summary>
    /// Reads 0 while there is no user or daily reward record. Setting runs the cheat twice, so the
    /// total and the days in a row get the same value.
    /// </summary>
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

    /// <summary>
    /// Applies the two properties above, which change nothing by themselves until this is called.
    /// </summary>
    [Option(Calendar)]
    public void SetCalendarProgress() => CalendarCheats.SetCalendarDays(CalendarTotalProgress, CalendarProgressChangeIsVolatile);

    [Option(Calendar)]
    public void ResetDailyCalendarEntity() => CalendarCheats.ResetCalendar();
}
