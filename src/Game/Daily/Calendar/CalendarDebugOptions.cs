public sealed partial class DebugOptions
{
    private const string CalendarMenuGroup = "32-Calendar";

    /// <summary>
    /// Only holds the number. Nothing changes until SetCalendarProgress is called.
    /// </summary>
    [Option(CalendarMenuGroup)]
    public int CalendarTotalProgress { get; set; }

    /// <summary>True to change the number of days in a row, false for the total number of days.</summary>
    [Option(CalendarMenuGroup)]
    public bool CalendarProgressChangeIsVolatile { get; set; }

    /// <summary>
    /// Writes the same number to the total and to the days in a row, but reads back only the total,
    /// or 0 without a player. Setting it without a player throws CheatRefusedException, as the
    /// cheat does.
    /// </summary>
    [Option(CalendarMenuGroup, Max = 30)]
    public int DailyCalendarProgress
    {
        get => User?.DailyReward?.TotalProgress ?? 0;
        set
        {
            CalendarCheats.SetCalendarDays(value);
            CalendarCheats.SetCalendarDays(value, inARow: true);
        }
    }

    [Option(CalendarMenuGroup)]
    public void SetCalendarProgress() => CalendarCheats.SetCalendarDays(CalendarTotalProgress, CalendarProgressChangeIsVolatile);

    [Option(CalendarMenuGroup)]
    public void ResetDailyCalendarEntity() => CalendarCheats.ResetCalendar();
}
