namespace RibbonRoom;

/// <summary>The windows of time in which an offer is on.</summary>
public sealed class OfferSchedule
{
    public List<OfferWindow> ActiveDates = [];

    public OfferWindow? GetActiveScheduleItem(bool getFirstItem, bool useServerTime)
    {
        if (getFirstItem && ActiveDates.Count > 0)
            return ActiveDates[0];
        return ActiveDates.Find(item => item.IsOpenAt(OfferWindow.ScheduleTime(useServerTime)));
    }
}

/// <summary>
/// One window of a schedule: between two Unix times, or every week between two times written "H:M:S", with the hours counted from Monday 00:00.
/// </summary>
public sealed class OfferWindow
{
    public int Cap;

    [RequiredContent("it closes as it opens")]
    public int Duration;
    public string? TimeStart;
    public string? TimeEnd;
    public bool UseWeeklySchedule;

    public long GetEndTime(bool useServerTime) => ToInstant(TimeEnd, ScheduleTime(useServerTime), DateUtils.CurrentMillisecond());

    internal bool IsOpenAt(long time) => ToInstant(TimeStart, time, time) <= time && time < ToInstant(TimeEnd, time, time);

    internal static long ScheduleTime(bool useServerTime) =>
        useServerTime && SDKController.Instance is { } sdk ? sdk.GetLastServerTime() : DateUtils.CurrentMillisecond();

    private long ToInstant(string? text, long time, long now)
    {
        if (UseWeeklySchedule)
            return now + GetRemainingInMillisecond(text, DateUtils.UnixTimeStampMsToDateTime(time));
        return long.TryParse(text, out var instant) ? instant : 0;
    }

    private static long GetRemainingInMillisecond(string? endTime, DateTime now) =>
        (GetElapsedTime(endTime) - SecondsSinceMonday(now)) * 1000L;

    /// <summary>The seconds a week time stands for; -1 when it cannot be read.</summary>
    private static int GetElapsedTime(string? time) =>
        time?.Split(':') is [var h, var m, var s, ..]
        && int.TryParse(h, out var hours)
        && int.TryParse(m, out var minutes)
        && int.TryParse(s, out var seconds)
            ? hours * 3600 + minutes * 60 + seconds
            : -1;

    private static int SecondsSinceMonday(DateTime time) =>
        DateUtils.GetCurrentDayIndex(time) * DateUtils.OneDayInSeconds + (int)time.TimeOfDay.TotalSeconds;
}
