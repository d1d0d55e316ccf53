namespace RibbonRoom;

// Times of the week, written "H:M:S" with the hours counted from Monday 00:00, and the schedules made of them.
public static partial class DateUtils
{
    /// <summary>The seconds a week time stands for; -1 when it cannot be read.</summary>
    public static int GetElapsedTime(string? time) =>
        time?.Split(':') is [var h, var m, var s, ..]
        && int.TryParse(h, out var hours)
        && int.TryParse(m, out var minutes)
        && int.TryParse(s, out var seconds)
            ? hours * 3600 + minutes * 60 + seconds
            : -1;

    public static long GetRemainingInMillisecond(string? endTime, DateTime now) =>
        (GetElapsedTime(endTime) - SecondsSinceMonday(now)) * 1000L;

    private static int SecondsSinceMonday(DateTime time) => GetCurrentDayIndex(time) * OneDayInSeconds + (int)time.TimeOfDay.TotalSeconds;

    private static long ScheduleTime(bool useServerTime) =>
        useServerTime && SDKController.Instance is { } sdk ? sdk.GetLastServerTime() : CurrentMillisecond();

    /// <summary>The windows of time in which something is on.</summary>
    public sealed class Schedule
    {
        public List<ScheduleItem> ActiveDates = [];

        public ScheduleItem? GetActiveScheduleItem(bool getFirstItem, bool useServerTime)
        {
            if (getFirstItem && ActiveDates.Count > 0)
                return ActiveDates[0];
            return ActiveDates.Find(item => item.IsOpenAt(ScheduleTime(useServerTime)));
        }
    }

    /// <summary>One window of a schedule: between two Unix times, or between two week times every week.</summary>
    public sealed class ScheduleItem
    {
        public int Cap;
        public int Duration;
        public string? TimeStart;
        public string? TimeEnd;
        public bool UseWeeklySchedule;

        public long GetEndTime(bool useServerTime) => ToInstant(TimeEnd, ScheduleTime(useServerTime), CurrentMillisecond());

        internal bool IsOpenAt(long time) => ToInstant(TimeStart, time, time) <= time && time < ToInstant(TimeEnd, time, time);

        private long ToInstant(string? text, long time, long now)
        {
            if (UseWeeklySchedule)
                return now + GetRemainingInMillisecond(text, UnixTimeStampMsToDateTime(time));
            return long.TryParse(text, out var instant) ? instant : 0;
        }
    }
}
