namespace RibbonRoom;

/// <summary>Creates the system notifications of a recurring event.</summary>
internal static class RecurringEventNotifications
{
    /// <summary>Returns notifications at the start of the event run, a day before its end, and a few hours before its end.</summary>
    /// <param name="getText">Returns the event's text for a key.</param>
    public static IEnumerable<FeatureNotification> Create(ScheduledRecurringEvent eventRun, int delayHours, Func<string, string> getText)
    {
        long[] times = [eventRun.StartMs, eventRun.EndMs - 24 * DateUtils.MsPerHour, eventRun.EndMs - 4 * DateUtils.MsPerHour];
        return times.Select(
            (time, index) =>
                new FeatureNotification(
                    getText($"key_notif_title_{index}"),
                    getText($"key_notif_desc_{index}"),
                    time + delayHours * DateUtils.MsPerHour
                )
        );
    }
}
