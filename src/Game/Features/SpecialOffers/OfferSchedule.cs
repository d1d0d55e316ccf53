namespace RibbonRoom;

/// <summary>The windows of time in which an offer is on.</summary>
public sealed class OfferSchedule
{
    public List<OfferWindow> ActiveDates = [];

    public OfferWindow? FindActiveWindow(bool alwaysUsesFirstWindow, bool useServerTime)
    {
        if (alwaysUsesFirstWindow && ActiveDates.Count > 0)
            return ActiveDates[0];
        return ActiveDates.Find(item => item.IsOpenAt(OfferWindow.GetCurrentScheduleTime(useServerTime)));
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

    public long GetEndTime(bool useServerTime) =>
        ParseTimestamp(TimeEnd, GetCurrentScheduleTime(useServerTime), DateUtils.GetCurrentMilliseconds());

    internal bool IsOpenAt(long time) => ParseTimestamp(TimeStart, time, time) <= time && time < ParseTimestamp(TimeEnd, time, time);

    internal static long GetCurrentScheduleTime(bool useServerTime) =>
        useServerTime && SDKController.Instance is { } sdk ? sdk.GetLastServerTimeMs() : DateUtils.GetCurrentMilliseconds();

    private long ParseTimestamp(string? text, long time, long now)
    {
        if (UseWeeklySchedule)
            return now + GetMsUntilWeekTime(text, DateUtils.FromUnixMilliseconds(time));
        return long.TryParse(text, out var instant) ? instant : 0;
    }

    private static long GetMsUntilWeekTime(string? weekTime, DateTime now) =>
        (ParseSecondsSinceMonday(weekTime) - GetSecondsSinceMonday(now)) * 1000L;

    /// <summary>The seconds a week time stands for; -1 when it cannot be read.</summary>
    private static int ParseSecondsSinceMonday(string? time) =>
        time?.Split(':') is [var h, var m, var s, ..]
        && int.TryParse(h, out var hours)
        && int.TryParse(m, out var minutes)
        && int.TryParse(s, out var seconds)
            ? hours * 3600 + minutes * 60 + seconds
            : -1;

    private static int GetSecondsSinceMonday(DateTime time) =>
        DateUtils.GetWeekdayIndex(time) * DateUtils.OneDayInSeconds + (int)time.TimeOfDay.TotalSeconds;
}
